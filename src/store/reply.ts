import { defineStore } from 'pinia'

interface ReplyState {
  replyMsgId: number | null
  replyMessage: string | null
  /** Milliseconds since 1970. */
  replyingAt: number | null
}

/** A reply to a post that is written but not sent, mostly because its author must sign in first. */
export const useReplyStore = defineStore('reply', {
  state: (): ReplyState => ({ replyMsgId: null, replyMessage: null, replyingAt: null }),

  getters: {
    get: ({ replyMsgId, replyMessage, replyingAt }): ReplyState => ({ replyMsgId, replyMessage, replyingAt }),
  },

  actions: {
    set({ replyMsgId, replyMessage, replyingAt }: ReplyState) {
      Object.assign(this, { replyMsgId, replyMessage, replyingAt })
    },
  },
})
