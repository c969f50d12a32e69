/*
 * Caches the user's notifications and the number still unread, which can be polled from the
 * server. Marking goes through noteSeen, which changes the entries and the count together and
 * cancels a count still on its way. allSeen first reads the newest page, as it must not mark what
 * has only just come.
 */
import { defineStore } from 'pinia'
import type { Context, Page } from '@/records/common'
import type { Notification } from '@/records/newsfeed'
import { runPooled } from '@/utils/runPooled'
import { beginRequest, change, keep, pageOf, type Cache } from './helpers/cache'
import { LatestRequest } from './helpers/LatestRequest'
import { poll } from './helpers/poll'
import { sendChange } from './helpers/sendChange'

interface NotificationsState {
  list: Cache<Notification>
  unreadCount: number
}

const PAUSE = 60_000
const CHANGES_AT_ONCE = 4

// A count that was requested before notifications were read must not bring the badge back.
const counts = new LatestRequest()

export const useNotificationsStore = defineStore('notifications', {
  state: (): NotificationsState => ({ list: {}, unreadCount: 0 }),

  saved: ({ unreadCount }) => ({ unreadCount }),

  getters: { get: (state) => (id: number) => state.list[id] },

  actions: {
    /** Keeps the count up to date from now on. */
    updateNotifications() {
      return poll(this, () => this.count(), PAUSE)
    },

    async fetchPage(query: { context?: Context | null; limit?: number }): Promise<Page<Notification>> {
      const began = beginRequest()
      const { notifications, context } = await this.$api.notification.list(query)
      const page = pageOf(notifications, context, query.context)
      return { ...page, records: keep(this.list, page.records, began) }
    },

    async count() {
      await counts.run(this.$api.notification.count(), (count) => {
        this.unreadCount = count
      })
    },

    async seen({ id }: { id: number }) {
      const apply = () => {
        const notification = this.list[id]
        // An id that is unknown here or already seen leaves the count alone, so a repeated call
        // does not subtract twice.
        if (notification && !notification.seen) this.noteSeen([notification], this.unreadCount - 1)
      }
      await sendChange(this.$api.notification.seen(id), { apply, reread: this.reread, showsAll: true })
    },

    /** Those that have come since the list was fetched stay new. */
    async allSeen() {
      // Must be worked out before the fetch below, which adds newer notifications to the same
      // list.
      const newest = Math.max(...Object.values(this.list).map(({ id }) => id))
      const { records } = await this.fetchPage({})
      if (records.some(({ id, seen }) => id > newest && !seen)) {
        // One request for all would take in the new ones too, so the older unread ones are marked
        // one by one, up to four requests together.
        const older = (await this.fetchUnread()).filter(({ id }) => id <= newest)
        const steps = older.map((notification) => () => this.seen(notification))
        return runPooled(steps, CHANGES_AT_ONCE)
      }
      const apply = () => this.noteSeen(Object.values(this.list), 0)
      await sendChange(this.$api.notification.allSeen(), { apply, reread: this.reread, showsAll: true })
    },

    async fetchUnread() {
      await this.count()
      const unread: Notification[] = []
      let context: Context | null = null
      // Stops once as many unread ones are found as the server counted, or when the pages end:
      // with a count of 2, a first page holding three is enough.
      do {
        const page: Page<Notification> = await this.fetchPage({ context })
        unread.push(...page.records.filter(({ seen }) => !seen))
        context = page.context
      } while (context && unread.length < this.unreadCount)
      return unread
    },

    noteSeen(notifications: Notification[], left: number) {
      for (const { id } of notifications) change(this.list, id, { seen: true })
      counts.cancel()
      // Does not go below zero: with a count of 0, marking one more gives 0, not -1.
      this.unreadCount = Math.max(0, left)
    },

    reread() {
      return Promise.all([this.count(), this.fetchPage({})])
    },
  },
})
