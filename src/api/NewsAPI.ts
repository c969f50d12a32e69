/*
 * Reads the newsfeed and acts on its items, all through `/newsfeed`. The HTTP method and the
 * `action` field tell the requests apart, so a POST without an `action` creates an item and one
 * with it acts on an existing item. `fetchFeed` keeps the whole answer, because the users and the
 * context come beside the list, whereas `fetch`, `send` and `count` unwrap a single value.
 */
import type { Context } from '@/records/common'
import type { FeedArea, NewsItem } from '@/records/newsfeed'
import type { User } from '@/records/user'
import { BaseAPI } from './BaseAPI'
import { countOf, payloadOf, withList } from './payload'

export interface FeedQuery {
  context?: Context | null
  distance: FeedArea
}

export interface NewNews {
  message: string
  imageid?: number
  /** The item that this answers, and the thread that both are in. */
  replyto?: number
  threadhead?: number
}

/** Where a volunteer's notice sends people who have written into the wrong place. The server misspells one. */
export type ReferTo = 'Offer' | 'Wanted' | 'Taken' | 'Recived'

export class NewsAPI extends BaseAPI {
  async fetchFeed(query: FeedQuery) {
    const answer = await this.$get<{
      newsfeeds: NewsItem[]
      users?: Record<number, User>
      context?: Context
    }>('/newsfeed', query)
    return withList(answer, 'newsfeeds')
  }

  async fetch(query: { id: number; lovelist?: boolean }) {
    return payloadOf<NewsItem>(await this.$get('/newsfeed', query), 'newsfeed')
  }

  async send(news: NewNews) {
    // The id is read straight from the answer, so an answer without one makes this resolve to
    // undefined.
    return (await this.$postOnce<{ id: number }>('/newsfeed', news)).id
  }

  edit(id: number, message: string) {
    return this.$patch('/newsfeed', { id, message, action: 'Edit' })
  }

  del(id: number) {
    return this.$del('/newsfeed', { id })
  }

  async love(id: number) {
    await this.$post('/newsfeed', { id, action: 'Love' })
  }

  async unlove(id: number) {
    await this.$post('/newsfeed', { id, action: 'Unlove' })
  }

  async unfollow(id: number) {
    await this.$post('/newsfeed', { id, action: 'Unfollow' })
  }

  async report(id: number, reason: string) {
    await this.$postOnce('/newsfeed', { id, reason, action: 'Report' })
  }

  async referto(id: number, type: ReferTo) {
    // The type becomes part of the action's name: 'Taken' is sent as `ReferToTaken`. Correcting
    // the spelling of 'Recived' in `ReferTo` would therefore change what the server is asked to
    // do.
    await this.$postOnce('/newsfeed', { id, action: `ReferTo${type}` })
  }

  async unhide(id: number) {
    await this.$post('/newsfeed', { id, action: 'Unhide' })
  }

  async seen(id: number) {
    await this.$post('/newsfeed', { id, action: 'Seen' })
  }

  /** The number of unseen items; 0 for somebody who is signed out. */
  async count() {
    return countOf(await this.$get('/newsfeed', { count: true }), 'unseencount')
  }
}
