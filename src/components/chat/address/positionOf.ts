import type { Address } from '@/records/address'

/** Where its owner has put an address's marker, or else where its postcode lies. */
export function positionOf({ lat, lng, postcode }: Pick<Address, 'lat' | 'lng' | 'postcode'>) {
  if (lat || lng) return { lat: lat ?? 0, lng: lng ?? 0 }
  return postcode ? { lat: postcode.lat, lng: postcode.lng } : undefined
}
