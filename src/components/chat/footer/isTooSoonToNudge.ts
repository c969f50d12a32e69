/*
 * Looks up the member's own last message and compares its age in completed hours with the wait;
 * without one, nothing is too soon.
 */
import type { ChatMessage } from '@/records/chat'
import { dayjs } from '@/utils/dates'

const WAIT_HOURS = 24

export function isTooSoonToNudge(messages: ChatMessage[], myid?: number): boolean {
  const last = messages.findLast(({ userid }) => userid === myid)
  return !!last && dayjs().diff(last.date, 'hour') < WAIT_HOURS
}
