import type { RecentPost } from '@/records/activity'
import { BaseAPI } from './BaseAPI'
import { recordsOf } from './payload'

export class ActivityAPI extends BaseAPI {
  /** The latest posts of the whole network. */
  async fetch() {
    return recordsOf<RecentPost>(await this.$get('/activity'), 'activity', 'activities')
  }
}
