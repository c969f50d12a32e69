import { defineStore } from 'pinia'
import type { NewStory, StoryQuery } from '@/api/StoriesAPI'
import type { Story } from '@/records/story'
import { keep, refreshAfterChange, type Cache } from './cache'
import { LatestRequest } from './LatestRequest'

const fetches = new LatestRequest()

export const useStoriesStore = defineStore('stories', {
  state: () => ({ list: {} as Cache<Story> }),

  saved: () => ({}),

  getters: {
    /** Finds a story by its id, also as text. */
    get: (state) => (id: number | string) => state.list[Number(id)] as Story | undefined,
  },

  actions: {
    /** A story fetched by its id joins the others; any other fetch takes their place. */
    async fetch(query: StoryQuery) {
      await fetches.run(this.$api.stories.fetch(query), (stories) => {
        this.list = keep(query.id ? this.list : {}, stories)
      })
    },

    async add(story: NewStory) {
      await this.$api.stories.add(story)
    },

    async love({ id }: { id: number }) {
      await this.$api.stories.love(id)
      this.setLiked(id, true)
      await refreshAfterChange(this.refresh(id))
    },

    async unlove({ id }: { id: number }) {
      await this.$api.stories.unlove(id)
      this.setLiked(id, false)
      await refreshAfterChange(this.refresh(id))
    },

    setLiked(id: number, liked: boolean) {
      const story = this.list[id]
      if (!story || !!story.liked === liked) return
      this.list[id] = { ...story, liked, likes: (story.likes ?? 0) + (liked ? 1 : -1) }
    },

    async refresh(id: number) {
      const stories = await this.$api.stories.fetch({ id })
      if (this.list[id]) keep(this.list, stories)
    },

    // The review pages show the whole cache, so a reviewed story is removed from it.
    async useForPublicity({ id }: { id: number }) {
      await this.$api.stories.useForPublicity(id)
      delete this.list[id]
    },

    async dontUseForPublicity({ id }: { id: number }) {
      await this.$api.stories.dontUseForPublicity(id)
      delete this.list[id]
    },

    async useForNewsletter({ id }: { id: number }) {
      await this.$api.stories.useForNewsletter(id)
      delete this.list[id]
    },
  },
})
