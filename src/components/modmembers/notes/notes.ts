import type { Comment, CommentLine } from '@/records/comment'

export const LINES = Array.from({ length: 11 }, (_, n) => `user${n + 1}` as CommentLine)

/** What can be written in a note. */
export type NoteDraft = Partial<Record<CommentLine, string | null>> & { flag: boolean }

export const draftOf = (comment?: Comment): NoteDraft => ({
  ...Object.fromEntries(LINES.map((line) => [line, comment?.[line] ?? null])),
  flag: !!comment?.flag,
})

export const isEmpty = (draft: NoteDraft) => LINES.every((line) => !draft[line]?.trim())
