/*
 * Caches newsfeed threads and replies in one flat list by id, beside a cache of their authors, and
 * sends the user's posts and changes. Answers are flattened on the way in and compared with
 * changes made here since the request began, so that an older answer does not undo them. A post
 * goes through send, which shows it under the id the server gave and can read its thread again.
 * When the answer to a post is lost, the post is looked for among newly read items, so that it is
 * not sent twice.
 */
import { defineStore } from 'pinia'
import { isRefusal } from '@/api/errors'
import type { FeedQuery, NewNews, ReferTo } from '@/api/NewsAPI'
import type { Page } from '@/records/common'
import type { FeedArea, NewsItem } from '@/records/newsfeed'
import type { User } from '@/records/user'
import { logFailure } from '@/utils/logFailure'
import { useAuthStore } from './auth'
import { beginRequest, change, drop, isNewer, keep, pageOf, type Cache } from './helpers/cache'
import { LatestRequest } from './helpers/LatestRequest'
import { sendChange } from './helpers/sendChange'
import { sendNew } from './helpers/sendNew'
import { sendReport } from './helpers/sendReport'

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

const counts = new LatestRequest()

export const authorIdOf = ({ userid, user }: NewsItem) => userid ?? user?.id

/**
 * Flattens depth first, an item before its replies: thread 1 with reply 2, itself answered by 3,
 * gives 1, 2, 3.
 */
const withReplies = (item: NewsItem): NewsItem[] => [item, ...(item.replies ?? []).flatMap(withReplies)]

