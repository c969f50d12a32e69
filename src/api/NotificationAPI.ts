import type { Context } from '@/records/common'
import type { Notification } from '@/records/newsfeed'
import { BaseAPI } from './BaseAPI'

export class NotificationAPI extends BaseAPI {
  list(query: { limit?: number; context?: Context | null }) {
    return this.$get<{ notifications?: Notification[]; context?: Context }>('/notification', query)
  }

  async count() {
    return (await this.$get<{ count?: number }>('/notification', { count: true })).count ?? 0
  }

  seen(id: number) {
    return this.$post('/notification', { id, action: 'Seen' })
  }

  allSeen() {
    return this.$post('/notification', { action: 'AllSeen' })
  }
}
