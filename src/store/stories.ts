import { defineStore } from 'pinia'
import { isOutcomeUnknown, isRefusal, OutcomeUnknownError } from '@/api/errors'
import type { NewStory, StoryQuery } from '@/api/StoriesAPI'
import type { Story } from '@/records/story'
import { beginRequest, change, drop, keep, keepOnly, type Cache } from './helpers/cache'
import { LatestRequest } from './helpers/LatestRequest'
import { sendChange } from './helpers/sendChange'

const SEND_AGAIN =
  "The server's answer didn't arrive. Please send your story again. It doesn't matter if we get it twice."

const fetches = new LatestRequest()
/** What the page lists. */
let listed: StoryQuery | undefined

export const useStoriesStore = defineStore('stories', {
  state: () => ({ list: {} as Cache<Story> }),

  getters: {
    /** Finds a story by its id, also as text. */
    get: (state) => (id: number | string) => state.list[Number(id)],
  },

  actions: {
    /** A story fetched by its id joins the others; any other fetch takes their place. */
    async fetch(query: StoryQuery) {
      if (!query.id) listed = query
      const began = beginRequest()
      const put = query.id ? keep : keepOnly
      await fetches.run(this.$api.stories.fetch(query), (stories) => put(this.list, stories, began))
    },

    /** Its author can't see it before a volunteer has reviewed it, nor check whether it has arrived. */
    async add(story: NewStory) {
      await this.$api.stories.add(story).catch((error) => {
        throw isOutcomeUnknown(error) ? new OutcomeUnknownError(error.message, SEND_AGAIN) : error
      })
    },

    async love({ id }: { id: number }) {
      const apply = () => this.setLiked(id, true)
      await sendChange(this.$api.stories.love(id), { apply, reread: () => this.refresh(id) })
    },

    async unlove({ id }: { id: number }) {
      const apply = () => this.setLiked(id, false)
      await sendChange(this.$api.stories.unlove(id), { apply, reread: () => this.refresh(id) })
    },

    setLiked(id: number, liked: boolean) {
      const story = this.list[id]
      if (!story || !!story.liked === liked) return
      change(this.list, id, { liked, likes: (story.likes ?? 0) + (liked ? 1 : -1) })
    },

    async refresh(id: number) {
      const began = beginRequest()
      const stories = await this.$api.stories.fetch({ id })
      if (this.list[id]) keep(this.list, stories, began)
    },

    /** Resolves to a listed story as the server has it now, or to nothing when it is gone. */
    async read(id: number): Promise<Story | undefined> {
      await this.refresh(id).catch((error) => {
        if (!isRefusal(error)) throw error
        drop(this.list, id)
      })
      return this.list[id]
    },

    async useForPublicity({ id }: { id: number }) {
      await this.review(id, this.$api.stories.useForPublicity(id))
    },

    async dontUseForPublicity({ id }: { id: number }) {
      await this.review(id, this.$api.stories.dontUseForPublicity(id))
    },

    async useForNewsletter({ id }: { id: number }) {
      await this.review(id, this.$api.stories.useForNewsletter(id))
    },

    /** The review pages show the whole cache, so a reviewed story is removed from it. */
    async review(id: number, decision: Promise<unknown>) {
      const apply = () => drop(this.list, id)
      const reread = async () => listed && this.fetch(listed)
      await sendChange(decision, { apply, reread, showsAll: true })
    },
  },
})
