import type { Story } from '@/records/story'
import { BaseAPI } from './BaseAPI'
import { recordsOf } from './payload'

/** Which stories: one, a group's or all, an authority's, or one of the reviews'. */
export interface StoryQuery {
  id?: number | string
  groupid?: number | null
  limit?: number
  authorityid?: number | string
  /** What moderators have not looked at yet. */
  reviewed?: 0
  /** What may go into the newsletter, for those who make it. */
  newsletter?: true
  /** What members may vote on for the newsletter. */
  reviewnewsletter?: true
}

export interface NewStory {
  headline: string
  story: string
  /** The id of an uploaded photo. */
  photo: number | null
  public: 0 | 1
}

export class StoriesAPI extends BaseAPI {
  async fetch(query: StoryQuery) {
    return recordsOf<Story>(await this.$get('/stories', query), 'story', 'stories')
  }

  async add(story: NewStory) {
    return (await this.$putOnce<{ id: number }>('/stories', story)).id
  }

  async love(id: number) {
    await this.$post('/stories', { id, action: 'Like' })
  }

  async unlove(id: number) {
    await this.$post('/stories', { id, action: 'Unlike' })
  }

  async useForPublicity(id: number) {
    await this.$patch('/stories', { id, reviewed: 1, public: 1 })
  }

  async dontUseForPublicity(id: number) {
    await this.$patch('/stories', { id, reviewed: 1, public: 0 })
  }

  async useForNewsletter(id: number) {
    await this.$patch('/stories', { id, newsletterreviewed: 1, newsletter: 1 })
  }

  async dontUseForNewsletter(id: number) {
    await this.$patch('/stories', { id, newsletterreviewed: 1, newsletter: 0 })
  }
}
