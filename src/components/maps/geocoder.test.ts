/*
 * Feeds hand-made search results to the geocoder and checks the names, boxes and number of places
 * it returns.
 */
import { expect, it } from 'vitest'
import { boundsOfPlace, geocoder } from './geocoder'

const feature = (properties: object = {}, type = 'Point') => ({
  geometry: { type, coordinates: [-2, 53] as [number, number] },
  properties: { osm_id: 1, ...properties },
})

// Name parts follow a fixed order, not that of the properties, and a null street leaves no gap.
it('names a place, and puts a box round a bare point', () => {
  const features = [feature({ city: 'Leeds', street: null, name: 'Mill', town: 'Otley' })]
  const bbox = [
    [52.99, -2.01],
    [53.01, -1.99],
  ]
  expect(geocoder.process({ features })).toEqual([
    { id: 1, name: 'Mill, Otley, Leeds', lat: 53, lng: -2, bbox },
  ])
})

// Here the first corner is the north-western one, and boundsOfPlace still sorts out south and
// north.
it('reads an extent that starts in the north', () => {
  const [place] = geocoder.process({ features: [feature({ extent: [-1.2, 52.1, -1, 51.9] })] })
  expect(place!.bbox[0]).toEqual([52.1, -1.2])
  expect(boundsOfPlace(place!)).toEqual({ swlat: 51.9, swlng: -1.2, nelat: 52.1, nelng: -1 })
})

// Two of the first five can't be used, and the sixth is never looked at, so three remain.
it('offers what is usable among the first five', () => {
  const usable = [1, 2, 3, 4].map((osm_id) => feature({ osm_id }))
  const features = [feature({}, 'Polygon'), { geometry: null }, ...usable]
  expect(geocoder.process({ features }).map(({ id }) => id)).toEqual([1, 2, 3])
  expect(geocoder.process({})).toEqual([])
})
