import type { Point } from '@/utils/areas'

/** The middle of the country, and a zoom that shows all of it. */
export const DEFAULT_CENTER: Point = { lat: 53.945, lng: -2.5209 }
export const DEFAULT_ZOOM = 5

const MIN_HEIGHT = 200

export const mapHeight = () => Math.max(MIN_HEIGHT, Math.floor(window.innerHeight / 2))
