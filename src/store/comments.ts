import { defineStore } from 'pinia'
import type { CommentQuery } from '@/api/CommentAPI'
import type { Comment } from '@/records/comment'
import type { Context } from '@/records/common'
import { keep, RequestCounter, type Cache } from './cache'

interface CommentsState {
  list: Cache<Comment>
  context: Context | null
}

const lists = new RequestCounter()

/** Moderators' notes on members, for the page that lists them all. */
export const useCommentsStore = defineStore('comments', {
  state: (): CommentsState => ({ list: {}, context: null }),

  saved: () => ({}),

  getters: {
    getContext: (state) => state.context,

    sortedList: (state) => Object.values(state.list).sort((a, b) => Date.parse(b.date) - Date.parse(a.date)),
  },

  actions: {
    async fetch(query: CommentQuery) {
      const list = lists.now()
      const { comments = [], context = null } = await this.$api.comment.fetch(query)
      if (lists.isStale(list)) return
      keep(this.list, comments)
      this.context = context
    },

    clear() {
      lists.next()
      this.$reset()
    },
  },
})
