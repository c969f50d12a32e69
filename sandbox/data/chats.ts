import type { Address } from '../../src/records/address'
import type { ChatMessage, ChatType } from '../../src/records/chat'
import type { Time } from '../../src/records/common'
import { EMAIL_REGEX } from '../../src/utils/constants'
import { memberships } from './groups'
import { now, Table } from './network'
import { people } from './people'
import { refuse } from '../server/server'
import { countQueue } from './work'

/** A chat as the network keeps it. Each person in it sees a record of their own. */
export interface Room {
  id: number
  chattype: ChatType
  /** With a group's volunteers, the member. */
  user1?: number
  user2?: number
  groupid?: number
  /** The last message that each person has seen. */
  seen: Record<number, number>
  /** Who has closed it, until somebody writes again. */
  closedby: number[]
  blockedby: number[]
}

type AsSeen = Pick<
  ChatMessage,
  | 'id'
  | 'chatid'
  | 'userid'
  | 'type'
  | 'message'
  | 'date'
  | 'refmsgid'
  | 'refchatid'
  | 'mailedtoall'
  | 'reviewrequired'
  | 'reviewrejected'
  | 'replyexpected'
  | 'replyreceived'
  | 'bymailid'
>

export interface StoredMessage extends AsSeen {
  /** Where the picture is. */
  image?: string
  /** As it was when it was sent. */
  address?: Address
  reviewreason?: string
  heldby?: number | null
  heldat?: Time
}

export const rooms = new Table<Room>()
export const chatMessages = new Table<StoredMessage>()

/** The mails that messages came in, as they arrived. They share their numbers with posts that did. */
export const chatMails = new Table<{ id: number; subject: string; message: string }>()

/** Members whose messages are no longer held for review. */
export const trusted = new Table<{ id: number; userid: number }>(() => [])

/** Finds the chat of two people, or of somebody and a group's volunteers; opens it if there is none. */
export function openRoom(asked: Pick<Room, 'chattype' | 'user1' | 'user2' | 'groupid'>): Room {
  const { chattype, user1, user2, groupid } = asked
  const found = rooms.find(
    (room) =>
      room.chattype === chattype &&
      room.groupid === groupid &&
      ((room.user1 === user1 && room.user2 === user2) || (room.user1 === user2 && room.user2 === user1)),
  )
  return found ?? rooms.add({ chattype, user1, user2, groupid, seen: {}, closedby: [], blockedby: [] })
}

/** Adds a message to a chat, and reopens the chat for those who had closed it. */
export function say(
  room: Room,
  userid: number,
  message: Partial<StoredMessage> & Pick<StoredMessage, 'type'>,
): StoredMessage {
  for (const earlier of chatMessages.where(({ chatid }) => chatid === room.id)) {
    if (earlier.userid !== userid && earlier.replyexpected) earlier.replyreceived = true
  }
  const added = chatMessages.add({ ...message, chatid: room.id, userid, date: now() })
  room.seen[userid] = added.id
  room.closedby = []
  return added
}

interface ModMail {
  groupid: number
  /** The moderator who sends it. */
  from: number
  /** The member who gets it. */
  to: number
  subject?: string
  body?: string
  /** The post that it is about. */
  refmsgid?: number
}

/** Writes to a member in the name of a group's volunteers. */
export function sendModMail({ groupid, from, to, subject, body, refmsgid }: ModMail): StoredMessage {
  const message = [subject, body].filter(Boolean).join('\n\n') || refuse('Missing body')
  const room = openRoom({ chattype: 'User2Mod', user1: to, groupid })
  const seen = room.seen[from] ?? 0
  const letter = say(room, from, { type: 'ModMail', message, refmsgid })
  // It is written outside the chat, so what the member has asked there stays unread.
  room.seen[from] = seen
  return letter
}

/** The reason to hold a member's message for review, if there is one. */
export function reasonToReview({ id, chattype }: Room, userid: number, text: string): string | undefined {
  const isMember = people.get(userid)?.systemrole === 'User'
  if (chattype !== 'User2User' || !isMember || trusted.find((one) => one.userid === userid)) return undefined
  const earlier = chatMessages.find((one) => one.chatid === id && one.userid === userid && one.reviewrequired)
  if (earlier) return 'Last'
  return EMAIL_REGEX.test(text) ? 'Email' : undefined
}

export const recipientOf = ({ chatid, userid }: StoredMessage) => {
  const { user1, user2 } = rooms.get(chatid)!
  return userid === user1 ? user2 : user1
}

/** The group whose volunteers look at a held message: the first of the recipient's that has any. */
export const reviewGroupOf = (message: StoredMessage): number | undefined =>
  memberships
    .where(({ userid }) => userid === recipientOf(message))
    .map(({ groupid }) => groupid)
    .find((id) => memberships.find(({ groupid, role }) => groupid === id && role !== 'Member'))

countQueue(
  'chatreview',
  () =>
    chatMessages
      .where(({ reviewrequired }) => reviewrequired)
      .flatMap((message) => {
        const groupid = reviewGroupOf(message)
        return groupid ? { groupid, heldby: message.heldby } : []
      }),
  'chatreviewother',
)
