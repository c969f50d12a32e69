import { defineStore } from 'pinia'
import type { FeedQuery, NewNews, ReferTo } from '@/api/NewsAPI'
import type { Context } from '@/records/common'
import type { FeedArea, NewsItem } from '@/records/newsfeed'
import type { User } from '@/records/user'
import { logFailure } from '@/utils/logFailure'
import { keep, refreshAfterChange, RequestCounter, type Cache } from './cache'

interface NewsfeedState {
  /** Threads and replies alike. */
  list: Cache<NewsItem>
  /** The ids of what the page shows, in its order. */
  feed: number[]
  users: Cache<User>
  context: Context | null
  area?: FeedArea
  /** How much is new. */
  count: number
}

interface InThread {
  id: number
  threadhead: number | string
}

const feeds = new RequestCounter()

const withReplies = (item: NewsItem): NewsItem[] => [item, ...(item.replies ?? []).flatMap(withReplies)]

export const useNewsfeedStore = defineStore('newsfeed', {
  state: (): NewsfeedState => ({
    list: {},
    feed: [],
    users: {},
    context: null,
    area: undefined,
    count: 0,
  }),

  saved: ({ area }) => ({ area }),

  getters: {
    get:
      (state) =>
      (id: number | string): NewsItem | undefined =>
        state.list[Number(id)],

    newsfeed: (state) => state.feed.flatMap((id) => state.list[id] ?? []),
    getContext: (state) => state.context,
  },

  actions: {
    async fetchFeed({ context, distance }: FeedQuery) {
      const request = feeds.now()
      const answer = await this.$api.news.fetchFeed({ context, distance })
      if (feeds.isStale(request)) return
      const items = answer.newsfeeds ?? []
      this.keepItems(items)
      keep(this.users, Object.values(answer.users ?? {}))
      this.feed = [...new Set([...this.feed, ...items.map(({ id }) => id)])]
      this.context = answer.context ?? null
      if (context || !items[0]) return
      this.seen(items[0]).catch(logFailure('Newsfeed not marked as seen'))
    },

    /** Nothing up to this thread counts as new any more. */
    async seen({ id }: { id: number }) {
      await this.$api.news.seen(id)
      await this.fetchCount()
    },

    async fetch(query: { id: number; lovelist?: boolean }): Promise<NewsItem | undefined> {
      const request = feeds.now()
      const item = await this.$api.news.fetch(query)
      if (!item) {
        this.drop(query.id)
        return undefined
      }
      this.keepItems([item])
      if (!feeds.isStale(request) && !this.feed.includes(item.id)) this.feed.push(item.id)
      return this.list[item.id]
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

    clearFeed() {
      feeds.next()
      this.feed = []
      this.context = null
    },

    setArea({ area }: { area: FeedArea }) {
      this.area = area
    },

    async fetchCount() {
      this.count = await this.$api.news.count()
    },

    async send(news: NewNews) {
      const id = await this.$api.news.send(news)
      await this.show(news.threadhead ?? id)
      if (news.threadhead || !this.list[id]) return
      this.feed = [id, ...this.feed.filter((other) => other !== id)]
    },

    async edit({ id, message, threadhead }: { id: number; message: string; threadhead?: number | string }) {
      await this.$api.news.edit(id, message)
      if (this.list[id]) this.list[id].message = message
      if (threadhead) await this.show(threadhead)
    },

    async delete({ id, threadhead }: InThread) {
      await this.$api.news.del(id)
      if (id === Number(threadhead)) this.drop(id)
      else await this.show(threadhead)
    },

    drop(id: number) {
      this.feed = this.feed.filter((other) => other !== id)
      delete this.list[id]
    },

    async love({ id, threadhead }: InThread) {
      await this.$api.news.love(id)
      await this.show(threadhead)
    },

    async unlove({ id, threadhead }: InThread) {
      await this.$api.news.unlove(id)
      await this.show(threadhead)
    },

    async unfollow({ id }: { id: number }) {
      await this.$api.news.unfollow(id)
      if (this.list[id]) this.list[id].unfollowed = true
    },

    async unhide({ id }: { id: number }) {
      await this.$api.news.unhide(id)
    },

    async referto({ id, type }: { id: number; type: ReferTo }) {
      await this.$api.news.referto(id, type)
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
