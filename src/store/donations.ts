import { defineStore } from 'pinia'
import type { NewDonation } from '@/api/DonationsAPI'
import { isOutcomeUnknown, SupersededError } from '@/api/errors'
import type { DonationFigures } from '@/records/donation'
import { sentDonations, type SentOutcome } from './helpers/sentDonations'

const NETWORK = 0

interface DonationsState {
  /** By group id, so that a group's figures are never shown as the network's. */
  figures: Record<number, DonationFigures>
}

export const useDonationsStore = defineStore('donations', {
  state: (): DonationsState => ({ figures: {} }),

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

    /**
     * The same, remembering under `description` that the donation was sent, for `sentDonations` to tell before it
     * is sent again. Never rejects.
     */
    async record(
      description: string,
      donation: NewDonation,
    ): Promise<{ outcome: SentOutcome | 'failed'; failure?: unknown }> {
      // The page can be closed while the answer is on its way.
      await sentDonations.set(description, 'unknown')
      try {
        const id = await this.add(donation)
        await sentDonations.set(description, id ? 'recorded' : undefined)
        return { outcome: id ? 'recorded' : 'failed' }
      } catch (failure) {
        // When the sign-in changes meanwhile, the answer is dropped.
        if (isOutcomeUnknown(failure) || failure instanceof SupersededError) {
          return { outcome: 'unknown', failure }
        }
        await sentDonations.set(description)
        return { outcome: 'failed', failure }
      }
    },
  },
})
