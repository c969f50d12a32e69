/*
 * Checks isStale against a fixed clock, so that the ages in days are exact.
 */
import { expect, it } from 'vitest'
import { isStale } from './isStale'

const NOW = Date.parse('2030-06-10T12:00Z')
const daysAgo = (days: number) => new Date(NOW - days * 86_400_000).toISOString()

// Exactly 31 days is still fresh. 'never' doesn't parse, so the added date counts; if that doesn't
// parse either, the answer is false.
it.each([
  [daysAgo(100), daysAgo(10), false],
  [daysAgo(1), daysAgo(32), true],
  [daysAgo(31), null, false],
  [daysAgo(32), 'never', true],
  ['unknown', null, false],
])('added %s and renewed %s is stale: %s', (added, renewed, stale) => {
  expect(isStale({ added, renewed }, NOW)).toBe(stale)
})
