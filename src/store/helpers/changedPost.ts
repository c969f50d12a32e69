/*
 * Works out, without changing the post it is given, which fields differ after an accepted change.
 * Each function returns a partial message to be merged over the post, with new arrays in place of
 * the old ones.
 */
import type { MessageChanges } from '@/api/MessageAPI'
import type { Location } from '@/records/location'
import type { Attachment, Message, Taker } from '@/records/message'
import type { Outcome, PostType } from '@/records/post'
import { takerId } from '@/utils/posts'

// What accepted changes make of a post, for as long as it can't be read again.

/** What can be edited of a post. */
export interface PostEdit extends Pick<
  MessageChanges,
  'subject' | 'textbody' | 'availablenow' | 'availableinitially'
> {
  type?: PostType
  item?: { name: string }
  location?: Location
  attachments?: Attachment[]
}

/**
 * The new name is passed as a function because `replace` would read signs such as `$&` in a plain
 * string as patterns. A subject in the edit itself wins, since the edit is spread last.
 */
export const edited = ({ subject, item }: Message, edit: PostEdit): Partial<Message> => ({
  // The server puts the item's new name into the subject.
  subject: item && edit.item ? subject.replace(item.name, () => edit.item!.name) : subject,
  ...edit,
})

export const backInPending = ({ groups }: Message, groupid: number): Partial<Message> => ({
  groups: groups?.map((entry) => (entry.groupid === groupid ? { ...entry, collection: 'Pending' } : entry)),
})

export const withOutcome = ({ outcomes = [] }: Message, outcome: Outcome['outcome']): Partial<Message> => ({
  outcomes: [{ outcome, timestamp: new Date().toISOString() }, ...outcomes],
})

/**
 * This person's earlier promise is taken out first, so promising twice still counts once.
 */
export function withPromise(post: Message, userid: number, isPromised: boolean): Partial<Message> {
  const others = (post.promises ?? []).filter((promise) => promise.userid !== userid)
  const promises = isPromised ? [...others, { userid }] : others
  return { promises, promisecount: promises.length, promised: promises.length > 0 }
}

/**
 * The taker's former count is given back before the new one is taken: with 3 available, going from
 * 2 to 1 leaves 4. A count of 0 removes the taker and would leave 5. An unknown availability
 * counts as 1.
 */
export function withTaker({ by = [], availablenow }: Message, taker: Taker): Partial<Message> {
  const before = by.find((one) => takerId(one) === takerId(taker))
  const others = by.filter((one) => one !== before)
  return {
    by: taker.count ? [...others, { ...before, ...taker }] : others,
    availablenow: (availablenow ?? 1) + (before?.count ?? 0) - taker.count,
  }
}
