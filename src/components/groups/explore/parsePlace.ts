import { boundsOfPlace } from '@/components/maps/geocoder'

const isCorner = (corner: unknown) =>
  Array.isArray(corner) &&
  corner.length === 2 &&
  corner.every(Number.isFinite) &&
  Math.abs(corner[0]) <= 90 &&
  Math.abs(corner[1]) <= 180

/** Reads the place in a link. Anything without two proper corners counts as no place. */
export function parsePlace(json = '') {
  try {
    const { name, bbox } = JSON.parse(json)
    if (bbox.length !== 2 || !bbox.every(isCorner)) return undefined
    return { name: typeof name === 'string' ? name : '', bounds: boundsOfPlace({ bbox }) }
  } catch {
    return undefined
  }
}
