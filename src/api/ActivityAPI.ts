import type { RecentPost } from '@/records/activity'
import { BaseAPI } from './BaseAPI'
import { recordsOf } from './payload'

export class ActivityAPI extends BaseAPI {
  /** The latest posts of the whole network, as far as they can be put on a map. */
  async fetch() {
    const posts = recordsOf<RecentPost>(await this.$get('/activity'), 'activity', 'activities')
    return posts.filter(({ message, group }) => message && group)
  }
}
