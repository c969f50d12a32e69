/*
 * The unit is chosen before rounding: 3599 is still below an hour, so it gives 60 minutes, not 1
 * hour.
 */
import { expect, it } from 'vitest'
import { replyTime } from './replyTime'

it.each([
  [0.4, '0 seconds'],
  [1, '1 second'],
  [59, '59 seconds'],
  [59.6, '60 seconds'],
  [60, '1 minute'],
  [90, '2 minutes'],
  [3599, '60 minutes'],
  [3600, '1 hour'],
  [86_400, '1 day'],
  [129_600, '2 days'],
  [200_000, '2 days'],
])('formats a reply time of %d seconds as %s', (seconds, words) => {
  expect(replyTime(seconds)).toBe(words)
})
