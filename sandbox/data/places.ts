import type { ChangedMapping, Location } from '../../src/records/location'
import { Table } from './network'

/** A square around a point as WKT, its sides twice `reach` degrees long. */
export function square(lat: number, lng: number, reach: number): string {
  const corners = [
    [-1, -1],
    [1, -1],
    [1, 1],
    [-1, 1],
    [-1, -1],
  ] as const
  return `POLYGON((${corners.map(([x, y]) => `${(lng + x * reach).toFixed(4)} ${(lat + y * reach).toFixed(4)}`).join(',')}))`
}

const area = (id: number, name: string, lat: number, lng: number): Location => ({
  id,
  name,
  lat,
  lng,
  polygon: square(lat, lng, 0.01),
  area: { id: id + 100, name: `${name.split(' ')[0]} area` },
})

/** The postcodes; which groups lie near is worked out when asked. */
export const locations = new Table<Location>(() => [
  area(1, 'SB1 1AA', 52.5, -1.5),
  area(2, 'SB1 2BB', 52.51, -1.48),
  area(5, 'SB5 5EE', 53.2, -2.1),
  area(9, 'SB9 9ZZ', 58.5, -7.5),
])

const withHole = square(52.54, -1.53, 0.01).replace(/\)$/, `,${square(52.54, -1.53, 0.004).slice(8, -1)})`)

/** What moderators draw around the postcodes of one neighbourhood. */
export const areas = new Table<Location>(() => [
  ...locations.all().map(({ area, lat, lng, polygon }) => ({ ...area!, lat, lng, polygon })),
  { id: 120, name: 'Round the common', lat: 52.54, lng: -1.53, polygon: withHole },
])

const CHANGED = 250

/** Postcodes that have lately moved from one area to another. */
export const changedMappings = new Table<ChangedMapping>(() =>
  Array.from({ length: CHANGED }, (_, n) => ({
    id: n + 1,
    lat: 52.48 + (n % 25) * 0.002,
    lng: -1.52 + Math.floor(n / 25) * 0.004,
    name: `SB1 ${n % 10}${String.fromCharCode(65 + (n % 26), 65 + Math.floor(n / 26))}`,
    oldname: 'SB1 area',
    newname: 'Round the common',
  })),
)
