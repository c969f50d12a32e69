import type { Transport } from '../../src/records/isochrone'
import type { Point } from '../../src/utils/areas'
import { Table } from './network'
import { locations } from './places'

export interface Area {
  id: number
  userid: number
  locationid: number
  nickname: string | null
  minutes: number
  transport: Transport | null
  /** An unreadable outline, sent in place of the computed one until the area is changed. */
  polygon?: string
}

export const area = (id: number, userid: number, locationid: number, more: Partial<Area> = {}): Area => ({
  id,
  userid,
  locationid,
  nickname: null,
  minutes: 15,
  transport: null,
  ...more,
})

export const travelAreas = new Table<Area>(() => [
  area(1, 5, 1),
  area(2, 5, 2, { nickname: 'Work', minutes: 25, transport: 'Cycle' }),
  area(3, 5, 5, { nickname: 'My sister', polygon: 'POLYGON((oops' }),
  area(4, 9, 1, { minutes: 30 }),
])

/** Degrees of latitude travelled per minute. */
export const PACE = { Walk: 0.0008, Cycle: 0.0025, Drive: 0.006 }

/** Degrees of longitude that are as long as one of latitude, in the middle of the country. */
const STRETCH = 1.65
const CORNERS = 48

/** How far one gets in a direction: further along the roads than between them. */
const reachOf = ({ minutes, transport }: Area, angle: number) =>
  minutes * PACE[transport ?? 'Drive'] * (1 + 0.08 * Math.sin(3 * angle + 1) + 0.06 * Math.sin(7 * angle + 2))

export function outlineOf(area: Area): string {
  const { lat, lng } = locations.get(area.locationid)!
  const corners = Array.from({ length: CORNERS }, (_, n) => {
    const angle = (2 * Math.PI * n) / CORNERS
    const reach = reachOf(area, angle)
    return `${(lng + reach * Math.cos(angle) * STRETCH).toFixed(4)} ${(lat + reach * Math.sin(angle)).toFixed(4)}`
  })
  return area.polygon ?? `POLYGON((${[...corners, corners[0]].join(',')}))`
}

export function reaches(area: Area, point: Point): boolean {
  const { lat, lng } = locations.get(area.locationid)!
  const [north, east] = [point.lat - lat, (point.lng - lng) / STRETCH]
  return !area.polygon && Math.hypot(north, east) <= reachOf(area, Math.atan2(north, east))
}
