/*
 * Checks how reply times are rounded into words and which address is picked for moderators.
 */
import { expect, it } from 'vitest'
import type { UserEmail } from '@/records/user'
import { knownEmail, replyTime } from './profile'

// The unit is chosen before rounding: 59.6 is below 60, so it stays in seconds and becomes 60, and
// 3599 / 60 = 59.98 becomes 60 minutes. 129,600 / 86,400 = 1.5 rounds up to 2 days.
it.each([
  [0.4, '0 seconds'],
  [59, '59 seconds'],
  [59.6, '60 seconds'],
  [60, '1 minute'],
  [90, '2 minutes'],
  [3599, '60 minutes'],
  [3600, '1 hour'],
  [86_400, '1 day'],
  [129_600, '2 days'],
])('formats a reply time of %d seconds as %s', (seconds, words) => {
  expect(replyTime(seconds)).toBe(words)
})

const address = (email: string, more: Partial<UserEmail> = {}) => ({ id: 1, email, ...more })
/**
 * Preferred as well, so it would win if the network's own addresses were not left out first.
 */
const ours = address('ours', { ourdomain: true, preferred: true })

it.each([
  ['the preferred address', [ours, address('a'), address('b', { preferred: true })], 'b'],
  ['the last of several', [address('a', { preferred: 1 }), address('b', { preferred: 1 })], 'b'],
  ['the first without one', [ours, address('a'), address('b')], 'a'],
  ["none of the network's own", [ours], undefined],
  ['nothing without addresses', undefined, undefined],
])('shows moderators %s', (_, emails, shown) => {
  expect(knownEmail(emails)).toBe(shown)
})
