/*
 * Checks how impact figures are worked out and written.
 */
import { expect, it } from 'vitest'
import { within } from './figures'
import { impactOf, rounded } from './impact'

// The size is tested before rounding, so 99.95 is still rounded to tenths, and gives 100.
it.each([
  [99.95, '100'],
  [99.94, '99.9'],
  [12.25, '12.3'],
  [100.5, '101'],
  [0.04, '0'],
  [1066.5, '1,067'],
])('writes %d as %s', (value, text) => {
  expect(rounded(value)).toBe(text)
})

it('works out what the items of a period were worth, its first and last day included', () => {
  const weights = [
    { date: '2024-02-29', count: 500 },
    { date: '2024-03-01', count: 1200 },
    { date: '2024-03-08', count: 300 },
  ]
  // Only the days count, not the times: 1,200 + 300 kilograms make 1.5 tonnes.
  const period = { start: new Date('2024-03-01T10:00'), end: new Date('2024-03-08T09:00') }
  expect(impactOf(within(weights, period))).toEqual({
    totalWeight: 1.5,
    totalBenefit: 1066.5,
    totalCO2: 0.765,
  })
})
