import { ExplainedError } from '@/api/errors'
import type { Message } from '@/records/message'
import type { Outcome } from '@/records/post'
import { compareTimes, timeOf } from '@/utils/compareTimes'

export const hasOutcome = ({ outcomes }: Message, outcome: Outcome['outcome']) =>
  !!outcomes?.some((entry) => entry.outcome === outcome)

export const isOpen = ({ outcomes }: Message) => !outcomes?.length

export const isRejected = ({ groups }: Message) =>
  !!groups?.some(({ collection }) => collection === 'Rejected')

/** Whether it still waits for a moderator wherever it was posted. */
export const isPending = ({ groups }: Message) =>
  !!groups?.length && groups.every(({ collection }) => collection === 'Pending')

export const willAutoRepost = (message: Message) =>
  isOpen(message) && timeOf(message.canrepostat) > Date.now()

/** Whether an outcome adds anything to those that a post has. What was given away can't be withdrawn. */
export const canRecord = (message: Message, outcome: Outcome['outcome']) =>
  outcome === 'Withdrawn' && !isRejected(message) ? isOpen(message) : !hasOutcome(message, outcome)

/** For what was done with a post on another device since its card was drawn. */
export const outcomeMeanwhile = ({ outcomes }: Message) =>
  new ExplainedError(`This post has been marked as ${outcomes?.[0]?.outcome.toUpperCase()} meanwhile.`)

/** What the poster can do with a post. */
export function allowedActions(message: Message) {
  const rejected = isRejected(message)
  const succeeded = hasOutcome(message, 'Taken') || hasOutcome(message, 'Received')
  // Posts that came by mail have only a subject, which the forms can't take apart.
  const fitsForm = !!(message.location && message.item)
  const repostable = fitsForm && !rejected
  return {
    resend: rejected && fitsForm,
    taken: !rejected && message.type === 'Offer' && canRecord(message, 'Taken'),
    received: !rejected && message.type === 'Wanted' && canRecord(message, 'Received'),
    edit: !rejected && fitsForm && !!message.canedit,
    withdraw: canRecord(message, 'Withdrawn'),
    repost: repostable && !!message.canrepost,
    repostLater: repostable && !message.canrepost && !succeeded && !!message.canrepostat,
    promise: message.type === 'Offer' && isOpen(message),
    share: !rejected,
  }
}

/** Promised posts first, then those with the latest activity. */
export function postSort(a: Message, b: Message) {
  const dateOf = (post: Message) => {
    if (a.lastdate && b.lastdate) return post.lastdate!
    return a.groups?.length && b.groups?.length ? post.groups![0]!.arrival : post.arrival
  }
  return Number(!!b.promised) - Number(!!a.promised) || compareTimes(dateOf(b), dateOf(a))
}
