/*
 * Keeps the caller's own postal addresses and lists the properties of a postcode. Changes and
 * deletions share one lookup that ties the id to the caller.
 */
import { addresses, addressRecord, propertiesOf } from '../data/addresses'
import { locations } from '../data/places'
import { refuse, resource, type Call } from '../server/server'

/**
 * Somebody else's address gets the same answer as a missing one, so ids can't be probed.
 */
const mine = (call: Call) =>
  addresses.find(({ id, userid }) => id === call.number('id') && userid === call.me.id) ??
  refuse('No such address')

resource('/address', {
  GET: (call) => {
    if (!call.has('postcodeid')) {
      return { addresses: addresses.where(({ userid }) => userid === call.me.id).map(addressRecord) }
    }
    const postcode = locations.get(call.number('postcodeid')) ?? refuse('No such postcode')
    return { properties: propertiesOf(postcode.id) }
  },

  PUT: (call) => {
    const pafid = call.number('pafid')
    // The request names no postcode, so the property is looked for in every location.
    const isKnown = locations.all().some(({ id }) => propertiesOf(id).some((one) => one.id === pafid))
    if (!isKnown) refuse('No such address')
    const instructions = call.optionalText('instructions') ?? null
    return { id: addresses.add({ userid: call.me.id, pafid, instructions }).id }
  },

  PATCH: (call) => {
    const address = mine(call)
    // The presence of lat decides for both; a lng by itself is ignored.
    if (call.has('lat')) Object.assign(address, { lat: call.number('lat'), lng: call.number('lng') })
    // Presence is tested apart from the value: an absent field leaves the instructions alone, one
    // sent without a text sets them to null.
    if ('instructions' in call.fields) address.instructions = call.optionalText('instructions') ?? null
  },

  DELETE: (call) => void addresses.delete(mine(call).id),
})
