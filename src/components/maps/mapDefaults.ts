import type { BoundingBox } from '@/records/group'
import type { Point } from '@/utils/areas'

/** The middle of the country, and a zoom that shows all of it. */
export const DEFAULT_CENTER: Point = { lat: 53.945, lng: -2.5209 }
export const DEFAULT_ZOOM = 5

export const COUNTRY_BOUNDS: BoundingBox = {
  swlat: 49.959999905,
  swlng: -7.57216793459,
  nelat: 58.6350001085,
  nelng: 1.68153079591,
}

const MIN_HEIGHT = 200

export const mapHeight = () => Math.max(MIN_HEIGHT, Math.floor(window.innerHeight / 2))
