import { defineStore } from 'pinia'
import type { NewDonation } from '@/api/DonationsAPI'
import type { DonationFigures } from '@/records/donation'

const NETWORK = 0

interface DonationsState {
  /** By group id, so that a group's figures are never shown as the network's. */
  figures: Record<number, DonationFigures>
}

export const useDonationsStore = defineStore('donations', {
  state: (): DonationsState => ({ figures: {} }),

  saved: () => ({}),

  getters: {
    /** Without a group, the figures of the whole network. */
    get: (state) => (groupid?: number | null) => state.figures[groupid ?? NETWORK],
  },

  actions: {
    async fetch({ groupid }: { groupid?: number | null } = {}) {
      const figures = await this.$api.donations.fetch(groupid)
      this.figures[groupid ?? NETWORK] = figures
      return figures
    },

    /** Resolves to the new donation's id, if it was recorded. */
    add(donation: NewDonation) {
      return this.$api.donations.add(donation)
    },
  },
})
