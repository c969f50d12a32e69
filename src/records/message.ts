import type { Flag, Stored, Time } from './common'
import type { Location } from './location'
import type { ModeratedUser } from './member'
import type { Outcome, PostCollection, PostType } from './post'
import type { User } from './user'

/** A community that a post is on. */
export interface MessageGroup {
  /** Only tells the entries apart: the community is `groupid`. */
  id: number
  groupid: number
  namedisplay?: string
  collection: PostCollection
  arrival: Time
  approvedby?: { id?: number; displayname: string }
}

/** A photo of a post, a chat message, a story or an event. */
export interface Attachment {
  id: number
  path: string
  paththumb: string
}

/** Somebody who took some of the items; without `userid`, a person who is not a known replier. */
export interface Taker {
  userid?: number | null
  displayname?: string
  count: number
}

/** A member who replied to a post, and where they talk about it. */
export interface Reply {
  id: number
  chatid: number
  userid: number
  user?: User
  lastdate: Time
  lastuserid?: number
  snippet?: string
}

/** A change that a member made to a post. The lists of images are JSON texts of attachment ids. */
export interface MessageEdit {
  id?: number
  reviewrequired: Flag
  oldsubject?: string | null
  newsubject?: string | null
  oldtext?: string | null
  newtext?: string | null
  oldimages?: string | null
  newimages?: string | null
}

/** A word that flags a post for review. */
export interface Worry {
  worryword: {
    id: number
    keyword: string
    /** Review, Regulated, Reportable or Medicine; there may be kinds that the app doesn't know. */
    type: string
  }
}

/** What a member who reviews posts thinks of one. */
export interface Verdict {
  id: number
  userid: number
  result: 'Approve' | 'Reject'
  msgcategory?: 'CouldBeBetter' | 'ShouldntBeHere' | null
  comments?: string | null
}

export interface MatchedOn {
  word: string
}

/**
 * An offer or a request. Lists bring summaries, in which `fromuser` is the poster's id; a post fetched by
 * itself brings their record. Moderators get the fields from `heldby` on.
 */
export interface Message extends Stored {
  id: number
  type: PostType
  subject: string
  textbody?: string | null
  snippet?: string
  item?: { name: string; approxweight?: number }
  location?: Location
  lat?: number | null
  lng?: number | null
  /** Of a draft: the place that was chosen. */
  area?: { id?: number; name: string }
  postcode?: { id?: number; name: string }
  groups?: MessageGroup[] | null
  fromuser?: ModeratedUser | number | null
  attachments?: Attachment[] | null
  outcomes?: Outcome[]
  successful?: Flag
  promised?: Flag
  promisedtome?: Flag
  promisecount?: number
  promises?: { userid: number }[]
  replies?: Reply[]
  replycount?: number
  by?: Taker[]
  availableinitially?: number | null
  availablenow?: number | null
  mine?: Flag
  canedit?: Flag
  canrepost?: Flag
  canrepostat?: Time | null
  isdraft?: Flag
  deleted?: Time | Flag | null
  url?: string
  arrival: Time
  date?: Time
  lastdate?: Time
  daysago?: number
  matchedon?: MatchedOn
  /** The chat in which the person signed in has talked with the poster. */
  interacted?: number
  milesaway?: number

  heldby?: { id: number; displayname: string } | null
  myrole?: string
  fromaddr?: string | null
  /** A text longer than 16 characters is a hash of the address. */
  fromip?: string | null
  fromcountry?: string | null
  source?: string
  sourceheader?: string
  spamreason?: string | null
  /** Newest first. */
  edits?: MessageEdit[] | null
  worry?: Worry[]
  related?: { id: number; subject: string; arrival: Time }[]
  microvolunteering?: Verdict[]
  /** The first posting comes first. */
  postings?: { namedisplay: string; date: Time }[]
  duplicates?: { date: Time; subject: string }[]
  /** The mail that the post came in, as it arrived. */
  message?: string | null
}

/** A post as a search on the map brings it. */
export interface MapMessage {
  id: number
  groupid: number
  type: PostType
  lat: number
  lng: number
  arrival: Time
  successful?: Flag
  promised?: Flag
  matchedon?: MatchedOn
}
