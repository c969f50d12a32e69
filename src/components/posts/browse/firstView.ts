import type { BoundingBox } from '@/records/group'
import type { Isochrone } from '@/records/isochrone'
import type { Me } from '@/records/user'
import { boxAroundPoint, boxOf, isInBox, pointOf, unionOf, type Point } from '@/utils/areas'

const HOME_MARGIN = 0.01

export function homeOf(me?: Pick<Me, 'lat' | 'lng' | 'settings'>): Point | undefined {
  return pointOf(me) ?? pointOf(me?.settings?.mylocation)
}

/** The box that covers all readable outlines. */
export const isochroneBounds = (isochrones: Pick<Isochrone, 'polygon'>[]) =>
  unionOf(isochrones.flatMap(({ polygon }) => boxOf(polygon) ?? []))

/** Where the map opens for a member without travel-time areas. */
export function boundsAroundHome(home: Point, myGroups: { bbox?: BoundingBox }[]): BoundingBox {
  const box = myGroups.findLast(({ bbox }) => bbox && isInBox(home, bbox))?.bbox
  if (!box) return boxAroundPoint(home, HOME_MARGIN)
  // The map is wide and low, so it is fitted to the community's width only.
  const middle = (box.swlat + box.nelat) / 2
  return { ...box, swlat: middle, nelat: middle }
}
