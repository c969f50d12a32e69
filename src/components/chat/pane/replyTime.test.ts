/*
 * Checks that the unit is picked before rounding: 3599 seconds read 60 minutes.
 */
import { expect, it } from 'vitest'
import { replyTime } from './replyTime'

it.each([
  [1, '1 second'],
  [90, '2 minutes'],
  [3599, '60 minutes'],
  [3600, '1 hour'],
  [200_000, '2 days'],
])('words %i seconds as %s', (seconds, phrase) => expect(replyTime(seconds)).toBe(phrase))
