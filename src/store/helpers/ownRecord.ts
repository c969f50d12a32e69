import type { MyChanges, SessionParts } from '@/api/SessionAPI'
import type { Me } from '@/records/user'
import { pick } from '@/utils/pick'

// The parts of one's record that are fetched by name; a fetch without them keeps what is known.
const PARTS = [
  'groups',
  'work',
  'aboutme',
  'phone',
  'openposts',
  'notifications',
  'expectedreplies',
  'expectedchats',
] as const satisfies (keyof Me)[]

/** One's record after a fetch. A new `me` replaces everything but the other parts, and the session unless it is renewed. */
export function withFetched(known: Me, answer: SessionParts): Me {
  const user = answer.me ? { ...pick(known, PARTS), ...answer.me } : known
  const persistent = answer.persistent ?? answer.me?.persistent ?? known.persistent
  return { ...user, ...pick(answer, PARTS), persistent }
}

/** What an accepted change makes of one's record. A new address may count only once it is confirmed. */
export function acceptedFields(changes: MyChanges, confirmed: boolean): Partial<Me> {
  const { email, key, password, notifications, aboutme, phone, onholidaytill, ...fields } = changes
  return {
    ...fields,
    ...(email && confirmed && { email }),
    ...(aboutme !== undefined && { aboutme: { text: aboutme } }),
    ...(phone !== undefined && { phone: phone || undefined }),
    ...(onholidaytill !== undefined && { onholidaytill: onholidaytill ?? undefined }),
  }
}
