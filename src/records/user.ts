import type { Flag, Picture, Stored, Time } from './common'
import type { MyGroup } from './group'
import type { Location } from './location'
import type { Work } from './work'

export type SystemRole = 'User' | 'Moderator' | 'Support' | 'Admin'
export type Permission = 'Newsletter' | 'SpamAdmin' | 'GiftAid'
export type TrustLevel = 'Basic' | 'Moderate' | 'Advanced' | 'Declined' | 'Excluded'

/** The session as the server hands it out at sign-in. It goes back whole with every request. */
export interface PersistentSession {
  id: number
  series: string
  token: string
}

export interface UserEmail {
  id: number
  email: string
  preferred?: Flag
  added?: Time
  /** An address of the network's own domain. */
  ourdomain?: Flag
}

export interface NotificationSettings {
  email: boolean
  emailmine: boolean
  push: boolean
  facebook: boolean
  app: boolean
}

/** Those that the app knows. The server may have others, which are sent back with them. */
export interface UserSettings {
  mylocation?: Location | null
  simple?: boolean
  notifications?: NotificationSettings
  notificationmails?: Flag
  engagement?: Flag
  autorepostsdisable?: Flag
  hidesupporter?: Flag
  useprofile?: Flag
  browseView?: 'nearby' | 'mygroups'
  showmod?: Flag
  playbeep?: Flag
  modnotifs?: number
  backupmodnotifs?: number
  modnotifnewsfeed?: Flag
  modcake?: Flag
  modcakenotes?: string | null
  lastaimsshow?: Time
}

export type Thumb = 'Up' | 'Down'
export type RatingReason = 'NoShow' | 'Punctuality' | 'Ghosted' | 'Rude' | 'Other'

/** What a profile shows of somebody; only there when the record was fetched with it. */
export interface UserInfo {
  ratings?: { Up: number; Down: number; Mine?: Thumb | null }
  /** Emoji in its text are encoded. */
  aboutme?: { text: string; timestamp?: Time } | null
  lastaccess?: Time
  /** How many people wait for an answer from this one. */
  expectedreply?: number
  milesaway?: number | null
  publiclocation?: { location?: string | null; groupname?: string; display?: string }
  /** For moderators. */
  privateposition?: { lat: number; lng: number; loc?: string } | null
  /** Seconds. */
  replytime?: number | null
  offers?: number
  wanteds?: number
  /** Of those, the ones without an outcome. */
  openoffers?: number
  openwanteds?: number
  replies?: number
  /** Of those, the ones to offers and to requests. */
  repliesoffer?: number
  replieswanted?: number
  /** In how many chats somebody asked them for an answer and has none. */
  expectedreplies?: number
  /** How many things they have been given lately. */
  collected?: number
  /** Days after which their posts count as closed; sent back when these are fetched. */
  openage?: number
}

export interface ExpectedChat {
  id: number
  [key: string]: unknown
}

/** A person of the network, as far as the asker may see them. */
export interface User extends Stored {
  id: number
  displayname: string
  firstname?: string
  lastname?: string
  email?: string
  emails?: UserEmail[]
  profile?: Picture
  added?: Time
  lastaccess?: Time
  systemrole?: SystemRole
  permissions?: Permission[]
  trustlevel?: TrustLevel | null
  settings?: UserSettings
  supporter?: Flag
  donor?: Flag
  bouncing?: Flag
  deleted?: Time | null
  onholidaytill?: string
  relevantallowed?: Flag
  newslettersallowed?: Flag
  phonelastsent?: Time
  phonelastclicked?: Time
  info?: UserInfo
  /** Their open posts, where the newsfeed names them. */
  activecounts?: { offers: number; wanteds: number }
}

/** The person signed in, with the parts that have been asked for. */
export interface Me extends User {
  /** One's home position. Both are zero or missing when it isn't known. */
  lat?: number | null
  lng?: number | null
  persistent?: PersistentSession
  groups?: MyGroup[]
  work?: Work
  aboutme?: { text: string; timestamp?: Time }
  phone?: string
  /** One of their groups hands out small tasks. */
  microvolunteering?: boolean
  openposts?: number
  notifications?: { push?: { type: string; subscription: string } }
  expectedreplies?: number
  expectedchats?: ExpectedChat[]
}

/** The parts of one's own record that can be asked for by name. */
export type UserComponent =
  'me' | 'groups' | 'work' | 'aboutme' | 'phone' | 'openposts' | 'notifications' | 'expectedreplies'
