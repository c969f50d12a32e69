import { defineStore } from 'pinia'
import type { MessagePage, NewChatMessage } from '@/api/ChatAPI'
import type { ChatMessage, ReviewItem } from '@/records/chat'
import type { Comment } from '@/records/comment'
import type { Context, Page } from '@/records/common'
import type { User } from '@/records/user'
import { compareTimes } from '@/utils/compareTimes'
import { logFailure } from '@/utils/logFailure'
import { useAuthStore } from './auth'
import { savedChats, useChatsStore } from './chats'
import { beginRequest, change, drop, isNewer, keep, pageOf, type Cache } from './helpers/cache'
import { followPeople } from './helpers/people'
import { sendChange } from './helpers/sendChange'
import { sendNew } from './helpers/sendNew'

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

/** Far enough back for what a volunteer may have let through meanwhile. */
const REFETCH_LIMIT = 100
/** How many messages may have come in front of the cached ones. */
const NEW_ARRIVALS = 20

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

    get: (state) => (chatid: ChatId, id: number) => state.messages[String(chatid)]?.[id],

    /** A message that waits for a moderator. */
    getReviewItem: (state) => (id: number) => state.messages.null?.[id] as ReviewItem | undefined,

    /** Who has written in a chat, as far as its messages are loaded. */
    getUsers: (state) => (chatid: ChatId) => Object.values(state.users[String(chatid)] ?? {}),
  },

  actions: {
    /** Newest first: each further page holds older messages. */
    async fetch({ chatid, ...query }: { chatid: ChatId } & MessagePage): Promise<Page<ChatMessage>> {
      const key = String(chatid)
      const began = beginRequest()
      const answer = await this.$api.chat.fetch(chatid === null ? null : Number(chatid), query)
      const page = pageOf(answer.chatmessages, answer.context, query.context)
      keep((this.users[key] ??= {}), Object.values(answer.users ?? {}), began)
      return { ...page, records: keep((this.messages[key] ??= {}), page.records, began) }
    },

    fetchQueue(query: MessagePage) {
      return this.fetch({ chatid: null, ...query }) as Promise<Page<ReviewItem>>
    },

    /** Reads the cached part of the queue again. Resolves to the messages that no longer wait there. */
    refetchQueue(): Promise<ChatMessage[]> {
      const cached = this.getMessages(null)
      return this.findDecided(cached, cached.length + NEW_ARRIVALS)
    },

    /** Reads a message of the queue again if its copy is older than `age`. Resolves to whether it has left the queue. */
    async isDecided(id: number, age: number) {
      const cached = this.getMessages(null)
      const place = cached.findIndex((message) => message.id === id)
      const message = cached[place]
      if (!message || Date.now() - (message.addedToStore ?? 0) <= age) return false
      return (await this.findDecided([message], cached.length - place)).length > 0
    },

    /** Reads from the newest message of the queue on, until it is known which of these no longer wait there. */
    async findDecided(missing: ChatMessage[], limit: number): Promise<ChatMessage[]> {
      const began = beginRequest()
      let context: Context | null = null
      do {
        const page: Page<ReviewItem> = await this.fetchQueue({ limit, context })
        missing = missing.filter(({ id }) => !page.records.some((record) => record.id === id))
        const readBackTo = page.records.at(-1)?.date
        context = missing.some(({ date }) => !readBackTo || date <= readBackTo) ? page.context : null
      } while (context)
      return missing.filter(({ id }) => !isNewer(this.messages.null!, id, began))
    },

    /** After a change to a post: reads a chat's newest messages again, with the posts that they are about. */
    async refetch({ chatid }: { chatid: number }) {
      await this.fetch({ chatid, limit: REFETCH_LIMIT }).catch(logFailure('Change not shown yet'))
    },

    /** Resolves to the new message's id. */
    async send({ roomid, ...content }: NewChatMessage): Promise<number> {
      const reread = () => this.fetch({ chatid: roomid, limit: REFETCH_LIMIT })
      const { message, ...others } = content
      const apply = ({ id }: { id: number }) => this.keepSent(roomid, id, message!)
      const isPlainText = message && !Object.keys(others).length
      const effects = isPlainText ? { apply, reread } : { reread }
      return (await sendChange(this.$api.chat.send({ roomid, ...content }), effects)).id
    },

    /** Shows a text that the server has accepted, until the chat is read again. */
    keepSent(chatid: number, id: number, message: string) {
      const cache = (this.messages[chatid] ??= {})
      const userid = useAuthStore().user?.id
      if (!userid || cache[id]) return
      const latest = this.getMessages(chatid).at(-1)
      if (latest?.userid === userid) change(cache, latest.id, { sameasnext: true })
      const now = new Date().toISOString()
      // It comes last, also if this device's clock is slow.
      const date = latest && compareTimes(latest.date, now) > 0 ? latest.date : now
      keep(cache, [{ id, chatid, userid, type: 'Default', message, date }], beginRequest())
    },

    async nudge({ roomid }: { roomid: number }) {
      const newest = this.getMessages(roomid).at(-1)?.id ?? 0
      const me = useAuthStore().user?.id
      await sendNew<unknown>(roomid, () => this.$api.chat.nudge(roomid), {
        reread: () => this.fetch({ chatid: roomid }),
        find: () =>
          this.getMessages(roomid).find(
            ({ id, type, userid }) => id > newest && type === 'Nudge' && userid === me,
          ),
        kind: `nudge in chat ${roomid}`,
      })
    },

    async rsvp({ id, roomid, value }: { id: number; roomid: number; value: 0 | 1 }) {
      const apply = () => change(this.messages[roomid] ?? {}, id, { replyexpected: value })
      const reread = () => this.fetch({ chatid: roomid })
      await sendChange(this.$api.chat.rsvp(roomid, id, value), { apply, reread })
    },

    async hold({ id, chatid }: Reviewed) {
      const me = useAuthStore().user!
      const held = { id: me.id, name: me.displayname, timestamp: new Date().toISOString() }
      await this.review(id, this.$api.chat.hold(id), () => this.keepHolder({ id, chatid }, held))
    },

    async release({ id, chatid }: Reviewed) {
      await this.review(id, this.$api.chat.release(id), () => this.keepHolder({ id, chatid }, null))
    },

    // Only the server knows the new text.
    async redact({ id }: Reviewed) {
      await this.review(id, this.$api.chat.redact(id))
    },

    async approve({ id, chatid }: Reviewed) {
      await this.review(id, this.$api.chat.approve(id), () => this.drop({ id, chatid }))
    },

    async reject({ id, chatid }: Reviewed) {
      await this.review(id, this.$api.chat.reject(id), () => this.drop({ id, chatid }))
    },

    async whitelist({ id, chatid }: Reviewed) {
      await this.review(id, this.$api.chat.whitelist(id), () => this.drop({ id, chatid }))
    },

    /** Sends a decision about a message of the queue. Without `apply`, the queue is read again to show it. */
    async review(id: number, request: Promise<unknown>, apply?: () => void) {
      const reread = async () => {
        const decided = await this.refetchQueue()
        if (decided.some((message) => message.id === id)) this.drop({ id, chatid: null })
      }
      await sendChange(request, { apply, reread, showsAll: !!apply })
    },

    keepHolder({ id, chatid }: Reviewed, held: ReviewItem['held']) {
      change<Partial<ReviewItem>>(this.messages[String(chatid)] ?? {}, id, { held })
    },

    drop({ id, chatid }: Reviewed) {
      drop((this.messages[String(chatid)] ??= {}), id)
    },

    /** Shows a member's notes as they now are on all the queue's messages from or to them. */
    updateNotes(userid: number, comments?: Comment[]) {
      const queue = this.messages.null ?? {}
      for (const { id, fromuser, touser } of Object.values(queue) as ReviewItem[]) {
        for (const user of [fromuser, touser]) {
          if (user.id !== userid) continue
          user.comments = comments
          change(queue, id)
        }
      }
    },
  },
})

followPeople((id, person) => person && useChatMessagesStore().updateNotes(id, person.comments))
