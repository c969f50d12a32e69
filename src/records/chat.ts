import type { Address } from './address'
import type { Flag, Picture, Stored, Time } from './common'
import type { ModeratedUser } from './member'
import type { Message } from './message'
import type { User } from './user'

export type ChatType = 'User2User' | 'User2Mod' | 'Mod2Mod'

/** A chat as one of those in it sees it. A listing's summary is thinner than the record itself. */
export interface ChatRoom extends Stored {
  id: number
  chattype: ChatType
  /** The chat's title, composed by the server. */
  name: string
  icon?: string
  /** The start of the latest message, emoji as they are stored. "null" and "false" mean that it has no text. */
  snippet?: string
  unseen?: number
  /** Absent while nobody has written anything. */
  lastdate?: Time
  lastmsgseen?: number | null
  /** Somebody waits for one's reply. */
  replyexpected?: Flag
  supporter?: Flag
  /** Only the id in a summary. In a chat with a group's volunteers, this is the member. */
  user1?: User | number
  user2?: User | number | null
  user?: User
  group?: { id: number; namedisplay: string; profile?: string | null }
  refmsgids?: number[]
}

export type ChatMessageType =
  | 'Default'
  | 'Image'
  | 'Interested'
  | 'Completed'
  | 'Promised'
  | 'Reneged'
  | 'Address'
  | 'Nudge'
  | 'ModMail'
  | 'Schedule'
  | 'ScheduleUpdated'
  | 'ReportedUser'

export interface ChatMessage extends Stored {
  id: number
  chatid: number
  userid: number
  type: ChatMessageType
  /** The text as it is stored, emoji as codes. */
  message?: string | null
  date: Time
  secondsago?: number
  image?: Picture & { path: string }
  /** The post that it is about. Only the id is left once the post is gone. */
  refmsg?: Message
  refmsgid?: number | null
  /** The chat that is reported. */
  refchatid?: number | null
  /** A copy of the address sent; without an id, its owner has deleted it since. */
  address?: Omit<Address, 'id'> & { id?: number }
  seenbyall?: Flag
  mailedtoall?: Flag
  /** It waits for a volunteer's verdict before the others see it. */
  reviewrequired?: Flag
  reviewrejected?: Flag
  replyexpected?: Flag
  replyreceived?: Flag
  /** The mail that it came in. */
  bymailid?: number | null
  /** The next message is by the same person. */
  sameasnext?: Flag
  gap?: Flag
  /** It is on its way to the server from this device. */
  sending?: boolean
}

/** What somebody puts into a chat: a text, a picture or an address. */
export interface ChatContent {
  message?: string
  imageid?: number
  addressid?: number
}

/** What is needed to recognise a sent message in its chat when the server's answer is lost. */
export interface SendAttempt {
  content: ChatContent
  /** The newest message that was known before the attempt. */
  afterId: number
  /** In milliseconds since 1970. */
  sentAt: number
  /** When the page that made it was opened, in the same unit. Another tab may still be sending it. */
  pageOpenedAt?: number
}

/** A message that waits for a volunteer's verdict, with what they need to know of it. */
export interface ReviewItem extends ChatMessage {
  chatroom: ChatRoom
  fromuser: ModeratedUser
  touser: ModeratedUser
  /** Where the volunteer looks after the recipient. */
  group: { id: number; namedisplay: string }
  /** Where the volunteer looks after the sender. */
  groupfrom?: { id: number; namedisplay: string } | null
  /** A code; there may be some that the app doesn't know. */
  reviewreason?: string | null
  held?: { id: number; name: string; email?: string; timestamp: Time } | null
}

/** When somebody who promised something hands it over. */
export interface Tryst extends Stored {
  id: number
  /** Who promised. */
  user1: number
  /** Whom it was promised to. */
  user2: number
  arrangedfor: Time
  /** A calendar's event. */
  ics?: string
  /** One has said on this device that the time is no longer OK. */
  declined?: boolean
}
