import type { Job } from '@/records/job'
import { BaseAPI } from './BaseAPI'
import { payloadOf } from './payload'

/** Adverts near a place, by its name or position, or a single one. */
export interface JobQuery {
  location?: string
  lat?: number
  lng?: number
  category?: string | null
  id?: number | string
}

export class JobAPI extends BaseAPI {
  // Ad blockers often stop these requests, so failures are not reported.
  async fetch(query: JobQuery) {
    return payloadOf<Job[]>(await this.$get('/jobs', query, false), 'jobs')
  }

  /** Notes a click, which earns the charity a little. */
  async log(click: { id: Job['id'] } | { link: string }) {
    await this.$postOnce('/jobs', click)
  }
}
