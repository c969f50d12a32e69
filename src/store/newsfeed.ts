import { defineStore } from 'pinia'
import { isRefusal } from '@/api/errors'
import type { FeedQuery, NewNews, ReferTo } from '@/api/NewsAPI'
import type { Page } from '@/records/common'
import type { FeedArea, NewsItem } from '@/records/newsfeed'
import type { User } from '@/records/user'
import { logFailure } from '@/utils/logFailure'
import { keep, refreshAfterChange, pageOf, StaleIds, type Cache } from './cache'

interface NewsfeedState {
  /** Threads and replies alike. */
  list: Cache<NewsItem>
  users: Cache<User>
  area?: FeedArea
  /** How much is new. */
  count: number
}

interface InThread {
  id: number
  threadhead: number | string
}

// An answer that was requested before a change must not undo it.
const changed = new StaleIds()

const withReplies = (item: NewsItem): NewsItem[] => [item, ...(item.replies ?? []).flatMap(withReplies)]

export const useNewsfeedStore = defineStore('newsfeed', {
  state: (): NewsfeedState => ({ list: {}, users: {}, area: undefined, count: 0 }),

  saved: ({ area }) => ({ area }),

  getters: {
    get:
      (state) =>
      (id: number | string): NewsItem | undefined =>
        state.list[Number(id)],
  },

  actions: {
    async fetchFeed({ context, distance }: FeedQuery): Promise<Page<NewsItem>> {
      const answer = await this.$api.news.fetchFeed({ context, distance })
      const page = pageOf(answer.newsfeeds, answer.context, context)
      this.keepItems(page.records)
      keep(this.users, Object.values(answer.users ?? {}))
      const [newest] = page.records
      if (!context && newest) this.seen(newest).catch(logFailure('Newsfeed not marked as seen'))
      return page
    },

    /** Nothing up to this thread counts as new any more. */
    async seen({ id }: { id: number }) {
      await this.$api.news.seen(id)
      await this.fetchCount()
    },

    async fetch(query: { id: number; lovelist?: boolean }): Promise<NewsItem | undefined> {
      const began = changed.now()
      try {
        const item = await this.$api.news.fetch(query)
        if (withReplies(item).some(({ id }) => changed.since(began, id))) return await this.fetch(query)
        this.keepItems([item])
      } catch (error) {
        if (!isRefusal(error)) throw error
        this.drop(query.id)
      }
      return this.list[query.id]
    },

    /** Replies are looked up one by one, so each is kept beside its thread. */
    keepItems(items: NewsItem[]) {
      const all = items.flatMap(withReplies)
      keep(this.list, all)
      keep(
        this.users,
        all.flatMap(({ user }) => user ?? []),
      )
    },

    setArea({ area }: { area: FeedArea }) {
      this.area = area
    },

    async fetchCount() {
      this.count = await this.$api.news.count()
    },

    /** Resolves to the new item, unless it could not be read back. */
    async send(news: NewNews): Promise<NewsItem | undefined> {
      const id = await this.$api.news.send(news).catch((error) => {
        // Without an answer the reply may have gone through, which its thread will show.
        if (news.threadhead && !isRefusal(error)) void this.show(news.threadhead)
        throw error
      })
      if (news.replyto) changed.add(news.replyto)
      await this.show(news.threadhead ?? id)
      return this.list[id]
    },

    async edit({ id, message, threadhead }: InThread & { message: string }) {
      await this.$api.news.edit(id, message)
      this.update(id, { message })
      await this.show(threadhead)
    },

    async delete({ id, threadhead }: InThread) {
      await this.$api.news.del(id)
      this.update(id, { deleted: true, visible: false })
      if (id !== Number(threadhead)) await this.show(threadhead)
    },

    update(id: number, changes: Partial<NewsItem>) {
      const item = this.list[id]
      if (!item) return
      changed.add(id)
      this.list[id] = { ...item, ...changes }
    },

    drop(id: number) {
      delete this.list[id]
    },

    async love({ id }: { id: number }) {
      await this.$api.news.love(id)
      this.setLoved(id, true)
    },

    async unlove({ id }: { id: number }) {
      await this.$api.news.unlove(id)
      this.setLoved(id, false)
    },

    setLoved(id: number, loved: boolean) {
      const item = this.list[id]
      if (item && !!item.loved !== loved)
        this.update(id, { loved, loves: (item.loves ?? 0) + (loved ? 1 : -1) })
    },

    async unfollow({ id }: { id: number }) {
      await this.$api.news.unfollow(id)
      this.update(id, { unfollowed: true })
    },

    async unhide({ id }: { id: number }) {
      await this.$api.news.unhide(id)
      this.update(id, { hidden: false })
      await this.show(id)
    },

    async referto({ id, type }: { id: number; type: ReferTo }) {
      await this.$api.news.referto(id, type)
      await this.show(id)
    },

    async report({ id, reason }: { id: number; reason: string }) {
      await this.$api.news.report(id, reason)
    },

    /** Shows a thread as it now is. */
    show(threadhead: number | string) {
      return refreshAfterChange(this.fetch({ id: Number(threadhead) }))
    },
  },
})
