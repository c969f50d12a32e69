import type { Job } from '@/records/job'
import { BaseAPI } from './BaseAPI'

/** Adverts near a place, by its name or position, or a single one. */
export interface JobQuery {
  location?: string
  lat?: number
  lng?: number
  category?: string | null
  id?: number | string
}

export class JobAPI extends BaseAPI {
  // Ad blockers stop these often. Nobody needs to be told.
  async fetch(query: JobQuery) {
    const { jobs } = await this.$get<{ jobs?: Job[] }>('/jobs', query, false)
    if (!jobs) throw new Error('Unexpected API data returned')
    return jobs
  }

  /** Notes a click, which earns the charity a little. */
  async log(click: { id: Job['id'] } | { link: string }) {
    await this.$postOnce('/jobs', click)
  }
}
