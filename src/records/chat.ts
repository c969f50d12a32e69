import type { Flag, Picture, Stored, Time } from './common'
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
  user2?: User | number
  user?: User
  group?: { id: number; namedisplay: string; profile?: string | null }
  refmsgids?: number[]
  /** The size of the chat's pop-up. */
  remember?: { width: number; height: number }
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

export interface ChatMessage {
  id: number
  chatid: number
  userid: number
  type: ChatMessageType
  message?: string | null
  date: Time
  secondsago?: number
  image?: Picture & { path: string }
  refmsgid?: number | null
  refchatid?: number | null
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
}
