import type { ModeratedUser } from '@/records/member'
import type { Message, MessageGroup } from '@/records/message'

/** When a post arrived on its first community, in milliseconds. */
export const arrivalOf = ({ groups, arrival }: Message): number => Date.parse(groups?.[0]?.arrival ?? arrival)

/** The poster's record. Summaries bring only their id, and the accounts of some are gone. */
export function posterOf({ fromuser }: Message): ModeratedUser | undefined {
  return fromuser && typeof fromuser === 'object' ? fromuser : undefined
}

/** Where a post is on the map, if anywhere. */
export function positionOf({ location, lat, lng }: Message): { lat: number; lng: number } | undefined {
  if (location) return { lat: location.lat, lng: location.lng }
  return lat || lng ? { lat: lat ?? 0, lng: lng ?? 0 } : undefined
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