export const useNewsfeedStore = defineStore('newsfeed', {
  state: (): NewsfeedState => ({ list: {}, users: {}, area: undefined, count: 0 }),

  saved: ({ area }) => ({ area }),

  getters: { get: (state) => (id: number | string) => state.list[Number(id)] },

  actions: {
    async fetchFeed({ context, distance }: FeedQuery): Promise<Page<NewsItem>> {
      // Taken before the request goes out, so that a change made while waiting counts as newer
      // than the answer.
      const began = beginRequest()
      const answer = await this.$api.news.fetchFeed({ context, distance })
      const page = pageOf(answer.newsfeeds, answer.context, context)
      this.keepItems(
        page.records.filter((item) => !this.isOutdated(item, began)),
        began,
      )
      keep(this.users, Object.values(answer.users ?? {}), began)
      // Only a first page, asked for without a context, marks the feed as seen. This is not
      // awaited, so a failure is logged and the page is still returned.
      const [newest] = page.records
      if (!context && newest) this.seen(newest).catch(logFailure('Newsfeed not marked as seen'))
      return page
    },

    /** Nothing up to this thread counts as new any more. */
    async seen({ id }: { id: number }) {
      await sendChange(this.$api.news.seen(id), { apply: () => (this.count = 0), reread: this.fetchCount })
    },

    async fetch(query: { id: number; lovelist?: boolean }): Promise<NewsItem | undefined> {
      const began = beginRequest()
      try {
        const item = await this.$api.news.fetch(query)
        // Something in the thread changed here during the wait, so the answer is dropped and a new
        // request made, with a start of its own.
        if (this.isOutdated(item, began)) return await this.fetch(query)
        this.keepItems([item], began)
      } catch (error) {
        if (!isRefusal(error)) throw error
        drop(this.list, query.id)
      }
      return this.list[query.id]
    },

    /** Whether something in a fetched thread is newer here. */
    isOutdated(item: NewsItem, began: number) {
      return withReplies(item).some(({ id }) => isNewer(this.list, id, began))
    },

    /** Replies are looked up one by one, so each is kept beside its thread. */
    keepItems(items: NewsItem[], began = beginRequest()) {
      const all = items.flatMap(withReplies)
      keep(this.list, all, began)
      keep(
        this.users,
        all.flatMap(({ user }) => user ?? []),
        began,
      )
    },

    setArea({ area }: { area: FeedArea }) {
      this.area = area
    },

    async fetchCount() {
      await counts.run(this.$api.news.count(), (count) => {
        this.count = count
      })
    },

    /** Resolves to the new item, unless it has gone again already, or what it answers has. */
    async send(news: NewNews): Promise<NewsItem | undefined> {
      const { message, replyto } = news
      let { threadhead } = news
      // A reply is not sent when what it answers is no longer in a visible thread. A missing
      // threadhead becomes NaN, which finds no thread either.
      if (replyto && !this.isInThread(replyto, Number(threadhead))) return undefined
      const id = await sendNew(news, () => this.$api.news.send(news), {
        apply: (id) => {
          // A new thread heads itself. Setting this here also makes the reread below fetch that
          // one thread; without an id, as after a lost answer, it fetches the feed.
          threadhead ??= id
          this.showSent({ id, message, replyto, threadhead })
        },
        reread: () => (threadhead ? this.reread(threadhead) : this.fetchFeed({ distance: this.area ?? 0 })),
        find: this.findSent(
          (item) => item.message?.trim() === message.trim() && (item.replyto ?? 0) === (replyto ?? 0),
        ),
        kind: replyto ? `reply to ${replyto}` : 'thread',
      })
      if (replyto && !this.isInThread(id, Number(threadhead))) drop(this.list, id)
      return this.list[id]
    },

    isInThread(id: number, threadhead: number) {
      // Nested replies give only the ids; each one is looked up in the list, whose entry may hold
      // replies that showSent has added since the thread was fetched.
      const isIn = (item?: NewsItem): boolean =>
        !!item && (item.id === id || !!item.replies?.some((reply) => isIn(this.list[reply.id])))
      const head = this.list[threadhead]
      return !!head?.visible && isIn(head)
    },

    async referto({ id, type }: { id: number; type: ReferTo }) {
      // The request's 'Recived' appears as 'ReferToReceived' in the stored item; other types are
      // only prefixed.
      const shownAs = `ReferTo${type === 'Recived' ? 'Received' : type}`
      await sendNew<unknown>({ id, type }, () => this.$api.news.referto(id, type), {
        reread: () => this.reread(id),
        find: this.findSent((item) => item.type === shownAs && item.threadhead === id),
        kind: `referral of ${id}`,
      })
    },

    /** Returns a function that finds an item of one's own that has come since. */
    findSent(isSame: (item: NewsItem) => boolean) {
      // Worked out before anything is sent. With 1 as the highest id here, an own item 4 can match
      // but item 1 cannot, even with the same text. An empty list gives 0.
      const newest = Math.max(0, ...Object.values(this.list).map(({ id }) => id))
      const me = useAuthStore().user?.id
      return () =>
        Object.values(this.list).find((item) => item.id > newest && authorIdOf(item) === me && isSame(item))
          ?.id
    },

    showSent(sent: Pick<NewsItem, 'id' | 'message' | 'replyto' | 'threadhead'>) {
      const me = useAuthStore().user!
      const item = { ...sent, type: 'Message', userid: me.id, added: new Date().toISOString(), visible: true }
      this.users[me.id] ??= me
      this.keepItems([item])
      // The new item is also added to the replies of the item it answers, or isInThread would not
      // reach it.
      const parent = sent.replyto && this.list[sent.replyto]
      if (parent) this.update(parent.id, { replies: [...(parent.replies ?? []), item] })
    },

    async edit({ id, message, threadhead }: InThread & { message: string }) {
      await this.change(id, this.$api.news.edit(id, message), { message }, { threadhead })
    },

    async delete({ id, threadhead }: InThread) {
      const showsAll = id === threadhead
      const changes = { deleted: true, visible: false }
      await this.change(id, this.$api.news.del(id), changes, { threadhead, showsAll })
    },

    async love({ id }: { id: number }) {
      await this.change(id, this.$api.news.love(id), this.withLove(id, true), { showsAll: true })
    },

    async unlove({ id }: { id: number }) {
      await this.change(id, this.$api.news.unlove(id), this.withLove(id, false), { showsAll: true })
    },

    withLove(id: number, loved: boolean): Partial<NewsItem> {
      const { loves = 0, loved: before } = this.list[id] ?? {}
      // Counts the difference between the two states: 2 loves become 3 when loved, stay 3 when
      // loved again, and go back to 2 when unloved.
      return { loved, loves: loves + Number(loved) - Number(!!before) }
    },

    async unfollow({ id }: { id: number }) {
      await this.change(id, this.$api.news.unfollow(id), { unfollowed: true }, { showsAll: true })
    },

    async unhide({ id }: { id: number }) {
      await this.change(id, this.$api.news.unhide(id), { hidden: false })
    },

    report({ id, reason }: { id: number; reason: string }) {
      return sendReport(this.$api.news.report(id, reason))
    },

    /** Sends a change that shows in the item itself. */
    async change(
      id: number,
      request: Promise<unknown>,
      changes: Partial<NewsItem>,
      { threadhead = id, showsAll = false }: { threadhead?: number | string; showsAll?: boolean } = {},
    ) {
      const apply = () => this.update(id, changes)
      await sendChange(request, { apply, reread: () => this.reread(threadhead), showsAll })
    },

    update(id: number, changes: Partial<NewsItem>) {
      // This is the imported cache helper, not the action of the same name, which is reached
      // through this.
      change(this.list, id, changes)
    },

    /** Shows a thread or a reply as it now is. */
    reread(id: number | string) {
      return this.fetch({ id: Number(id) })
    },
  },
})
