import type { Admin } from '@/records/admin'

/** The draft of a mail to all members. */
export interface AdminDraft {
  subject: string
  text: string
  ctatext: string
  ctalink: string
}

export const ADMIN_FIELDS = {
  subject: 'subject',
  text: 'body',
  ctatext: 'button text',
  ctalink: 'button link',
}

export const adminDraftOf = ({ subject, text, ctatext, ctalink }: Partial<Admin> = {}): AdminDraft => ({
  subject: subject ?? '',
  text: text ?? '',
  ctatext: ctatext ?? '',
  ctalink: ctalink ?? '',
})
