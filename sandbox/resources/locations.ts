import type { Location } from '../../src/records/location'
import { groups } from '../groups'
import { locations } from '../places'
import { open, refuse, resource, type Call } from '../server'

// About 20 miles.
const NEAR = 0.3
// The many groups after these would crowd out the ones that samples and tests count on.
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

const plain = (name: string) => name.replace(/\s/g, '').toUpperCase()

function find(call: Call) {
  if (call.has('typeahead')) {
    const wanted = plain(call.text('typeahead'))
    return { locations: locations.where(({ name }) => plain(name).startsWith(wanted)).map(withGroups) }
  }
  if (!call.has('lat')) refuse('Say what to look for.')
  const point = { lat: call.number('lat'), lng: call.number('lng') }
  const [nearest] = locations.all().sort((a, b) => distance(point, a) - distance(point, b))
  return distance(point, nearest) < NEAR ? { location: withGroups(nearest) } : {}
}

resource('/locations', { GET: open(find) })
