/*
 * Checks distances in kilometres; at 60° north a degree of longitude is half as long, as cos 60°
 * is 0.5.
 */
import { expect, it } from 'vitest'
import { getDistance } from './areas'

it.each([
  [{ lat: 52, lng: -1 }, { lat: 52, lng: -1 }, 0],
  [{ lat: 0, lng: 0 }, { lat: 1, lng: 0 }, 111.2],
  [{ lat: 60, lng: 0 }, { lat: 60, lng: 1 }, 55.6],
])('measures from %o to %o as %f km', (origin, destination, km) => {
  expect(getDistance(origin, destination) / 1000).toBeCloseTo(km, 1)
})
