import type { Context } from '@/records/common'
import type { ChatContent, ChatMessage, ChatRoom, ChatType, ReviewItem } from '@/records/chat'
import type { User } from '@/records/user'
import { BaseAPI, type LogError } from './BaseAPI'
import { countOf, listOf, optionalListOf, payloadOf, recordOf, withDefaults } from './payload'

export interface ChatListQuery {
  chattypes?: ChatType[]
  search?: string
  /** Asks for summaries instead of full records. */
  summary?: boolean
  /** A date: the chats since then. Without it, those of the last month. */
  age?: string
}

export interface MessagePage {
  limit?: number
  context?: Context | null
}

/** Whom to chat with: a member, a group's volunteers, or one of a group's members in its volunteers' name. */
export interface ChatPartner {
  chattype: ChatType
  userid?: number
  groupid?: number
}

export interface NewChatMessage extends ChatContent {
  roomid: number
  /** The post that the text replies to. */
  refmsgid?: number
  /** Reports another chat to the volunteers. */
  reportreason?: string
  refchatid?: number
  /** A note that the volunteers put into somebody else's chat. */
  modnote?: boolean
}

const NOT_YOURS = 2
const BANNED = 4

/** A held message must be decided on even when an account or a community behind it is gone. */
const completeReviewItem = (message: ChatMessage): ChatMessage =>
  withDefaults(message as ReviewItem, {
    chatroom: { id: message.chatid, chattype: 'User2User', name: '' },
    fromuser: { id: message.userid, displayname: '' },
    touser: { id: 0, displayname: '' },
    group: { id: 0, namedisplay: '' },
  })

export class ChatAPI extends BaseAPI {
  /** One page of a chat, newest first. Without a chat, of all the messages that wait for a moderator. */
  async fetch(chatid: number | null, { limit, context }: MessagePage) {
    const path = chatid ? `/chat/rooms/${chatid}/messages` : '/chatmessages'
    const answer = await this.$get<{
      users?: Record<number, User>
      context?: Context
    }>(path, { limit, context }, !chatid || ((body) => body?.ret !== NOT_YOURS))
    const messages = listOf<ChatMessage>(answer, 'chatmessages').map((one) => withDefaults(one, { date: '' }))
    return { ...answer, chatmessages: chatid ? messages : messages.map(completeReviewItem) }
  }

  async listChats(query: ChatListQuery) {
    return optionalListOf<ChatRoom>(await this.$get('/chat/rooms', query), 'chatrooms')
  }

  async fetchChat(id: number) {
    return recordOf<ChatRoom>(await this.$get('/chatrooms', { id }), 'chatroom')
  }

  /** Without a message, everything counts as read. Only with `allowback` can read messages be new again. */
  markSeen(id: number, lastmsgseen?: number | null, allowback?: boolean) {
    return this.$post('/chatrooms', { id, lastmsgseen, allowback })
  }

  async openChat(partner: ChatPartner, logError?: LogError) {
    return payloadOf<number>(await this.$harmless(this.$put('/chat/rooms', partner, logError)), 'id')
  }

  send(message: NewChatMessage) {
    return this.$postOnce<{ id: number }>('/chatmessages', message, (body) => body?.ret !== BANNED)
  }

  nudge(id: number) {
    return this.$postOnce('/chatrooms', { id, action: 'Nudge' })
  }

  /** The chat reappears when its next message arrives. */
  hideChat(id: number) {
    return this.$post('/chatrooms', { id, status: 'Closed' })
  }

  blockChat(id: number) {
    return this.$post('/chatrooms', { id, status: 'Blocked' })
  }

  async unseenCount(chattypes: ChatType[]) {
    return countOf(await this.$get('/chatrooms', { count: true, chattypes }), 'count')
  }

  typing(id: number) {
    return this.$post('/chatrooms', { id, action: 'Typing' })
  }

  referToSupport(id: number) {
    return this.$postOnce('/chatrooms', { id, action: 'ReferToSupport' })
  }

  hold(id: number) {
    return this.$post('/chatmessages', { id, action: 'Hold' })
  }

  release(id: number) {
    return this.$post('/chatmessages', { id, action: 'Release' })
  }

  /** Takes the mail addresses out. */
  redact(id: number) {
    return this.$post('/chatmessages', { id, action: 'Redact' })
  }

  reject(id: number) {
    return this.$post('/chatmessages', { id, action: 'Reject' })
  }

  approve(id: number) {
    return this.$post('/chatmessages', { id, action: 'Approve' })
  }

  /** Approves this message, and lets whatever its sender writes from now on pass. */
  whitelist(id: number) {
    return this.$post('/chatmessages', { id, action: 'ApproveAllFuture' })
  }

  /** Says whether one waits for an answer to a message of one's own. */
  rsvp(roomid: number, id: number, replyexpected: 0 | 1) {
    return this.$patch('/chatmessages', { roomid, id, replyexpected })
  }
}
