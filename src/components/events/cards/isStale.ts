import type { Volunteering } from '@/records/happening'

const FRESH_FOR_MS = 31 * 24 * 60 * 60 * 1000

/** Whether an opportunity has gone unconfirmed for so long that it will soon be hidden. */
export function isStale({ renewed, added }: Pick<Volunteering, 'renewed' | 'added'>, now = Date.now()) {
  const confirmed = Date.parse(renewed ?? '') || Date.parse(added)
  return now - confirmed > FRESH_FOR_MS
}
