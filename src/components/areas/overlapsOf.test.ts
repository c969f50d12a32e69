/*
 * Measures overlaps of simple strips whose areas can be worked out by hand.
 */
import { expect, it } from 'vitest'
import type { Shape } from '@/utils/readShape'
import { overlapsOf } from './overlapsOf'

/**
 * One metre in degrees. It serves for both axes only because the strips lie on the equator, where
 * a degree of longitude is about as long as one of latitude.
 */
const METRE = 1 / 111_195

/** A strip on the equator, 100 metres high, between two distances in metres. */
const strip = (from: number, to: number) => [
  [
    [from, 0],
    [to, 0],
    [to, 100],
    [from, 100],
    [from, 0],
  ].map((corner) => corner.map((metres) => metres * METRE)),
]
const polygon = (from: number, to: number): Shape => ({ type: 'Polygon', coordinates: strip(from, to) })
const twoParts: Shape = { type: 'MultiPolygon', coordinates: [strip(0, 100), strip(500, 600)] }

// 96 to 100 metres shared at a height of 100 makes 400 square metres, below the limit of 500; 94
// to 100 makes 600. In the last row the bounding boxes do overlap, so only the exact intersection
// can rule it out.
it.each<[string, Shape[], number]>([
  ['400 square metres', [polygon(0, 100), polygon(96, 200)], 0],
  ['600 square metres', [polygon(0, 100), polygon(94, 200)], 1],
  ['one area over three others', [polygon(0, 900), polygon(0, 100), polygon(200, 300), polygon(400, 500)], 1],
  ['an area in two parts', [twoParts, polygon(550, 700)], 1],
  ['the gap between two parts', [twoParts, polygon(200, 300)], 0],
])('counts the overlaps of %s', (_, shapes, count) => {
  expect(overlapsOf(shapes)).toHaveLength(count)
})
