import type { ModeratedUser } from '@/records/member'
import type { Message, MessageGroup, Taker } from '@/records/message'
import { pointOf } from './areas'
import { timeOf } from './compareTimes'
import { SUBJECT_REGEX } from './constants'
import { twem } from './emoji'

/** When a post arrived on its first community, in milliseconds. */
export const arrivalOf = ({ groups, arrival }: Message): number => timeOf(groups?.[0]?.arrival ?? arrival)

/** The poster's record. Summaries bring only their id, and the accounts of some are gone. */
export function posterOf({ fromuser }: Message): ModeratedUser | undefined {
  return fromuser && typeof fromuser === 'object' ? fromuser : undefined
}

export const posterIdOf = ({ fromuser }: Message): number | undefined =>
  typeof fromuser === 'number' ? fromuser : fromuser?.id

/** The taker's user id; null for anybody who is not a known member. */
export const takerId = ({ userid }: Taker) => (userid && userid > 0 ? userid : null)

/** The item and the place that a subject names, ready to be shown. */
export function itemAndPlace(subject?: string | null): { item: string; place: string } {
  const [, , item = subject, place = ''] = subject?.match(SUBJECT_REGEX) ?? []
  return { item: twem(item).trim() || 'unknown', place: twem(place) }
}

/** The text of a post, ready to be shown. Some posts without one hold the word "null". */
export const descriptionOf = ({ textbody }: Message) =>
  !textbody || textbody === 'null' ? '' : twem(textbody)

/** It has an outcome, was deleted, or was rejected on all its communities. */
export const isOver = ({ outcomes, deleted, groups }: Message) =>
  !!outcomes?.length ||
  !!deleted ||
  (!!groups?.length && groups.every(({ collection }) => collection === 'Rejected'))

/** Members may see it: it is approved on some community, and not deleted. */
export const isLive = ({ deleted, groups }: Message) =>
  !deleted && !!groups?.some(({ collection }) => collection === 'Approved')

/** It is pending somewhere, and live nowhere. */
export function isWaiting({ groups }: Message) {
  const collections = groups?.map(({ collection }) => collection) ?? []
  return collections.includes('Pending') && !collections.includes('Approved')
}

/** Where a post is on the map, if anywhere. */
export function positionOf({ location, lat, lng }: Message) {
  return pointOf(location) ?? pointOf({ lat, lng })
}

/**
 * The community's entry that a moderator's action is about: the community they are looking at, else the one
 * where the post waits, else one where it is live. A post can be all of that at once.
 */
export const entryOf = ({ groups }: Message, groupid?: number | null): MessageGroup | undefined =>
  groups?.find((entry) => entry.groupid === groupid) ??
  groups?.find(({ collection }) => collection === 'Pending') ??
  groups?.find(({ collection }) => collection === 'Approved') ??
  groups?.[0]
