import type { MapOptions } from '@/components/maps/useMap'
import type { Group } from '@/records/group'
import { boxOf } from '@/utils/areas'
import { readShape } from '@/utils/readShape'

const GROUP_ZOOM = 13

/** A community's posting area, else its core area, else its centre. */
export function startingView({ poly, polyofficial, lat, lng }: Partial<Group> = {}): MapOptions {
  const bounds = boxOf([poly, polyofficial].find(readShape))
  if (bounds) return { bounds }
  return { center: lat == null || lng == null ? undefined : { lat, lng }, zoom: GROUP_ZOOM }
}
