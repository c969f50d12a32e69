import type { Isochrone, Transport } from '../../src/records/isochrone'
import { Table } from '../data/network'
import { locations, square } from '../data/places'
import { deny, refuse, resource, type Call } from '../server/server'

interface Area {
  id: number
  userid: number
  locationid: number
  nickname: string | null
  minutes: number
  transport: Transport | null
  /** The outline is invalid until the next change computes it again. */
  polygon?: string
}

const area = (id: number, userid: number, locationid: number, more: Partial<Area> = {}): Area => ({
  ...{ id, userid, locationid, nickname: null, minutes: 15, transport: null },
  ...more,
})

const areas = new Table<Area>(() => [
  area(1, 5, 1),
  area(2, 5, 2, { nickname: 'Work', minutes: 25, transport: 'Cycle' }),
  area(3, 5, 5, { nickname: 'My sister', polygon: 'POLYGON((oops' }),
  area(4, 9, 1, { minutes: 30 }),
])

// Degrees travelled per minute.
const PACE = { Walk: 0.0008, Cycle: 0.0025, Drive: 0.006 }

function record({ userid, locationid, ...area }: Area): Isochrone {
  const location = locations.get(locationid)!
  const { lat, lng } = location
  const reach = area.minutes * PACE[area.transport ?? 'Drive']
  return { polygon: square(lat, lng, reach), ...area, location, lat, lng }
}

/** A member with a home location gets a default area around it. */
function keepHome({ me }: Call) {
  const locationid = me.settings?.mylocation?.id
  if (!locationid) return
  const home = areas.find(({ userid, nickname }) => userid === me.id && !nickname)
  if (home) home.locationid = locationid
  else areas.add(area(0, me.id, locationid))
}

const reachOf = (call: Call) => {
  const minutes = call.number('minutes')
  const transport = (call.optionalText('transport') || null) as Transport | null
  if (minutes < 1) refuse('Choose at least a minute.')
  if (transport && !(transport in PACE)) refuse('Unknown transport')
  return { minutes, transport }
}

function find(call: Call) {
  const found = areas.get(call.number('id')) ?? refuse('No such area')
  return found.userid === call.me.id ? found : deny()
}

resource('/isochrone', {
  GET: (call) => {
    keepHome(call)
    return { isochrones: areas.where(({ userid }) => call.flag('all') || userid === call.me.id).map(record) }
  },

  PUT: (call) => {
    const { id: locationid } = locations.get(call.number('locationid')) ?? refuse('Unknown postcode')
    const nickname = call.text('nickname')
    return { id: areas.add({ userid: call.me.id, locationid, nickname, ...reachOf(call) }).id }
  },

  PATCH: (call) => void Object.assign(find(call), reachOf(call), { polygon: undefined }),

  DELETE: (call) => void areas.delete(find(call).id),
})
