import type { Admin } from '@/records/admin'
import { openable } from '@/utils/openable'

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

/** In a mail, a site without "https://" is no link. */
export const completeLink = (draft: AdminDraft) => (draft.ctalink = openable(draft.ctalink) ?? draft.ctalink)
