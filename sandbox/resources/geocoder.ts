/*
 * Answers a place search with GeoJSON points, rebuilt on each request from the groups and
 * locations tables, for names that start with the query.
 */
import { groups } from '../data/groups'
import { locations } from '../data/places'
import { serve } from '../server/server'

/**
 * GeoJSON puts longitude first, the reverse of these parameters.
 */
const point = (id: number, name: string, lat: number, lng: number) => ({
  type: 'Feature',
  geometry: { type: 'Point', coordinates: [lng, lat] },
  properties: { osm_id: id, name, country: 'United Kingdom' },
})

// Towns are named after their communities.
const places = () => [
  ...groups
    .where(({ type }) => type === 'Trovana')
    .map(({ id, namedisplay, lat, lng }) => point(id, namedisplay.replace(' Trovana', ''), lat, lng)),
  ...locations.all().map(({ id, name, lat, lng }) => point(10_000 + id, name, lat, lng)),
]

serve('/geocoder/api', (_, { query }) => {
  const wanted = (query.get('q') ?? '').trim().toLowerCase()
  // Each name starts with an empty string, so a blank query matches everything here; the answer
  // below sends an empty list instead.
  const features = places().filter(({ properties }) => properties.name.toLowerCase().startsWith(wanted))
  return {
    type: 'application/json',
    body: JSON.stringify({ type: 'FeatureCollection', features: wanted ? features : [] }),
  }
})
