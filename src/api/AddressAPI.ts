import type { Address, PostalAddress } from '@/records/address'
import { BaseAPI } from './BaseAPI'
import { listOf, payloadOf } from './payload'

export interface NewAddress {
  /** The id of the postal address. */
  pafid: number
  instructions?: string | null
}

/** New directions, or where the marker was put. */
export type AddressChanges = { id: number } & ({ instructions: string | null } | { lat: number; lng: number })

export class AddressAPI extends BaseAPI {
  async fetch() {
    return listOf<Address>(await this.$get('/address'), 'addresses')
  }

  /** The postal addresses of a postcode. */
  async fetchProperties(postcodeid: number) {
    return listOf<PostalAddress>(await this.$get('/address', { postcodeid }), 'properties')
  }

  async add(address: NewAddress) {
    return payloadOf<number>(await this.$putOnce('/address', address), 'id')
  }

  async patch(changes: AddressChanges) {
    await this.$patch('/address', changes)
  }

  async del(id: number) {
    await this.$del('/address', { id })
  }
}
