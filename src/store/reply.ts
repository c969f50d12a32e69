import { defineStore } from 'pinia'
import type { SendAttempt } from '@/records/chat'

interface StoredReply {
  replyMsgId: number | null
  replyMessage: string | null
  /** Milliseconds since 1970; none for a reply that is only kept for its box. */
  replyingAt: number | null
  /** The address that a visitor gave with it. */
  replyEmail?: string | null
  /** The member who pressed Send. */
  replyWriter?: number | null
}

interface ReplyState extends StoredReply {
  /** The latest attempt to send a reply, for as long as its outcome is unknown. */
  unconfirmed?: SendAttempt
  /** A member's replies that had failed when they sent one to another post, by their posts' ids. */
  unsent: Record<number, string>
}

const KEPT_FOR_MS = 24 * 60 * 60 * 1000

/** A reply to a post that is written but not sent, mostly because its author must sign in first. */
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

    /** A visitor's stored reply, if it was written after a time (milliseconds since 1970). */
    writtenSince(): (time: number) => Partial<StoredReply> {
      return (time) => (!this.replyWriter && (this.replyingAt ?? 0) > time ? this.get : {})
    },

    /** What a post's box shows of a reply that was to be sent. */
    textFor: (state) => (id: number) =>
      (state.replyMsgId === id ? state.replyMessage : state.unsent[id]) ?? '',

    /** Whether the last reply has left the store because it was sent, maybe in another tab. */
    isSent: ({ replyMsgId, replyingAt }) => !replyMsgId && !!replyingAt,

    /** The reply that is still to be sent. It is a function because it depends on the time. */
    pending:
      ({ replyMsgId: id, replyMessage: text, replyingAt }) =>
      () =>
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

    /** The server has refused it, and would refuse it again. */
    giveUp() {
      this.replyingAt = null
    },

    setUnconfirmed(attempt?: SendAttempt) {
      this.unconfirmed = attempt
    },

    /** It has gone out. One to another post may have taken its place meanwhile. */
    remove(id: number) {
      if (id === this.replyMsgId) this.clear()
      else delete this.unsent[id]
    },

    clear() {
      this.set({ replyMsgId: null, replyMessage: null, replyingAt: Date.now() })
    },
  },
})
