import type { Stored } from './common'
import type { Location } from './location'

/** An entry of somebody's address book. */
export interface Address extends Stored {
  id: number
  singleline: string
  multiline: string
  /** How to find it, or where things are left. */
  instructions?: string | null
  /** Where its owner has put the marker; without it, the postcode's place counts. */
  lat?: number | null
  lng?: number | null
  postcode?: Location
}

/** A postal address as the post office lists it. */
export interface PostalAddress {
  id: number
  singleline: string
}
