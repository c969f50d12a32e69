import type { Stored, Time } from './common'
import type { Happiness } from './member'
import type { SystemRole } from './user'

/** A figure for one date. */
export interface Figure {
  date: string
  count: number
}

export interface OutcomeCount {
  outcome: 'Taken' | 'Received' | 'Withdrawn'
  count: number
}

export interface OutcomeBreakdown {
  Offer: OutcomeCount[]
  Wanted: OutcomeCount[]
}

/** Somebody as the dashboard lists them. */
export interface ListedPerson {
  id: number
  displayname: string
  profile?: { turl?: string }
  systemrole?: SystemRole
}

/** What the dashboard can be asked for; only what was asked for is there. */
export interface Dashboard {
  RecentCounts?: { newmessages: number; newmembers: number }
  PopularPosts?: { id: number; url?: string | null; subject: string; views: number; replies: number }[]
  /** The forum's own list of its latest posts, as JSON. */
  DiscourseTopics?: string
  UsersPosting?: (ListedPerson & { posts: number })[]
  UsersReplying?: (ListedPerson & { replies: number })[]
  ModeratorsActive?: (ListedPerson & { lastactive: Time })[]
  Happiness?: { happiness: Happiness; count: number }[]
  MessageBreakdown?: { Offer: number; Wanted: number }
  Activity?: Figure[]
  ActiveUsers?: Figure[]
  ApprovedMemberCount?: Figure[]
  ApprovedMessageCount?: Figure[]
  Donations?: Figure[]
  Replies?: Figure[]
  /** In kilograms. */
  Weight?: Figure[]
  /** Figures when they are asked for with units, else what became of the posts of the whole period. */
  Outcomes?: Figure[] | OutcomeBreakdown
  /** Their dates are months. */
  OutcomesPerMonth?: Figure[]
}

/** How much was given around a place. */
export interface HeatPoint {
  lat: number
  lng: number
  count: number
}

/** The area of a council, with the groups that overlap it. */
export interface Authority extends Stored {
  id: number
  name: string
  polygon: string
  groups: {
    id: number
    nameshort: string
    namedisplay: string
    /** How much of the group counts for the authority, from 0 to 1. */
    overlap: number
    poly: string
    lat: number
    lng: number
  }[]
}
