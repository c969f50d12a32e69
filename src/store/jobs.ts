import { defineStore } from 'pinia'
import type { JobQuery } from '@/api/JobAPI'
import type { Job } from '@/records/job'
import { RequestCounter } from './cache'

interface JobsState {
  list: Job[]
  /** The adverts could not be loaded, usually because of an ad blocker. */
  blocked: boolean
}

const searches = new RequestCounter()

export const useJobsStore = defineStore('jobs', {
  state: (): JobsState => ({ list: [], blocked: false }),

  saved: () => ({}),

  actions: {
    /** Never rejects: see `blocked`. */
    async fetch(query: JobQuery) {
      const request = searches.next()
      try {
        const jobs = await this.$api.job.fetch(query)
        if (!searches.isStale(request)) Object.assign(this, { list: jobs, blocked: false })
      } catch {
        if (!searches.isStale(request)) this.blocked = true
      }
    },

    clear() {
      searches.next()
      this.$reset()
    },

    async log(click: { id: Job['id'] } | { link: string }) {
      await this.$api.job.log(click)
    },
  },
})
