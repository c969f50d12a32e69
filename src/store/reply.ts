import { defineStore } from 'pinia'
import type { SendAttempt } from '@/records/chat'

export interface Reply {
  /** The post's. */
  id: number
  text: string
}

interface StoredReply {
  replyMsgId: number | null
  replyMessage: string | null
  /** When Send was pressed, in milliseconds since 1970; none for a reply that is only kept for its box. */
  replyingAt: number | null
  /** The address that a visitor gave with it. */
  replyEmail?: string | null
  /** The member who pressed Send, or has signed in to send it. */
  replyWriter?: number | null
}

interface ReplyState extends StoredReply {
  /** The latest attempt to send a reply, for as long as its outcome is unknown. */
  unconfirmed?: SendAttempt
  /** The texts of a member's earlier replies that are kept, by their posts' ids. */
  unsent: Record<number, string>
}

const KEPT_FOR_MS = 24 * 60 * 60 * 1000

/**
 * The last reply for which somebody has pressed Send. It is in one of three states:
 *
 * - It waits (`pending`) while it is on its way, and for a sign-in or a connection. It goes out by itself.
 * - It is kept for its box, and goes out when Send is pressed again.
 * - It is sent (`isSent`), and its text is gone.
 *
 * Send makes it wait. A lost connection, a lost answer (`unconfirmed`) or a sign-in that ends doesn't change that. It is
 * only kept from then on if the server refuses it, its post has been taken, somebody else than its writer signs in, a
 * member changes its text, or a day has passed.
 *
 * Only one reply can wait. When a member sends one to another post, the earlier one is kept in `unsent`.
 */
export const useReplyStore = defineStore('reply', {
  state: (): ReplyState => ({
    replyMsgId: null,
    replyMessage: null,
    replyingAt: null,
    replyEmail: null,
    replyWriter: null,
    unconfirmed: undefined,
    unsent: {},
  }),

  saved: (state) => state,

  getters: {
    get: ({ replyMsgId, replyMessage, replyingAt, replyEmail, replyWriter }): StoredReply => ({
      replyMsgId,
      replyMessage,
      replyingAt,
      replyEmail,
      replyWriter,
    }),

    /** For `resetStores`: the reply, if a visitor has written it since a sign-in expired (milliseconds since 1970). */
    writtenSince(): (time: number) => Partial<StoredReply> {
      return (time) => (!this.replyWriter && (this.replyingAt ?? 0) > time ? this.get : {})
    },

    /** What a post's box shows of a reply that was to be sent. */
    textFor: (state) => (id: number) =>
      (state.replyMsgId === id ? state.replyMessage : state.unsent[id]) ?? '',

    /** Whether the last reply has left the store because it was sent, maybe in another tab. */
    isSent: ({ replyMsgId, replyingAt }) => !replyMsgId && !!replyingAt,

    /** The reply that waits. It is a function because it depends on the time. */
    pending:
      ({ replyMsgId: id, replyMessage: text, replyingAt }) =>
      (): Reply | undefined =>
        id && text?.trim() && replyingAt && Date.now() - replyingAt < KEPT_FOR_MS ? { id, text } : undefined,
  },

  actions: {
    set({ replyMsgId, replyMessage, replyingAt, replyEmail = null, replyWriter = null }: StoredReply) {
      if (replyMsgId !== this.replyMsgId || replyMessage !== this.replyMessage) this.unconfirmed = undefined
      if (replyMsgId && this.replyMsgId && this.replyWriter)
        this.unsent[this.replyMsgId] = this.replyMessage ?? ''
      if (replyMsgId) delete this.unsent[replyMsgId]
      Object.assign(this, { replyMsgId, replyMessage, replyingAt, replyEmail, replyWriter })
    },

    /** The box of a post shows another text by now, so the old one must not go out later. */
    edit({ id, text }: { id: number; text: string }) {
      if (id in this.unsent) this.unsent[id] = text
      if (id !== this.replyMsgId) return
      // A visitor's goes out once they have signed in. A member may still be writing, and presses Send again.
      const replyingAt = this.replyWriter ? null : this.replyingAt
      this.set({ ...this.get, replyMessage: text, replyingAt })
    },

    /** A visitor has logged in to send it. */
    setWriter(id?: number) {
      if (this.replyMsgId) this.replyWriter = id
    },

    /** It must not go out before Send is pressed again. */
    keep(id: number) {
      if (id === this.replyMsgId) this.replyingAt = null
    },

    setUnconfirmed(attempt?: SendAttempt) {
      this.unconfirmed = attempt
    },

    /** It has gone out. One to another post may have taken its place meanwhile. */
    noteSent(id: number) {
      if (id === this.replyMsgId) this.set({ replyMsgId: null, replyMessage: null, replyingAt: Date.now() })
      else delete this.unsent[id]
    },

    /** It won't go out. */
    drop() {
      this.set({ replyMsgId: null, replyMessage: null, replyingAt: null })
    },
  },
})
