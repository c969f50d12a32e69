import { wktToGeoJSON } from 'betterknown'
import type { MultiPolygon, Polygon } from 'geojson'

export type Shape = Polygon | MultiPolygon

/** The area that a WKT text describes. Anything else, and an unreadable text, gives none. */
export function readShape(wkt?: string | null): Shape | undefined {
  if (!wkt) return undefined
  try {
    const geometry = wktToGeoJSON(wkt)
    const isArea = geometry?.type === 'Polygon' || geometry?.type === 'MultiPolygon'
    return isArea && geometry.coordinates.length ? geometry : undefined
  } catch (error) {
    console.log('Failed to read WKT', wkt, error)
  }
}
