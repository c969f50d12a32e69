import type { BoundingBox, Group } from '@/records/group'

/** The box round an outline in WKT, which writes longitudes first. An unreadable one has none. */
export function boxOf(outline?: string | null): BoundingBox | undefined {
  const points = [...(outline ?? '').matchAll(/(-?\d[\d.]*) +(-?\d[\d.]*)/g)]
  if (!points.length) return undefined
  const lngs = points.map(([, lng]) => Number(lng))
  const lats = points.map(([, , lat]) => Number(lat))
  return {
    swlat: Math.min(...lats),
    swlng: Math.min(...lngs),
    nelat: Math.max(...lats),
    nelng: Math.max(...lngs),
  }
}

export const isInBox = ({ lat, lng }: { lat: number; lng: number }, box: BoundingBox) =>
  lat >= box.swlat && lat <= box.nelat && lng >= box.swlng && lng <= box.nelng

/** A group's posting area, or its core where it has none. Its name depends on how the group was fetched. */
export const areaOf = ({ poly, dpa, polyofficial, cga, polygon }: Group) =>
  poly || dpa || polyofficial || cga || polygon
