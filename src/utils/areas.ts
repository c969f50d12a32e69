import type { BoundingBox, Group } from '@/records/group'

export interface Point {
  lat: number
  lng: number
}

/** The position of a record. The server sends 0 or nothing for both values where there is none. */
export function pointOf(record?: { lat?: number | null; lng?: number | null } | null): Point | undefined {
  return record?.lat || record?.lng ? { lat: record.lat ?? 0, lng: record.lng ?? 0 } : undefined
}

const EARTH_RADIUS_METRES = 6_371_000

const toRadian = (degrees: number) => (degrees * Math.PI) / 180

/** The great-circle distance in metres. */
export function getDistance(origin: Point, destination: Point): number {
  const haversine = (degrees: number) => Math.sin(toRadian(degrees) / 2) ** 2
  const a =
    haversine(destination.lat - origin.lat) +
    Math.cos(toRadian(origin.lat)) *
      Math.cos(toRadian(destination.lat)) *
      haversine(destination.lng - origin.lng)
  return 2 * Math.asin(Math.sqrt(a)) * EARTH_RADIUS_METRES
}

/** The smallest box that holds the points, of which there must be at least one. */
export function boxAround(points: Point[]): BoundingBox {
  const lats = points.map(({ lat }) => lat)
  const lngs = points.map(({ lng }) => lng)
  return {
    swlat: Math.min(...lats),
    swlng: Math.min(...lngs),
    nelat: Math.max(...lats),
    nelng: Math.max(...lngs),
  }
}

/** Moves each edge outwards by a share of the box's height or width. */
export function padBox({ swlat, swlng, nelat, nelng }: BoundingBox, ratio: number): BoundingBox {
  const lat = (nelat - swlat) * ratio
  const lng = (nelng - swlng) * ratio
  return { swlat: swlat - lat, swlng: swlng - lng, nelat: nelat + lat, nelng: nelng + lng }
}

/** Moves each edge outwards by some degrees. */
export const growBox = ({ swlat, swlng, nelat, nelng }: BoundingBox, degrees: number): BoundingBox => ({
  swlat: swlat - degrees,
  swlng: swlng - degrees,
  nelat: nelat + degrees,
  nelng: nelng + degrees,
})

export const boxAroundPoint = (point: Point, degrees: number) => growBox(boxAround([point]), degrees)

/** The smallest box that holds the boxes, if there are any. */
export function unionOf(boxes: BoundingBox[]): BoundingBox | undefined {
  const corners = boxes.flatMap(({ swlat, swlng, nelat, nelng }) => [
    { lat: swlat, lng: swlng },
    { lat: nelat, lng: nelng },
  ])
  return corners.length ? boxAround(corners) : undefined
}

/** The box round an outline in WKT, which writes longitudes first. An unreadable one has none. */
export function boxOf(outline?: string | null): BoundingBox | undefined {
  const pairs = [...(outline ?? '').matchAll(/(-?\d[\d.]*) +(-?\d[\d.]*)/g)]
  if (!pairs.length) return undefined
  return boxAround(pairs.map(([, lng, lat]) => ({ lat: Number(lat), lng: Number(lng) })))
}

export const isInBox = ({ lat, lng }: Point, box: BoundingBox) =>
  lat >= box.swlat && lat <= box.nelat && lng >= box.swlng && lng <= box.nelng

/** A group's posting area, or its core where it has none. Its name depends on how the group was fetched. */
export const areaOf = ({ poly, dpa, polyofficial, cga, polygon }: Group) =>
  poly || dpa || polyofficial || cga || polygon
