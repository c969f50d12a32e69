import type { Viewport } from '@/components/maps/useMap'
import type { Group } from '@/records/group'
import { getDistance, isInBox, pointOf, type Point } from '@/utils/areas'

const METRES_PER_MILE = 1609.34

export function groupsOnMap(groups: Group[]) {
  // Loading a language's rules takes time, which the start of the app hasn't.
  const { compare } = new Intl.Collator(undefined, { sensitivity: 'accent', numeric: true })
  return groups
    .filter(({ type, onmap, publish, lat, lng }) => type === 'Trovana' && onmap && publish && (lat || lng))
    .map((group) => ({ group, name: group.namedisplay }))
    .sort((a, b) => compare(a.name, b.name))
    .map(({ group }) => group)
}

export const regionsOf = (groups: Group[]) =>
  [...new Set(groups.flatMap(({ region }) => region?.trim() || []))].sort()

export const isInRegion = (group: Group, region: string) =>
  !!region.trim() && group.region?.trim().toLowerCase() === region.trim().toLowerCase()

/** A large community may have a second centre. */
function centresOf({ lat, lng, altlat, altlng }: Group): Point[] {
  const second = pointOf({ lat: altlat, lng: altlng })
  return second ? [{ lat, lng }, second] : [{ lat, lng }]
}

/** The communities in view that offer themselves for joining at the map's centre, nearest first. */
export function closestGroups(groups: Group[], { bounds, center }: Omit<Viewport, 'zoom'>): Group[] {
  return groups
    .flatMap((group) => {
      const centres = centresOf(group)
      if (!centres.some((centre) => isInBox(centre, bounds))) return []
      const limit = (group.showjoin || Infinity) * METRES_PER_MILE
      const distance = centres.map((centre) => getDistance(center, centre)).find((metres) => metres <= limit)
      return distance === undefined ? [] : { group, distance }
    })
    .sort((a, b) => a.distance - b.distance)
    .map(({ group }) => group)
}
