import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { aimsAreDue } from './aimsAreDue'

const HOUR = 3_600_000
const NOW = Date.UTC(2027, 5, 15, 12)
const ago = (hours: number) => ({ lastaimsshow: new Date(NOW - hours * HOUR).toISOString() })

// Near a change of the clocks, a year has an hour more or less.
beforeEach(() => void vi.useFakeTimers({ now: NOW }))
afterEach(() => void vi.useRealTimers())

it.each([
  ['never shown', {}, true],
  ['364 days and 23 hours ago', ago(365 * 24 - 1), false],
  ['366 days ago', ago(366 * 24), true],
  ['in the future, by a wrong clock', ago(-500 * 24), false],
  ['settings unknown', undefined, false],
])('%s', (_, settings, due) => {
  expect(aimsAreDue(settings)).toBe(due)
})
