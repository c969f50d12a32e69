import { defineStore } from 'pinia'
import type { Context } from '@/records/common'
import type { Notification } from '@/records/newsfeed'
import { keep, RequestCounter, type Cache } from './cache'
import { poll } from './poll'

interface NotificationsState {
  list: Cache<Notification>
  /** Where the next chunk begins. */
  context: Context | null
  unreadCount: number
}

const PAUSE = 60_000

const lists = new RequestCounter()
// The menu asks twice when it opens: both get the same chunk.
let chunk: { request: number; answer: Promise<void> } | undefined

export const useNotificationsStore = defineStore('notifications', {
  state: (): NotificationsState => ({ list: {}, context: null, unreadCount: 0 }),

  saved: ({ unreadCount }) => ({ unreadCount }),

  getters: {
    getCurrentList: (state) => Object.values(state.list),

    getCurrentListInDescendingDateOrder: (state) =>
      Object.values(state.list).sort((a, b) => b.timestamp.localeCompare(a.timestamp) || b.id - a.id),

    getUnreadCount: (state) => state.unreadCount,
  },

  actions: {
    /** Keeps the count and the newest notifications up to date from now on. */
    updateNotifications() {
      return poll(this, () => Promise.all([this.count(), this.fetchNewest()]), PAUSE)
    },

    async fetchNewest() {
      // Taken for a chunk, the first ones would look to the menu as if there were no more.
      if (!this.context) return this.fetchNextListChunk()
      const request = lists.now()
      const { notifications = [] } = await this.$api.notification.list({})
      if (!lists.isStale(request)) keep(this.list, notifications)
    },

    async fetchNextListChunk(): Promise<void> {
      const request = lists.now()
      if (chunk?.request === request) return chunk.answer
      const answer = this.fetchChunk(request).finally(() => {
        if (chunk?.answer === answer) chunk = undefined
      })
      chunk = { request, answer }
      return answer
    },

    async fetchChunk(request: number) {
      const { notifications = [], context } = await this.$api.notification.list({ context: this.context })
      if (lists.isStale(request)) return
      keep(this.list, notifications)
      this.context = context ?? null
    },

    clear() {
      lists.next()
      this.list = {}
      this.context = null
    },

    async count() {
      this.unreadCount = await this.$api.notification.count()
    },

    updateUnreadNotificationCount() {
      return this.count()
    },

    async seen({ id }: { id: number }) {
      await this.$api.notification.seen(id)
      const notification = this.list[id]
      if (!notification || notification.seen) return
      notification.seen = true
      this.unreadCount = Math.max(0, this.unreadCount - 1)
    },

    async allSeen() {
      await this.$api.notification.allSeen()
      for (const notification of Object.values(this.list)) notification.seen = true
      this.unreadCount = 0
    },
  },
})
