import type { Address, PostalAddress } from '@/records/address'
import { BaseAPI } from './BaseAPI'

export interface NewAddress {
  /** The id of the postal address. */
  pafid: number
  instructions?: string | null
}

/** New directions, or where the marker was put. */
export type AddressChanges = { id: number } & ({ instructions: string | null } | { lat: number; lng: number })

export class AddressAPI extends BaseAPI {
  async fetch() {
    return (await this.$get<{ addresses?: Address[] }>('/address')).addresses ?? []
  }

  /** The postal addresses of a postcode. */
  async fetchProperties(postcodeid: number) {
    return (await this.$get<{ properties?: PostalAddress[] }>('/address', { postcodeid })).properties ?? []
  }

  async add(address: NewAddress) {
    return (await this.$putOnce<{ id: number }>('/address', address)).id
  }

  async patch(changes: AddressChanges) {
    await this.$patch('/address', changes)
  }

  async del(id: number) {
    await this.$del('/address', { id })
  }
}
