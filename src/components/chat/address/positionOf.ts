import type { Address } from '@/records/address'
import { pointOf } from '@/utils/areas'

/** Where its owner has put an address's marker, or else where its postcode lies. */
export function positionOf({ lat, lng, postcode }: Pick<Address, 'lat' | 'lng' | 'postcode'>) {
  return pointOf({ lat, lng }) ?? pointOf(postcode)
}
