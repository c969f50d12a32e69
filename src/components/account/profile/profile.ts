import type { UserEmail } from '@/records/user'
import { plural } from '@/utils/plural'

const UNITS: [seconds: number, word: string][] = [
  [24 * 60 * 60, 'day'],
  [60 * 60, 'hour'],
  [60, 'minute'],
  [1, 'second'],
]

/** How long somebody takes to reply, as people say it: "2 hours". */
export function replyTime(seconds: number): string {
  const [length, word] = UNITS.find(([length]) => seconds >= length) ?? UNITS.at(-1)!
  return plural(Math.round(seconds / length), word)
}

/** The address by which moderators know somebody: the preferred one, but none of the network's own. */
export function knownEmail(emails: UserEmail[] = []): string | undefined {
  const own = emails.filter(({ ourdomain }) => !ourdomain)
  return (own.findLast(({ preferred }) => preferred) ?? own[0])?.email
}
