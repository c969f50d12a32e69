/*
 * Makes up postal addresses from postcodes by arithmetic, so that none need storing, and keeps
 * members' own addresses, which point to them by pafid.
 */
import type { Address, PostalAddress } from '../../src/records/address'
import { Table } from './network'
import { locations } from './places'

export type StoredAddress = Pick<Address, 'id' | 'instructions' | 'lat' | 'lng'> & {
  userid: number
  /** The postal address that it was made from. */
  pafid: number
}

const STREETS = ['Mill Lane', 'Church Road', 'Station Road', 'Market Place']
const HOUSES = 12
/**
 * HOUSES must stay under this, or the ids of one postcode run into the next one's.
 */
const PER_POSTCODE = 100

/** The postal addresses of a postcode. Two flats have the same first line. */
export const propertiesOf = (postcodeid: number): PostalAddress[] => {
  const postcode = locations.get(postcodeid)
  if (!postcode) return []
  const street = STREETS[postcodeid % STREETS.length]
  // For n, 0 and 1 both give house 1, so postcode 1 has the same line at 101 and 102, and ends
  // with house 11 at 112.
  return Array.from({ length: HOUSES }, (_, n) => ({
    id: postcodeid * PER_POSTCODE + n + 1,
    singleline: `${Math.max(n, 1)} ${street}, Ashcombe, ${postcode.name}`,
  }))
}

export const addresses = new Table<StoredAddress>(() => [
  { id: 1, userid: 5, pafid: 102, instructions: 'The blue door beside the bakery.' },
  { id: 2, userid: 5, pafid: 204, instructions: null, lat: 52.5112, lng: -1.4795 },
  { id: 3, userid: 1, pafid: 107, instructions: 'Ring twice.' },
  { id: 4, userid: 27, pafid: 206, instructions: null },
])

/**
 * Undoes the arithmetic of propertiesOf: 204 / 100 rounds down to postcode 2. It throws if the
 * pafid has no postcode or no property there.
 */
export function addressRecord({ id, pafid, instructions, lat, lng }: StoredAddress): Address {
  const postcode = locations.get(Math.floor(pafid / PER_POSTCODE))
  const singleline = propertiesOf(postcode!.id).find((one) => one.id === pafid)!.singleline
  return { id, singleline, multiline: singleline.replaceAll(', ', '\n'), instructions, lat, lng, postcode }
}
