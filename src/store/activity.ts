import { defineStore } from 'pinia'
import type { RecentPost } from '@/records/activity'

interface ActivityState {
  list: RecentPost[]
  /** The last answer, and when it was asked for. */
  latest: RecentPost[]
  asked: number
}

const PAUSE = 10_000

/** What members have just posted, for the live map. */
export const useActivityStore = defineStore('activity', {
  state: (): ActivityState => ({ list: [], latest: [], asked: 0 }),

  saved: () => ({}),

  getters: {
    listRecentMessages: (state) => [...state.list],
  },

  actions: {
    // The live map empties the list and asks again each second while it is short. One answer serves for longer.
    async fetchRecentMessages() {
      if (Date.now() - this.asked >= PAUSE) {
        this.asked = Date.now()
        this.latest = await this.$api.activity.fetch()
      }
      this.list = this.latest
    },

    clearRecentMessages() {
      this.list = []
    },
  },
})
