import { buffer } from '@turf/buffer'
import { simplify } from '@turf/simplify'
import { clamp } from '@vueuse/core'
import { geoJSONToWkt } from 'betterknown'
import type { Shape } from '@/utils/readShape'

const METRES_PER_DEGREE = 111_320

/** How far the outline may be simplified before it is grown: a share of the distance, within limits in metres. */
const TOLERANCE = {
  preview: { share: 0.25, min: 75, max: 750 },
  saved: { share: 0.02, min: 25, max: 500 },
}

/** The area grown outwards by a distance, in WKT. */
export function growArea(area: Shape, metres: number, use: keyof typeof TOLERANCE): string {
  if (!metres) return geoJSONToWkt(area)
  // Growing thousands of corners takes seconds, and details much smaller than the distance vanish anyway.
  const { share, min, max } = TOLERANCE[use]
  const tolerance = clamp(metres * share, min, max) / METRES_PER_DEGREE
  const grown = buffer(simplify(area, { tolerance }), metres, { units: 'meters' })
  return geoJSONToWkt(grown?.geometry ?? area)
}
