/*
 * Checks which headline wins, and that a status lapses at exactly 60,000 ms.
 */
import { expect, it } from 'vitest'
import { headlineOf } from './platformStatus'

it.each([
  [undefined, 0, 'Not sure'],
  [{ error: true, warning: true }, 1000, 'Error'],
  [{ error: false, warning: true }, 1000, 'Warning'],
  [{ error: false, warning: false }, 59_999, 'Fine'],
  [{ error: false, warning: false }, 60_000, 'Not sure'],
])('%j, %i ms old: %s', (status, age, headline) => {
  // The update is placed at 0, so the current time equals the age.
  expect(headlineOf(status && { ...status, info: {} }, 0, age)).toBe(headline)
})
