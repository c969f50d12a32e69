/*
 * Finds local authorities by name, or describes one together with the groups that overlap its
 * area. The stored areas hold pairs of group id and overlap, which the answer by id turns into
 * full group entries. A search returns just ids and names, so the polygons are sent for one
 * authority at a time.
 */
import type { Authority } from '../../src/records/statistics'
import { groups } from '../data/groups'
import { Table } from '../data/network'
import { square } from '../data/places'
import { open, refuse, resource } from '../server/server'

interface Area extends Omit<Authority, 'groups'> {
  /** The groups that overlap its area, and by how much. */
  shares: [groupid: number, overlap: number][]
}

/**
 * Joins two squares into one shape by stripping the word POLYGON from each. For a lng of -1.6 they
 * are made at -1.6 and -0.7.
 */
const twoParts = (lat: number, lng: number) =>
  `MULTIPOLYGON(${[lng, lng + 0.9].map((at) => square(lat, at, 0.4).replace('POLYGON', '')).join(',')})`

// The sample's towns stand in columns of 24. These are three from each column that crosses the county.
const TOWNS = Array.from({ length: 17 }, (_, n): [number, number] => [
  1247 + 24 * Math.floor(n / 3) + (n % 3),
  (n + 1) / 20,
])

/**
 * Each id in shares has to belong to an existing group, since the answer looks it up without a
 * check. TOWNS adds 17 pairs: for n = 4 the id is 1247 + 24 + 1 = 1272 and the overlap 5 / 20 =
 * 0.25.
 */
export const authorities = new Table<Area>(() => [
  { id: 1, name: 'Ashcombe Borough Council', polygon: square(52.5, -1.5, 0.2), shares: [[1, 1]] },
  {
    id: 2,
    name: 'Midshire County Council',
    polygon: twoParts(52.6, -1.6),
    shares: [[2, 1], [3, 0.6], [6, 0.5], ...TOWNS],
  },
  { id: 3, name: 'Lonely Isle Council', polygon: square(58.5, -7.5, 0.1), shares: [] },
  { id: 4, name: 'Eastmoor District Council', polygon: 'POLYGON((oops', shares: [[5, 0.4]] },
])

resource('/authority', {
  GET: open((call) => {
    const search = call.optionalText('search')?.toLowerCase()
    if (search !== undefined) {
      const found = authorities.where(({ name }) => name.toLowerCase().includes(search))
      return { authorities: found.map(({ id, name }) => ({ id, name })) }
    }
    // The raw shares are split off so that they stay out of the answer, where groups takes their
    // place.
    const { shares, ...area } = authorities.get(call.number('id')) ?? refuse('No such authority')
    const authority: Authority = {
      ...area,
      groups: shares.map(([id, overlap]) => {
        const { nameshort, namedisplay, lat, lng, cga, dpa } = groups.get(id)!
        // The dpa wins over the cga, and a group with neither gets an empty text because poly must
        // be one.
        return { id, nameshort, namedisplay, overlap, lat, lng, poly: dpa ?? cga ?? '' }
      }),
    }
    return { authority }
  }),
})
