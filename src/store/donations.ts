import { defineStore } from 'pinia'
import type { NewDonation } from '@/api/DonationsAPI'
import { LatestRequest } from './LatestRequest'

interface DonationsState {
  /** This month's figures, in whole pounds: those of the group, or the network, that was last asked for. */
  target?: number
  raised?: number
}

const fetches = new LatestRequest()

export const useDonationsStore = defineStore('donations', {
  state: (): DonationsState => ({ target: undefined, raised: undefined }),

  saved: () => ({}),

  actions: {
    async fetch({ groupid }: { groupid?: number | null } = {}) {
      await fetches.run(this.$api.donations.fetch(groupid), (figures) => {
        Object.assign(this, figures)
      })
    },

    /** Resolves to the new donation's id. */
    add(donation: NewDonation) {
      return this.$api.donations.add(donation)
    },
  },
})
