import { defineStore } from 'pinia'
import type { MessagePage, NewChatMessage } from '@/api/ChatAPI'
import type { ChatMessage, ReviewItem } from '@/records/chat'
import type { Context, Page } from '@/records/common'
import type { User } from '@/records/user'
import { compareTimes } from '@/utils/compareTimes'
import { useAuthStore } from './auth'
import { StaleIds, keep, refreshAfterChange, pageOf, type Cache } from './cache'
import { savedChats, useChatsStore } from './chats'

/** Null stands for the queue of messages that wait for a moderator. */
type ChatId = number | string | null

interface ChatMessagesState {
  /** By chat, then by id. */
  messages: Record<string, Cache<ChatMessage>>
  users: Record<string, Cache<User>>
}

/** One message of the queue, or of a chat. */
interface Reviewed {
  id: number
  chatid: ChatId
}

const REFETCH_LIMIT = 100
/** How many messages may have come in front of the cached ones. */
const NEW_ARRIVALS = 20

const reviewed = new StaleIds()

const inOrder = (messages: Cache<ChatMessage> = {}) =>
  Object.values(messages).sort((a, b) => compareTimes(a.date, b.date) || a.id - b.id)

export const useChatMessagesStore = defineStore('chatmessages', {
  state: (): ChatMessagesState => ({ messages: {}, users: {} }),

  // The queue holds what others wrote to each other: it isn't left on the device.
  saved({ messages, users }) {
    const kept = Object.keys(savedChats(useChatsStore().list)).filter((id) => messages[id])
    return {
      messages: Object.fromEntries(kept.map((id) => [id, messages[id] ?? {}])),
      users: Object.fromEntries(kept.map((id) => [id, users[id] ?? {}])),
    }
  },

  getters: {
    /** Oldest first. */
    getMessages: (state) => (chatid: ChatId) => inOrder(state.messages[String(chatid)]),

    get:
      (state) =>
      (chatid: ChatId, id: number): ChatMessage | undefined =>
        state.messages[String(chatid)]?.[id],

    /** A message that waits for a moderator. */
    getReviewItem: (state) => (id: number) => state.messages.null?.[id] as ReviewItem | undefined,

    /** Who has written in a chat, as far as its messages are held. */
    getUsers: (state) => (chatid: ChatId) => Object.values(state.users[String(chatid)] ?? {}),
  },

  actions: {
    /** Newest first: each further page holds older messages. */
    async fetch({ chatid, ...query }: { chatid: ChatId } & MessagePage): Promise<Page<ChatMessage>> {
      const key = String(chatid)
      const began = reviewed.now()
      const answer = await this.$api.chat.fetch(chatid === null ? null : Number(chatid), query)
      const page = pageOf(answer.chatmessages, answer.context, query.context)
      const held = keep(
        (this.messages[key] ??= {}),
        chatid ? page.records : reviewed.present(page.records, began),
      )
      keep((this.users[key] ??= {}), Object.values(answer.users ?? {}))
      return { ...page, records: page.records.flatMap(({ id }) => held[id] ?? []) }
    },

    fetchQueue(query: MessagePage) {
      return this.fetch({ chatid: null, ...query }) as Promise<Page<ReviewItem>>
    },

    /** Reads the cached part of the queue again. With `dropDecided`, what no longer waits leaves the cache. */
    async refetchQueue({ dropDecided = false } = {}) {
      const began = reviewed.now()
      let missing = this.getMessages(null)
      const limit = missing.length + NEW_ARRIVALS
      let context: Context | null = null
      do {
        const page: Page<ReviewItem> = await this.fetchQueue({ limit, context })
        missing = missing.filter(({ id }) => !page.records.some((record) => record.id === id))
        const readBackTo = page.records.at(-1)?.date
        context = missing.some(({ date }) => !readBackTo || date <= readBackTo) ? page.context : null
      } while (context)
      if (dropDecided) reviewed.present(missing, began).forEach(({ id }) => this.drop({ id, chatid: null }))
    },

    /** After a change to a post: reads a chat's newest messages again, with the posts that they are about. */
    refetch({ chatid }: { chatid: number }) {
      return refreshAfterChange(this.fetch({ chatid, limit: REFETCH_LIMIT }))
    },

    async send(message: NewChatMessage) {
      await this.$api.chat.send(message)
      await refreshAfterChange(this.fetch({ chatid: message.roomid }))
    },

    async nudge({ roomid }: { roomid: number }) {
      await this.$api.chat.nudge(roomid)
      await refreshAfterChange(this.fetch({ chatid: roomid }))
    },

    async rsvp({ id, roomid, value }: { id: number; roomid: number; value: 0 | 1 }) {
      await this.$api.chat.rsvp(roomid, id, value)
      const message = this.messages[roomid]?.[id]
      if (message) message.replyexpected = value
    },

    async hold({ id, chatid }: Reviewed) {
      await this.$api.chat.hold(id)
      const me = useAuthStore().user!
      const held = { id: me.id, name: me.displayname, timestamp: new Date().toISOString() }
      this.keepHolder({ id, chatid }, held)
    },

    async release({ id, chatid }: Reviewed) {
      await this.$api.chat.release(id)
      this.keepHolder({ id, chatid }, null)
    },

    // Only the server knows the new text.
    async redact({ id }: Reviewed) {
      await this.$api.chat.redact(id)
      reviewed.add(id)
      await refreshAfterChange(this.refetchQueue())
    },

    async approve({ id, chatid }: Reviewed) {
      await this.$api.chat.approve(id)
      this.drop({ id, chatid })
    },

    async reject({ id, chatid }: Reviewed) {
      await this.$api.chat.reject(id)
      this.drop({ id, chatid })
    },

    async whitelist({ id, chatid }: Reviewed) {
      await this.$api.chat.whitelist(id)
      this.drop({ id, chatid })
    },

    keepHolder({ id, chatid }: Reviewed, held: ReviewItem['held']) {
      // Pages that are on their way show the message as it was.
      reviewed.add(id)
      const message = this.messages[String(chatid)]?.[id] as ReviewItem | undefined
      if (message) message.held = held
    },

    drop({ id, chatid }: Reviewed) {
      reviewed.add(id)
      delete this.messages[String(chatid)]?.[id]
    },
  },
})
