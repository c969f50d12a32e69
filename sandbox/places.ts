import type { Location } from '../src/records/location'
import { Table } from './network'

/** A square around a point as WKT, its sides twice `reach` degrees long. */
export function square(lat: number, lng: number, reach: number): string {
  const corners = [
    [-1, -1],
    [1, -1],
    [1, 1],
    [-1, 1],
    [-1, -1],
  ]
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
