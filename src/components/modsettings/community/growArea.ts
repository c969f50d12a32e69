import { buffer } from '@turf/buffer'
import { simplify } from '@turf/simplify'
import { clamp } from '@vueuse/core'
import { geoJSONToWkt, wktToGeoJSON } from 'betterknown'
import type { MultiPolygon, Polygon } from 'geojson'

const METRES_PER_DEGREE = 111_320

/** How far the outline may be simplified before it is grown: a share of the distance, within limits in metres. */
const TOLERANCE = {
  preview: { share: 0.25, min: 75, max: 750 },
  saved: { share: 0.02, min: 25, max: 500 },
}

/** Reads an outline in WKT. One that is absent, unreadable or no polygon gives nothing. */
export function readArea(wkt?: string | null): Polygon | MultiPolygon | undefined {
  try {
    const area = wkt ? wktToGeoJSON(wkt) : undefined
    return area?.type === 'Polygon' || area?.type === 'MultiPolygon' ? area : undefined
  } catch {
    return undefined
  }
}

/** The area grown outwards by a distance, in WKT. */
export function growArea(area: Polygon | MultiPolygon, metres: number, use: keyof typeof TOLERANCE): string {
  if (!metres) return geoJSONToWkt(area)
  // Growing thousands of corners takes seconds, and details much smaller than the distance vanish anyway.
  const { share, min, max } = TOLERANCE[use]
  const tolerance = clamp(metres * share, min, max) / METRES_PER_DEGREE
  const grown = buffer(simplify(area, { tolerance }), metres, { units: 'meters' })
  return geoJSONToWkt(grown?.geometry ?? area)
}
