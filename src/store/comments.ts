import { defineStore } from 'pinia'
import type { CommentQuery, NewComment } from '@/api/CommentAPI'
import type { Comment } from '@/records/comment'
import type { Page } from '@/records/common'
import { keep, pageOf, type Cache } from './cache'
import { useUserStore } from './user'

/** Moderators' notes on members. The list is for the page that shows them all; cards have those of their member. */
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

    add(note: NewComment) {
      return useUserStore().send(note.userid, this.$api.comment.add(note))
    },

    edit(userid: number, note: Comment) {
      return useUserStore().send(
        userid,
        this.$api.comment.save(note),
        () => this.list[note.id] && keep(this.list, [note]),
      )
    },

    /** A deleted note stays listed, so that the cards don't move. */
    delete(userid: number, id: number) {
      return useUserStore().send(userid, this.$api.comment.del(id), () => (this.deleted[id] = true))
    },
  },
})
