/*
 * Lists and counts notifications and marks them as seen, one by one or all at once.
 */
import type { Context } from '@/records/common'
import type { Notification } from '@/records/newsfeed'
import { BaseAPI } from './BaseAPI'
import { countOf, withList } from './payload'

export class NotificationAPI extends BaseAPI {
  async list(query: { limit?: number; context?: Context | null }) {
    const answer = await this.$get<{ notifications: Notification[]; context?: Context }>(
      '/notification',
      query,
    )
    // The whole answer is kept, so the `context` beside the list still reaches the caller.
    return withList(answer, 'notifications')
  }

  async count() {
    // `count: true` sets this request apart from `list`, which reads the same path.
    return countOf(await this.$get('/notification', { count: true }), 'count')
  }

  seen(id: number) {
    return this.$post('/notification', { id, action: 'Seen' })
  }

  allSeen() {
    return this.$post('/notification', { action: 'AllSeen' })
  }
}
