import { defineStore } from 'pinia'
import type { JobQuery } from '@/api/JobAPI'
import type { Job } from '@/records/job'
import { LatestRequest } from './helpers/LatestRequest'

interface JobsState {
  list: Job[]
  /** The place name for which the list was fetched, if it was fetched by name. */
  location?: string
  /** The adverts could not be loaded, usually because of an ad blocker. */
  blocked: boolean
}

const searches = new LatestRequest()

export const useJobsStore = defineStore('jobs', {
  state: (): JobsState => ({ list: [], location: undefined, blocked: false }),

  actions: {
    /** Never rejects: see `blocked`. */
    async fetch(query: JobQuery) {
      const found = this.$api.job.fetch(query).catch(() => undefined)
      await searches.run(found, (jobs) => {
        this.blocked = !jobs
        if (!jobs) return
        this.list = jobs
        this.location = query.location
      })
    },

    clear() {
      searches.cancel()
      this.$reset()
    },

    async log(click: { id: Job['id'] } | { link: string }) {
      await this.$api.job.log(click)
    },
  },
})
