import type { Admin } from '@/records/admin'

/** The draft of a mail to all members. */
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

export interface AdminChange {
  /** The field, in words. */
  name: string
  /** The colleague's version, where one's own differs and stays in the draft. */
  theirs?: string
}

const NAMES = { subject: 'subject', text: 'body', ctatext: 'button text', ctalink: 'button link' }

/** Takes a colleague's changes into a draft, except for fields that were changed in the draft too. */
export function mergeAdminDrafts(before: AdminDraft, mine: AdminDraft, theirs: AdminDraft) {
  const merged = { ...mine }
  const changes: AdminChange[] = []
  for (const field of Object.keys(NAMES) as (keyof AdminDraft)[]) {
    if (theirs[field] === before[field] || theirs[field] === mine[field]) continue
    const isUntouched = mine[field] === before[field]
    if (isUntouched) merged[field] = theirs[field]
    changes.push({ name: NAMES[field], theirs: isUntouched ? undefined : theirs[field] })
  }
  return { merged, changes }
}
