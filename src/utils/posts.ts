import type { ModeratedUser } from '@/records/member'
import type { Message } from '@/records/message'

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
