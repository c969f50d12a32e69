import type { Message, MessageEdit } from '@/records/message'
import { twem } from '@/utils/emoji'

/** A text before and after it was edited, as people read it. */
export interface Change {
  old: string
  new: string
}

export const awaitsReview = ({ edits }: Message) => !!edits?.some(({ reviewrequired }) => reviewrequired)

const isText = (text?: string | null) => typeof text === 'string'

/** What a moderator has to look at of a member's edits: from the oldest that waits to the newest. */
export function changesToReview({ edits, textbody }: Message): { subject?: Change; body?: Change } {
  const waiting = (edits ?? []).filter(({ reviewrequired }) => reviewrequired)
  const oldest = (field: 'oldsubject' | 'oldtext') => waiting.findLast((edit) => isText(edit[field]))?.[field]
  const newest = (field: 'newsubject' | 'newtext') => waiting.find((edit) => isText(edit[field]))?.[field]

  const [oldSubject, newSubject] = [oldest('oldsubject'), newest('newsubject')]
  const [oldBody, newBody] = [oldest('oldtext'), newest('newtext')]
  const change = (before?: string | null, after?: string | null) => ({
    old: twem(before ?? ''),
    new: twem(after ?? ''),
  })
  return {
    subject: oldSubject && newSubject ? change(oldSubject, newSubject) : undefined,
    // A text that was emptied, or that there was none of, is a change too.
    body: isText(oldBody) || isText(newBody) ? change(oldBody, textbody || newBody) : undefined,
  }
}

function idsOf(list?: string | null): number[] {
  try {
    return JSON.parse(list || '[]')
  } catch {
    return []
  }
}

/** Whether any edit added a photo, and whether any removed it. Both can be true. */
export function marksOf(photo: number, edits?: MessageEdit[] | null) {
  const isIn = (list?: string | null) => idsOf(list).includes(photo)
  return {
    added: !!edits?.some(({ oldimages, newimages }) => isIn(newimages) && !isIn(oldimages)),
    removed: !!edits?.some(({ oldimages, newimages }) => isIn(oldimages) && !isIn(newimages)),
  }
}
