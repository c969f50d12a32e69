import { defineStore } from 'pinia'
import { toRaw } from 'vue'
import type { AddressChanges, NewAddress } from '@/api/AddressAPI'
import type { Address, PostalAddress } from '@/records/address'
import type { Point } from '@/utils/areas'
import { LatestRequest } from './helpers/LatestRequest'
import { SaveQueue } from './helpers/SaveQueue'
import { sendChange } from './helpers/sendChange'
import { findAdded, sendNew } from './helpers/sendNew'

interface AddressState {
  /** The address book, in the server's order. */
  list: Address[]
  /** The postal addresses of the postcode asked for last. */
  properties: PostalAddress[]
  /** The address chosen last on this device. */
  selected: number | null
  /** Where markers were put, by address, until that is stored or refused. */
  moves: Record<number, Point>
}

const lists = new LatestRequest()
const postcodes = new LatestRequest()
const saves = new SaveQueue()

export const useAddressStore = defineStore('address', {
  state: (): AddressState => ({ list: [], properties: [], selected: null, moves: {} }),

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

    /** Resolves to the new address's id, and selects it. */
    add(address: NewAddress): Promise<number> {
      const line = this.properties.find(({ id }) => id === address.pafid)?.singleline ?? ''
      const find = findAdded(
        () => this.list,
        ({ singleline }) => singleline === line,
      )
      return sendNew(address, () => this.$api.address.add(address), {
        apply: (id) => {
          this.list = [...this.list, { ...address, id, singleline: line, multiline: line }]
          this.select(id)
        },
        reread: this.fetch,
        find: () => {
          const id = find()
          if (id) this.select(id)
          return id
        },
        kind: `address ${address.pafid}`,
      })
    },

    async update(changes: AddressChanges) {
      const apply = () =>
        (this.list = this.list.map((one) => (one.id === changes.id ? { ...one, ...changes } : one)))
      await saves.save(changes.id, () =>
        sendChange(this.$api.address.patch(changes), { apply, reread: this.fetch }),
      )
    },

    async move({ id }: { id: number }, place: Point) {
      this.moves[id] = place
      try {
        await this.update({ id, ...place })
      } finally {
        if (toRaw(this.moves[id]) === place) delete this.moves[id]
      }
    },

    /** Resolves once the changes of an address are stored, and fails if the last one is not. */
    settle: ({ id }: { id: number }) => saves.settle(id),

    async delete({ id }: { id: number }) {
      const apply = () => (this.list = this.list.filter((one) => one.id !== id))
      await sendChange(this.$api.address.del(id), { apply, reread: this.fetch })
    },

    select(id: number | null) {
      this.selected = id
    },
  },
})
