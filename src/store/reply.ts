import { defineStore } from 'pinia'

interface ReplyState {
  replyMsgId: number | null
  replyMessage: string | null
  /** Milliseconds since 1970. */
  replyingAt: number | null
}

const KEPT_FOR_MS = 24 * 60 * 60 * 1000

/** A reply to a post that is written but not sent, mostly because its author must sign in first. */
export const useReplyStore = defineStore('reply', {
  state: (): ReplyState => ({ replyMsgId: null, replyMessage: null, replyingAt: null }),

  getters: {
    get: ({ replyMsgId, replyMessage, replyingAt }): ReplyState => ({ replyMsgId, replyMessage, replyingAt }),

    /** The reply that is still to be sent. It is a function because it depends on the time. */
    pending:
      ({ replyMsgId: id, replyMessage: text, replyingAt }) =>
      () =>
        id && text && replyingAt && Date.now() - replyingAt < KEPT_FOR_MS ? { id, text } : undefined,
  },

  actions: {
    set({ replyMsgId, replyMessage, replyingAt }: ReplyState) {
      Object.assign(this, { replyMsgId, replyMessage, replyingAt })
    },

    clear() {
      this.set({ replyMsgId: null, replyMessage: null, replyingAt: Date.now() })
    },
  },
})
