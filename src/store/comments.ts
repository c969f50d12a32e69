import { defineStore } from 'pinia'
import type { CommentQuery, NewComment } from '@/api/CommentAPI'
import type { Comment } from '@/records/comment'
import type { Page } from '@/records/common'
import { NOTE_LINES } from '@/utils/constants'
import { useAuthStore } from './auth'
import { beginRequest, change, keep, pageOf, type Cache } from './helpers/cache'
import { followPeople } from './helpers/people'
import { findAdded, sendNew } from './helpers/sendNew'
import { useUserStore } from './user'

const noteOf = (userid: number, id: number) =>
  useUserStore()
    .get(userid)
    ?.comments?.find((note) => note.id === id)

/** Moderators' notes on members. The list is for the page that shows them all; cards have those of their member. */
export const useCommentsStore = defineStore('comments', {
  state: () => ({ list: {} as Cache<Comment>, deleted: {} as Record<number, true> }),

  getters: { get: (state) => (id: number) => state.list[id] },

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

    /** Resolves to the note as the server has it now, or to nothing when it is gone. */
    async read(userid: number, id: number) {
      await useUserStore().reread(userid)
      return noteOf(userid, id)
    },

    /** Resolves to the note as it is now: the server says when it was last reviewed. */
    async edit(userid: number, note: Comment): Promise<Comment> {
      const before = noteOf(userid, note.id)
      const apply = () => change(this.list, note.id, note)
      await useUserStore().send(userid, this.$api.comment.save(note), apply)
      const now = noteOf(userid, note.id)
      return now && now !== before ? now : note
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
