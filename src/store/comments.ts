import { defineStore } from 'pinia'
import type { CommentQuery } from '@/api/CommentAPI'
import type { Comment } from '@/records/comment'
import type { Page } from '@/records/common'
import { keep, pageOf, type Cache } from './cache'

/** Moderators' notes on members, for the page that lists them all. */
export const useCommentsStore = defineStore('comments', {
  state: () => ({ list: {} as Cache<Comment>, deleted: {} as Record<number, true> }),

  saved: () => ({}),

  getters: {
    get:
      (state) =>
      (id: number): Comment | undefined =>
        state.list[id],
  },

  actions: {
    async fetch(query: CommentQuery): Promise<Page<Comment>> {
      const { comments, context } = await this.$api.comment.fetch(query)
      const page = pageOf(comments, context, query.context)
      keep(this.list, page.records)
      return page
    },

    /** Takes over an edited note. One that was deleted stays listed, so that the cards don't move. */
    keepChange(id: number, edited?: Comment) {
      if (edited) keep(this.list, [edited])
      else this.deleted[id] = true
    },
  },
})
