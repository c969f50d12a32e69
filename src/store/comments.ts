import { defineStore } from 'pinia'
import type { CommentQuery, NewComment } from '@/api/CommentAPI'
import type { Comment } from '@/records/comment'
import type { Page } from '@/records/common'
import { NOTE_LINES } from '@/utils/constants'
import { useAuthStore } from './auth'
import { beginRequest, change, keep, pageOf, type Cache } from './cache'
import { followPeople } from './people'
import { findAdded, sendNew } from './sendNew'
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
      const began = beginRequest()
      const { comments, context } = await this.$api.comment.fetch(query)
      const page = pageOf(comments, context, query.context)
      return { ...page, records: keep(this.list, page.records, began) }
    },

    /** `shown` are the notes that the member has had so far. */
    async add(note: NewComment, shown: Comment[] = []) {
      const users = useUserStore()
      const me = useAuthStore().user?.id
      await sendNew(note, () => this.$api.comment.add(note), {
        reread: () => users.reread(note.userid),
        find: findAdded(
          () => users.get(note.userid)?.comments ?? shown,
          ({ byuser, ...found }) =>
            byuser?.id === me && NOTE_LINES.every((line) => (found[line] ?? '') === (note[line] ?? '')),
        ),
        kind: `note on member ${note.userid}`,
      })
    },

    edit(userid: number, note: Comment) {
      return useUserStore().send(userid, this.$api.comment.save(note), () => change(this.list, note.id, note))
    },

    /** A deleted note stays listed, so that the cards don't move. */
    delete(userid: number, id: number) {
      return useUserStore().send(userid, this.$api.comment.del(id), () => (this.deleted[id] = true))
    },

    /** Shows a member's notes as they now are. */
    updateNotes(member: number, notes: Comment[]) {
      for (const { id, userid, user } of Object.values(this.list)) {
        if ((user?.id ?? userid) !== member) continue
        const note = notes.find((one) => one.id === id)
        if (note) change(this.list, id, note)
        else this.deleted[id] = true
      }
    },
  },
})

followPeople((id, person) => person?.comments && useCommentsStore().updateNotes(id, person.comments))
