/*
 * Looks up places, and keeps the areas that volunteers draw. A read tries three kinds of question
 * in turn: the start of a name, a box, then a point, for which the closest place within reach is
 * given. Places come with the groups around them, while a box yields areas instead. Volunteers add
 * and redraw areas, but deleting one takes a moderator of the group named in the request.
 */
import type { Location } from '../../src/records/location'
import { isInBox } from '../../src/utils/areas'
import { groups, mustModerate, mustVolunteer } from '../data/groups'
import { areas, changedMappings, locations } from '../data/places'
import { open, refuse, resource, type Call } from '../server/server'

// About 20 miles.
const NEAR = 0.3
// The generated groups begin at this id. They are left out, so that they don't displace the ones that samples and tests rely on.
const HAND_MADE = 1000

type Point = Pick<Location, 'lat' | 'lng'>

/** In degrees of latitude; good enough for one country. */
const distance = (one: Point, other: Point) =>
  Math.hypot(one.lat - other.lat, (one.lng - other.lng) * Math.cos((one.lat * Math.PI) / 180))

const withGroups = (place: Location): Location => ({
  ...place,
  groupsnear: groups
    .where((group) => group.id < HAND_MADE && group.publish !== 0 && distance(place, group) < NEAR)
    .sort((a, b) => distance(place, a) - distance(place, b))
    .slice(0, 5)
    .map(({ id, type, nameshort, namedisplay }) => ({ id, type, nameshort, namedisplay, ontn: false })),
})

/**
 * Lets names match whatever their spacing and case: 'ab1 2cd' becomes 'AB12CD'.
 */
const plain = (name: string) => name.replace(/\s/g, '').toUpperCase()

function within(call: Call) {
  const box = call.box()
  const isInside = (point: Point) => isInBox(point, box)
  return {
    locations: areas
      .where(isInside)
      .map(({ polygon, ...area }) => (call.flag('areas') ? { ...area, polygon } : area)),
    ...(call.flag('dodgy') && { dodgy: changedMappings.where(isInside) }),
  }
}

/** An area as it was drawn; its place is the middle of its corners. */
function drawn(call: Call) {
  const polygon = call.text('polygon')
  // Each pair has longitude first, as in '-1.5 52.5', which gives lat 52.5 and lng -1.5.
  const corners = [...polygon.matchAll(/(-?[\d.]+) (-?[\d.]+)/g)].map(([, lng, lat]) => ({
    lat: Number(lat),
    lng: Number(lng),
  }))
  // A closed ring repeats its first corner, so even a triangle has four.
  if (!/^(MULTI)?POLYGON/.test(polygon) || corners.length < 4) refuse('This is no outline.')
  const middle = (axis: 'lat' | 'lng') =>
    corners.reduce((sum, corner) => sum + corner[axis], 0) / corners.length
  return { name: call.text('name'), polygon, lat: middle('lat'), lng: middle('lng') }
}

function find(call: Call) {
  if (call.has('typeahead')) {
    const wanted = plain(call.text('typeahead'))
    return { locations: locations.where(({ name }) => plain(name).startsWith(wanted)).map(withGroups) }
  }
  if (call.has('swlat')) return within(call)
  if (!call.has('lat')) refuse('Say what to look for.')
  const point = { lat: call.number('lat'), lng: call.number('lng') }
  const [nearest] = locations.all().sort((a, b) => distance(point, a) - distance(point, b))
  // Out of reach, or with no places at all, the answer is an empty object, not a refusal.
  return nearest && distance(point, nearest) < NEAR ? { location: withGroups(nearest) } : {}
}

resource('/locations', {
  GET: open(find),

  PUT: (call) => {
    mustVolunteer(call.me)
    return { id: areas.add(drawn(call)).id }
  },

  PATCH: (call) => {
    mustVolunteer(call.me)
    // Overwrites the stored area in place, so its id stays.
    Object.assign(areas.get(call.number('id')) ?? refuse('No such area'), drawn(call))
  },

  DELETE: (call) => {
    mustModerate(call.me, call.number('groupid'))
    if (!areas.delete(call.number('id'))) refuse('No such area')
  },
})
