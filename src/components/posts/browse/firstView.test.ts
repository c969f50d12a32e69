/*
 * Checks the area that the map covers at first, either from travel-time outlines or from the
 * member's home and communities, and where that home is taken from.
 */
import { expect, it } from 'vitest'
import type { Location } from '@/records/location'
import { boundsAroundHome, homeOf, isochroneBounds } from './firstView'

it('covers all readable outlines', () => {
  // An unreadable outline between two good ones must not spoil their union. The outlines give
  // longitude before latitude.
  const broken = { polygon: 'POLYGON((oops' }
  const areas = [
    { polygon: 'POLYGON((-2 50,-1 50,-1 51,-2 50))' },
    broken,
    { polygon: 'POLYGON((0 52,1 52,1 53,0 52))' },
  ]
  expect(isochroneBounds(areas)).toEqual({ swlat: 50, swlng: -2, nelat: 53, nelng: 1 })
  expect(isochroneBounds([broken])).toBeUndefined()
})

it('opens across the last community that holds the home, or else close around it', () => {
  const groups = [
    { bbox: { swlat: 49, swlng: -3, nelat: 51, nelng: 0 } },
    { bbox: { swlat: 50, swlng: -1, nelat: 51, nelng: 0 } },
    {},
  ]
  // Both boxes hold this home, so the last one wins. Its latitudes shrink to their middle, (50 +
  // 51) / 2 = 50.5, while its longitudes stay.
  expect(boundsAroundHome({ lat: 50.7, lng: -0.5 }, groups)).toEqual({
    swlat: 50.5,
    swlng: -1,
    nelat: 50.5,
    nelng: 0,
  })
  expect(boundsAroundHome({ lat: 51.5, lng: 0 }, groups)).toEqual({
    swlat: 51.49,
    swlng: -0.01,
    nelat: 51.51,
    nelng: 0.01,
  })
})

it('takes the saved postcode for a member without a position', () => {
  const mylocation = { lat: 52, lng: -1 } as Location
  // A latitude without a longitude is no position, and neither is 0, 0 below.
  expect(homeOf({ lat: 0, lng: null, settings: { mylocation } })).toEqual({ lat: 52, lng: -1 })
  expect(homeOf({ lat: 0, lng: 0 })).toBeUndefined()
})
