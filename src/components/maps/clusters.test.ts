/*
 * Checks which badges a set of markers gives for one fixed view, one degree high and wide, at
 * various zooms. Small helpers build the markers and reduce the badges to counts or rounded
 * latitudes, so each case can state plain numbers.
 */
import { expect, it } from 'vitest'
import { clusterMarkers, type Marker } from './clusters'

const OPTIONS = { radius: 60, extent: 256, minZoom: 0, maxZoom: 14, minCluster: 10 }
const VIEW = { swlat: 52, swlng: -2, nelat: 53, nelng: -1 }

/**
 * The markers share one spot, and being frozen they make any attempt to change them throw.
 */
const at = (count: number, lat: number, lng: number): Marker[] =>
  Array.from({ length: count }, (_, id) => Object.freeze({ id, lat, lng }))
const badges = (markers: Marker[], zoom = 10) => clusterMarkers(markers, OPTIONS)(VIEW, zoom)
const latitudes = (markers: Marker[], zoom?: number) =>
  badges(markers, zoom)
    .map(({ position }) => Number(position.lat.toFixed(3)))
    .sort()

// The latitudes run from 50.5 to 58.5, so only the third marker, at 52.5, lies in the view. The
// tenth lifts the list to minCluster, and from then on the view matters.
it('draws a few markers wherever they are, and of many only those in view', () => {
  const nine = Array.from({ length: 9 }, (_, id) => ({ id, lat: 50.5 + id, lng: -1.5 }))
  expect(badges(nine)).toHaveLength(9)
  // One without a position counts, but is not drawn.
  expect(badges([...nine, { id: 9, lat: 0, lng: 0 }])).toMatchObject([
    { key: 'marker-2', count: 1, zoom: 14 },
  ])
})

// The first marker stays, the second moves by 2 × 0.003 and the third by 3 × 0.003 degrees. At
// 52.999 the second would reach 53.005 and is held at the edge, 53.
it.each([
  ['spreads out markers on one spot', at(3, 52.5, -1.5), [52.5, 52.506, 52.509]],
  ['keeps them inside the view', at(2, 52.999, -1.5), [52.999, 53]],
  ['leaves those outside the view where they are', at(2, 55, -1.5), [55, 55.006]],
])('%s', (_, markers, expected) => {
  expect(latitudes(markers)).toEqual(expected)
})

it.each([10, 12, 15])(
  'at zoom %i counts every marker at the edge of the view, and none beyond it',
  (zoom) => {
    const total = (markers: Marker[]) => badges(markers, zoom).reduce((sum, { count }) => sum + count, 0)
    expect(total(at(40, 52.999, -1.5))).toBe(40)
    expect(Math.max(...latitudes(at(40, 52.999, -1.5), zoom))).toBe(53)
    expect(total(at(40, 53.001, -1.5))).toBe(0)
  },
)

// Markers 2 to 10 are nudged, the last by 0.03 degrees, and the other 4991 stay on the spot: ten
// badges.
it('keeps thousands of markers on one spot near it, in a few badges', () => {
  const found = badges(at(5000, 52.5, -1.5), 14)
  expect(found).toHaveLength(10)
  expect(found).toContainEqual(expect.objectContaining({ count: 4991 }))
  expect(Math.max(...latitudes(at(5000, 52.5, -1.5), 14))).toBe(52.53)
})

// The first marker stays put, while the nine nudged ones pass both edges, land on the same corner
// and become one badge.
it('joins the badges that are pulled into the corner of the view', () => {
  expect(badges(at(10, 52.996, -1.004), 14).map(({ count }) => count)).toEqual([1, 9])
})

it('zooms to where a cluster splits, but not past the highest zoom', () => {
  // With steps of 0.01 degrees the row splits at some zoom; with 1e-6 it never does, so the
  // highest zoom is expected.
  const row = (step: number) =>
    Array.from({ length: 10 }, (_, id) => ({ id, lat: 52.5, lng: -1.5 + id * step }))
  const [cluster] = badges(row(0.01), 5)
  expect(badges(row(0.01), cluster!.zoom - 1)).toHaveLength(1)
  expect(badges(row(0.01), cluster!.zoom - 0.4).length).toBeGreaterThan(1)
  expect(badges(row(1e-6), 5)).toMatchObject([{ count: 10, zoom: 14 }])
})
