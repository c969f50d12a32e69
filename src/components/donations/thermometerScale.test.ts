/*
 * Checks the top of the scale, the filled share and the tick labels.
 */
import { expect, test } from 'vitest'
import { thermometerScale } from './thermometerScale'

// Raising 300 stretches to 330, which is kept. Raising 950 stretches to 1045, which is over 500
// and so goes up to 1500.
test.each([
  { target: 1000, raised: 400, top: 1000, filled: 0.4 },
  { target: 200, raised: 200, top: 200, filled: 1 },
  { target: 200, raised: 300, top: 330, filled: 300 / 330 },
  { target: 200, raised: 950, top: 1500, filled: 950 / 1500 },
  { target: 0, raised: 0, top: 0, filled: 0 },
])('£$raised of £$target is shown on a scale up to £$top', ({ top, filled, ...figures }) => {
  const scale = thermometerScale(figures)
  expect([scale.ticks[0], scale.ticks.at(-1), scale.filled]).toEqual([top, 0, filled])
})

test('the ticks are tenths, rounded up', () => {
  expect(thermometerScale({ target: 25, raised: 0 }).ticks).toEqual([25, 23, 20, 18, 15, 13, 10, 8, 5, 3, 0])
})
