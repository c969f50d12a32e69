import type { Comment } from './comment'
import type { Flag, Time } from './common'
import type { MySettings, Role } from './group'
import type { Outcome, PostCollection, PostType } from './post'
import type { User, UserSettings } from './user'

/** Without one, somebody counts as moderated. */
export type PostingStatus = 'MODERATED' | 'DEFAULT' | 'PROHIBITED'

interface MembershipSettings {
  ourpostingstatus?: PostingStatus | null
  /** Hours between mails: -1 at once, 0 never. */
  emailfrequency?: number
  eventsallowed?: Flag
  volunteeringallowed?: Flag
}

/** A community that somebody belongs to. */
export interface Membership extends MembershipSettings {
  /** The community's id, not the membership's. */
  id: number
  membershipid: number
  userid?: number
  type?: string
  nameshort: string
  namedisplay: string
  role: Role
  collection: string
  added: Time
  reviewrequestedat?: Time | null
  reviewreason?: string | null
  reviewedat?: Time | null
}

/** A community that somebody lately wanted to join. */
export interface Application {
  id: number
  userid?: number
  nameshort: string
  namedisplay: string
  added: Time
}

/** One of somebody's posts, on one community. */
export interface PostingHistory {
  id: number
  type: PostType | 'Taken' | 'Received'
  groupid: number
  subject: string
  arrival: Time
  postdate?: Time
  /** These two are for Support volunteers. */
  groupname?: string
  fromaddr?: string
  daysago: number
  deleted?: Flag
  collection: PostCollection
  outcome?: Outcome['outcome'] | null
  repost?: Flag
  autorepost?: Flag
}

export interface Login {
  id: number
  type: string
  lastaccess?: Time
}

export type SpammerCollection = 'PendingAdd' | 'Spammer' | 'Whitelisted' | 'PendingRemove'

export interface Volunteer {
  id?: number
  displayname: string
  email?: string
}

/** An account's place on the network's list of spammers, as part of its user record. */
export interface Spammer {
  id: number
  collection: SpammerCollection
  reason?: string | null
  added: Time
  byuserid?: number | null
  byuser?: Volunteer
}

/** Somebody as moderators see them. */
export interface ModeratedUser extends User {
  memberof?: Membership[]
  applied?: Application[]
  comments?: Comment[]
  messagehistory?: PostingHistory[]
  /** How many mails moderators have lately sent them. */
  modmails?: number
  spammer?: Spammer
  suspectreason?: string | null
  /** Miles between the communities on which they were lately active. */
  activedistance?: number | null
  logins?: Login[]
  engagement?: string | null
  realemail?: string
  /** Their numbers at two partner networks. */
  ljuserid?: number | null
  tnuserid?: number | null
  forgotten?: Time | null
}

/** An entry of a list of members: somebody, together with their membership where the list is a community's. */
export interface Member extends ModeratedUser, MembershipSettings {
  /** The entry's own id. Whoever it is about is `userid`. */
  id: number
  userid: number
  groupid?: number
  joined?: Time
  lastmoderated?: Time | null
  joincomment?: string | null
  role?: Role
  /** Their own, and whether they are an active moderator of this community. */
  settings?: UserSettings & Pick<MySettings, 'active'>
  heldby?: { id: number; displayname: string } | null
  banned?: Flag
  bandate?: Time | null
  bannedby?: number | null
  autorepostsdisable?: Flag
  otheremails?: { email: string }[]
  /** The other account, where the list is about pairs that may be one person. */
  relatedto?: Member
}

export type Happiness = 'Happy' | 'Fine' | 'Unhappy'

/** A member's feedback on a completed post. */
export interface Feedback {
  id: number
  timestamp: Time
  happiness?: Happiness | null
  comments?: string | null
  reviewed: Flag
  fromuser: number
  user: { id: number; displayname: string; email?: string }
  groupid: number
  outcome: string
  message?: { id: number; subject: string } | null
}

/** A thumb up or down that one member gave another. */
export interface Rating {
  id: number
  timestamp: Time
  rater: number
  raterdisplayname: string
  ratee: number
  rateedisplayname: string
  rating: 'Up' | 'Down'
  reason?: string | null
  text?: string | null
  groupid: number
  /** No moderator has seen it yet. */
  reviewrequired: Flag
}
