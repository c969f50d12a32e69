import Supercluster, { type PointFeature } from 'supercluster'
import type { BoundingBox } from '@/records/group'
import { isInBox, pointOf, type Point } from '@/utils/areas'

export interface Marker {
  id: number
  lat?: number | null
  lng?: number | null
}

export interface ClusterOptions {
  radius: number
  extent: number
  minZoom: number
  maxZoom: number
  /** With fewer markers than this, each is drawn on its own. */
  minCluster: number
}

/** One badge: a cluster, or a single marker. */
export interface ClusterEntry {
  key: string
  /** The id of a single marker. */
  id?: number
  position: Point
  count: number
  /** Where a tap on it zooms to. */
  zoom: number
}

interface Origin extends Point {
  id: number
}

type MarkerPoint = PointFeature<Origin>

const NUDGE_DEGREES = 0.003
/** Further markers stay on their spot, since they would be drawn many miles from it. */
const MAX_SPREAD = 10

/** Markers on one spot are spread out to the north-east, so that they can be told apart. */
function spread(markers: Marker[]) {
  const counts = new Map<string, number>()
  const points: MarkerPoint[] = []
  let maxNudge = 0
  for (const marker of markers) {
    const point = pointOf(marker)
    if (!point) continue
    const origin = { id: marker.id, lat: point.lat, lng: point.lng }
    const spot = `${origin.lat},${origin.lng}`
    const count = (counts.get(spot) ?? 0) + 1
    counts.set(spot, count)
    const nudge = count > 1 && count <= MAX_SPREAD ? count * NUDGE_DEGREES : 0
    maxNudge = Math.max(maxNudge, nudge)
    const coordinates = [origin.lng + nudge, origin.lat + nudge]
    points.push({ type: 'Feature', properties: origin, geometry: { type: 'Point', coordinates } })
  }
  return { points, maxNudge }
}

function positionOf({ geometry }: Pick<MarkerPoint, 'geometry'>): Point {
  const [lng = 0, lat = 0] = geometry.coordinates
  return { lat, lng }
}

const capped = ({ lat, lng }: Point, view: BoundingBox): Point => ({
  lat: Math.min(lat, view.nelat),
  lng: Math.min(lng, view.nelng),
})

/** Badges that were pulled onto an edge of the view join where they would cover each other. */
function joinOnEdges(entries: ClusterEntry[], view: BoundingBox, gapDegrees: number): ClusterEntry[] {
  const joined = new Map<string, ClusterEntry>()
  for (const entry of entries) {
    const { lat, lng } = entry.position
    const onEdge = lat === view.nelat || lng === view.nelng
    const steps = [view.nelat - lat, view.nelng - lng].map((degrees) => Math.round(degrees / gapDegrees))
    const key = onEdge ? `edge-${steps}` : entry.key
    const other = joined.get(key)
    joined.set(key, other ? { ...other, key, id: undefined, count: other.count + entry.count } : entry)
  }
  return [...joined.values()]
}

/** Indexes the markers once, and returns a function that gives the badges for any view. */
export function clusterMarkers(markers: Marker[], { minCluster, ...options }: ClusterOptions) {
  const { points, maxNudge } = spread(markers)
  const index = markers.length < minCluster ? undefined : new Supercluster<Origin>(options).load(points)

  function single(point: MarkerPoint, view: BoundingBox): ClusterEntry {
    const position = isInBox(point.properties, view) ? capped(positionOf(point), view) : positionOf(point)
    const { id } = point.properties
    return { key: `marker-${id}`, id, position, count: 1, zoom: options.maxZoom }
  }

  return (view: BoundingBox, zoom: number): ClusterEntry[] => {
    if (!index) return points.map((point) => single(point, view))

    // The search reaches past the view, to find what belongs inside it but was nudged out.
    const found = index.getClusters(
      [view.swlng, view.swlat, view.nelng + maxNudge, view.nelat + maxNudge],
      Math.round(zoom),
    )
    const entries = found.flatMap((feature) => {
      if (!('cluster_id' in feature.properties)) {
        const entry = single(feature as MarkerPoint, view)
        return isInBox(entry.position, view) ? entry : []
      }
      const { cluster_id: id, point_count: count } = feature.properties
      const position = positionOf(feature)
      const belongsInView =
        isInBox(position, view) ||
        index.getLeaves(id, Infinity).some(({ properties }) => isInBox(properties, view))
      if (!belongsInView) return []
      const splitsAt = Math.min(index.getClusterExpansionZoom(id), options.maxZoom)
      // Ids change with every list, and the badge of a cluster that is still the same should stay.
      const key = `cluster-${position.lat.toFixed(6)},${position.lng.toFixed(6)}`
      return { key, position: capped(position, view), count, zoom: splitsAt }
    })
    const degreesPerPixel = 360 / (options.extent * 2 ** zoom)
    return joinOnEdges(entries, view, options.radius * degreesPerPixel)
  }
}
