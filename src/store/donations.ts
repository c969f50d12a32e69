import { defineStore } from 'pinia'
import type { NewDonation } from '@/api/DonationsAPI'
import { RequestCounter } from './cache'

interface DonationsState {
  /** This month's figures, in whole pounds: those of the group, or the network, that was last asked for. */
  target?: number
  raised?: number
}

const fetches = new RequestCounter()

export const useDonationsStore = defineStore('donations', {
  state: (): DonationsState => ({ target: undefined, raised: undefined }),

  saved: () => ({}),

  actions: {
    async fetch({ groupid }: { groupid?: number | null } = {}) {
      const request = fetches.next()
      const figures = await this.$api.donations.fetch(groupid)
      if (!fetches.isStale(request)) Object.assign(this, figures)
    },

    /** Resolves to the new donation's id. */
    add(donation: NewDonation) {
      return this.$api.donations.add(donation)
    },
  },
})
