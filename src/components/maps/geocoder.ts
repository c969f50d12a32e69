/*
 * Holds the settings for a place search limited to the country's bounds, and turns the features it
 * answers with into places that a map can show. Each usable feature gets a label, a point and a
 * box, and boundsOfPlace later makes proper bounds of that box.
 */
import { boxAround } from '@/utils/areas'
import { settings } from '@/utils/settings'
import { COUNTRY_BOUNDS } from './mapDefaults'

/**
 * Latitude comes first here, but longitude first in the features, so placeOf has to swap them.
 */
type Corner = [lat: number, lng: number]

export interface Place {
  id: number
  name: string
  /** Any two opposite corners of the area to show. */
  bbox: [Corner, Corner]
  lat: number
  lng: number
}

/**
 * Also the order of the parts in a label, from the narrowest to the widest.
 */
const LABEL_PARTS = ['name', 'street', 'suburb', 'hamlet', 'town', 'city'] as const

interface Feature {
  geometry?: { type: string; coordinates?: [lng: number, lat: number] } | null
  properties?:
    | ({ osm_id: number; extent?: [lng: number, lat: number, lng: number, lat: number] | null } & {
        [part in (typeof LABEL_PARTS)[number]]?: string | null
      })
    | null
}

const { swlng, swlat, nelng, nelat } = COUNTRY_BOUNDS
const SEARCHED_AREA = [swlng, swlat, nelng, nelat].join()
const MAX_PLACES = 5
/** Degrees shown on each side of a place that has no area of its own. */
const POINT_MARGIN = 0.01

/**
 * Gives undefined for a feature without coordinates or properties, and for a shape other than a
 * point that has no extent.
 */
function placeOf({ geometry, properties }: Feature): Place | undefined {
  if (!geometry?.coordinates || !properties) return undefined
  const { extent } = properties
  if (!extent && geometry.type !== 'Point') return undefined

  const [lng, lat] = geometry.coordinates
  const [lng1, lat1, lng2, lat2] = extent ?? [
    lng - POINT_MARGIN,
    lat - POINT_MARGIN,
    lng + POINT_MARGIN,
    lat + POINT_MARGIN,
  ]
  return {
    id: properties.osm_id,
    name: LABEL_PARTS.flatMap((part) => properties[part] || []).join(', '),
    bbox: [
      [lat1, lng1],
      [lat2, lng2],
    ],
    lat,
    lng,
  }
}

/** The props that make an `Autocomplete` search for places. */
export const geocoder = {
  url: settings.geocoder,
  customParams: { bbox: SEARCHED_AREA },
  min: 3,
  debounce: 200,
  restrict: true,
  // Cuts to five before dropping unusable features, so fewer than five may be offered even when
  // more were found.
  process: ({ features }: { features?: Feature[] | null }): Place[] =>
    (features ?? []).slice(0, MAX_PLACES).flatMap((feature) => placeOf(feature) ?? []),
}

export const boundsOfPlace = ({ bbox }: Pick<Place, 'bbox'>) =>
  boxAround(bbox.map(([lat, lng]) => ({ lat, lng })))
