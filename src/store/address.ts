import { defineStore } from 'pinia'
import type { AddressChanges, NewAddress } from '@/api/AddressAPI'
import type { Address, PostalAddress } from '@/records/address'
import { LatestRequest } from './LatestRequest'

interface AddressState {
  /** The address book, in the server's order. */
  list: Address[]
  /** The postal addresses of the postcode asked for last. */
  properties: PostalAddress[]
  /** The address chosen last on this device. */
  selected: number | null
}

const lists = new LatestRequest()
const postcodes = new LatestRequest()

export const useAddressStore = defineStore('address', {
  state: (): AddressState => ({ list: [], properties: [], selected: null }),

  saved: ({ selected }) => ({ selected }),

  actions: {
    async fetch() {
      await lists.run(this.$api.address.fetch(), (list) => {
        this.list = list
      })
    },

    async fetchProperties({ postcodeid }: { postcodeid: number }) {
      await postcodes.run(this.$api.address.fetchProperties(postcodeid), (properties) => {
        this.properties = properties
      })
    },

    add(address: NewAddress): Promise<number> {
      return this.$api.address.add(address)
    },

    async update(changes: AddressChanges) {
      await this.$api.address.patch(changes)
      this.list = this.list.map((one) => (one.id === changes.id ? { ...one, ...changes } : one))
    },

    async delete({ id }: { id: number }) {
      await this.$api.address.del(id)
      this.list = this.list.filter((one) => one.id !== id)
    },

    select(id: number | null) {
      this.selected = id
    },
  },
})
