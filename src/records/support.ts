import type { ChatRoom } from './chat'
import type { Context, Flag, Time } from './common'
import type { ModeratedUser } from './member'

/** Somebody as Support volunteers see them. */
export interface SupportedUser extends ModeratedUser {
  /** Signs whoever opens it in as this person, so it is never kept on a device. */
  loginlink?: string
  privateposition?: { lat: number; lng: number } | null
  lastpush?: Time | null
  giftaid?: { id: number; timestamp: Time; period: string } | null
  donations?: { id: number; GrossAmount: number; timestamp: Time; source: string }[]
  bans?: { date: Time; group: string; byemail: string }[]
  membershiphistory?: { timestamp: Time; group: { id: number; nameshort: string } }[]
  newsfeedmodstatus?: 'Unmoderated' | 'Suppressed'
  newsfeed?: SupportedNews[]
  chatrooms?: ChatRoom[]
  /** Where the list of their log entries goes on. */
  logcontext?: Context
  emailhistory?: { id: number; timestamp: Time; subject: string; status: string }[]
}

interface SupportedNews {
  id: number
  timestamp: Time
  message: string
  hidden?: Time | Flag | null
  hiddenby?: number | null
  deleted?: Time | Flag | null
  deletedby?: number | null
}
