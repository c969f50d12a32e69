/*
 * Checks how gifts are gathered into weighted spots, on a view chosen so that the numbers can be
 * followed by hand.
 */
import { expect, it } from 'vitest'
import { project, weightedSpots } from './heat'

// One pixel for each degree of longitude, along the equator from 0 to 100 degrees east.
const view = { left: 180, top: 130, width: 100, height: 100, worldSize: 360 }
/**
 * Longitude 0 falls on pixel 180, the view's left edge, so x equals the longitude. Cells are 10
 * pixels wide: 4 and 6 share one, and 120 is out of view.
 */
const spotsOf = (points: [lng: number, count: number][]) =>
  weightedSpots(project(points.map(([lng, count]) => ({ lat: 0, lng, count }))), view, 10)

it.each<[string, [number, number][], number[]]>([
  [
    'rise with the count',
    [
      [5, 1],
      [25, 50],
      [45, 100],
    ],
    [0.01, 0.5, 1],
  ],
  [
    'ignore what is out of view',
    [
      [5, 2],
      [120, 100],
    ],
    [1],
  ],
  [
    'add up neighbours',
    [
      [4, 1],
      [6, 3],
      [45, 2],
    ],
    [1, 0.5],
  ],
  ['are absent without gifts', [[5, 0]], []],
])('weights %s', (_, points, weights) => {
  expect(spotsOf(points).map(([, , weight]) => weight)).toEqual(weights)
})

it('gathers 150,000 points at their centre', () => {
  // Both longitudes fall in the cell from 40 to 50, in equal numbers, so their mean is 45.
  const points = Array.from({ length: 150_000 }, (_, n): [number, number] => [n % 2 ? 42 : 48, 1])
  expect(spotsOf(points)).toEqual([[expect.closeTo(45), expect.closeTo(50), 1]])
})
