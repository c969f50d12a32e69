/*
 * Turns a note into a draft for editing, where a missing line is null and a missing flag false.
 */
import type { Comment, CommentLine } from '@/records/comment'
import { NOTE_LINES } from '@/utils/constants'
import type { DraftNames } from '@/utils/mergeEdits'

/** What can be written in a note. */
export type NoteDraft = Partial<Record<CommentLine, string | null>> & { flag: boolean }

export const NOTE_FIELDS = {
  ...Object.fromEntries(NOTE_LINES.map((line) => [line, 'text'])),
  flag: 'alert',
} as DraftNames<NoteDraft>

export const draftOf = (comment?: Comment): NoteDraft => ({
  ...Object.fromEntries(NOTE_LINES.map((line) => [line, comment?.[line] ?? null])),
  flag: !!comment?.flag,
})

/**
 * The flag doesn't count: a draft with the flag set but only spaces in its lines is empty.
 */
export const isEmpty = (draft: NoteDraft) => NOTE_LINES.every((line) => !draft[line]?.trim())
