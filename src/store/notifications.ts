import { defineStore } from 'pinia'
import type { Context, Page } from '@/records/common'
import type { Notification } from '@/records/newsfeed'
import { keep, pageOf, RequestCounter, type Cache } from './cache'
import { poll } from './poll'

interface NotificationsState {
  list: Cache<Notification>
  unreadCount: number
}

const PAUSE = 60_000

// A count that was requested before notifications were read must not bring the badge back.
const counts = new RequestCounter()

export const useNotificationsStore = defineStore('notifications', {
  state: (): NotificationsState => ({ list: {}, unreadCount: 0 }),

  saved: ({ unreadCount }) => ({ unreadCount }),

  getters: {
    get:
      (state) =>
      (id: number): Notification | undefined =>
        state.list[id],
  },

  actions: {
    /** Keeps the count up to date from now on. */
    updateNotifications() {
      return poll(this, () => this.count(), PAUSE)
    },

    async fetchPage(query: { context?: Context | null; limit?: number }): Promise<Page<Notification>> {
      const { notifications, context } = await this.$api.notification.list(query)
      const page = pageOf(notifications, context, query.context)
      keep(this.list, page.records)
      return page
    },

    async count() {
      const request = counts.now()
      const count = await this.$api.notification.count()
      if (!counts.isStale(request)) this.unreadCount = count
    },

    async seen({ id }: { id: number }) {
      await this.$api.notification.seen(id)
      const notification = this.list[id]
      if (!notification || notification.seen) return
      notification.seen = true
      counts.next()
      this.unreadCount = Math.max(0, this.unreadCount - 1)
    },

    async allSeen() {
      await this.$api.notification.allSeen()
      for (const notification of Object.values(this.list)) notification.seen = true
      counts.next()
      this.unreadCount = 0
    },
  },
})
