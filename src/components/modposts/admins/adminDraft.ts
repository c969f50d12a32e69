import type { Admin } from '@/records/admin'

/** What can be written of a mail to all members, apart from the mail itself until it is saved. */
export interface AdminDraft {
  subject: string
  text: string
  ctatext: string
  ctalink: string
}

export const adminDraftOf = ({ subject, text, ctatext, ctalink }: Partial<Admin> = {}): AdminDraft => ({
  subject: subject ?? '',
  text: text ?? '',
  ctatext: ctatext ?? '',
  ctalink: ctalink ?? '',
})
