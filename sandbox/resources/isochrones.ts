/*
 * Answers for a member's travel areas, each made of a place, a transport and a number of minutes.
 * A read first makes the default area follow the member's home, then turns the stored areas into
 * records with an outline and the full place. Changing and deleting share one lookup, which denies
 * an area that belongs to somebody else.
 */
import type { Isochrone, Transport } from '../../src/records/isochrone'
import { area, outlineOf, PACE, travelAreas, type Area } from '../data/isochrones'
import { locations } from '../data/places'
import { deny, refuse, resource, type Call } from '../server/server'

function record(area: Area): Isochrone {
  const { id, nickname, minutes, transport } = area
  const location = locations.get(area.locationid)!
  const { lat, lng } = location
  return { id, nickname, minutes, transport, polygon: outlineOf(area), location, lat, lng }
}

/** A member with a home location gets a default area around it. */
function keepHome({ me }: Call) {
  const locationid = me.settings?.mylocation?.id
  if (!locationid) return
  // The area without a nickname is the default one. It is moved when the home has changed, not
  // added again, so repeated reads leave one.
  const home = travelAreas.find(({ userid, nickname }) => userid === me.id && !nickname)
  if (home) home.locationid = locationid
  else travelAreas.add(area(0, me.id, locationid))
}

const reachOf = (call: Call) => {
  const minutes = call.number('minutes')
  const transport = (call.optionalText('transport') || null) as Transport | null
  if (minutes < 1) refuse('Choose at least a minute.')
  if (transport && !(transport in PACE)) refuse('Unknown transport')
  return { minutes, transport }
}

function find(call: Call) {
  const found = travelAreas.get(call.number('id')) ?? refuse('No such area')
  return found.userid === call.me.id ? found : deny()
}

resource('/isochrone', {
  GET: (call) => {
    keepHome(call)
    return {
      isochrones: travelAreas.where(({ userid }) => call.flag('all') || userid === call.me.id).map(record),
    }
  },

  PUT: (call) => {
    const { id: locationid } = locations.get(call.number('locationid')) ?? refuse('Unknown postcode')
    const nickname = call.text('nickname')
    return { id: travelAreas.add({ userid: call.me.id, locationid, nickname, ...reachOf(call) }).id }
  },

  // Clearing `polygon` drops the outline stored for the old minutes and transport. The owner is
  // checked before the new values are read.
  PATCH: (call) => void Object.assign(find(call), reachOf(call), { polygon: undefined }),

  DELETE: (call) => void travelAreas.delete(find(call).id),
})
