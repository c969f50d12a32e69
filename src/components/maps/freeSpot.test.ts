/*
 * Checks that a badge keeps its place while it has room, and otherwise moves far enough from all
 * the others.
 */
import { expect, test } from 'vitest'
import { freeSpot } from './freeSpot'

const BADGE_WIDTH = 46
/**
 * Six badges in a circle of 60 pixels round the origin, one every 60 degrees.
 */
const ring = Array.from({ length: 6 }, (_, n) => ({
  x: 60 * Math.cos((n * Math.PI) / 3),
  y: 60 * Math.sin((n * Math.PI) / 3),
}))

// A neighbour 51 pixels away is just beyond the 50 that count as enough room.
test('a badge stays where it is while it covers no other', () => {
  expect(freeSpot([])).toEqual({ x: 0, y: 0 })
  expect(freeSpot([{ x: 0, y: 51 }])).toEqual({ x: 0, y: 0 })
})

test.each([
  ['on the same spot', [{ x: 0, y: 0 }], BADGE_WIDTH],
  ['above and beside it', [...[-30, 30].map((x) => ({ x, y: 0 })), { x: 0, y: -40 }], BADGE_WIDTH],
  // Only the rims of the others may be covered, not their numbers.
  ['on the same spot and all around', [{ x: 0, y: 0 }, ...ring], 29],
])('a badge moves away from others %s', (_, others, distance) => {
  const spot = freeSpot(others)
  for (const { x, y } of others) expect(Math.hypot(x - spot.x, y - spot.y)).toBeGreaterThanOrEqual(distance)
})
