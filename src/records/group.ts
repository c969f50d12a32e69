import type { Flag, Stored, Time } from './common'
import type { Work } from './work'

export type Role = 'Member' | 'Moderator' | 'Owner'

export interface BoundingBox {
  swlat: number
  swlng: number
  nelat: number
  nelng: number
}

export interface GroupSettings {
  closed?: Flag
  communityevents?: Flag
  volunteering?: Flag
  /** The group's own words for the two post types. */
  keywords?: { offer?: string; wanted?: string }
  duplicates?: { check?: Flag; offer?: number; wanted?: number }
  reposts?: { offer?: number; wanted?: number; max?: number }
  [key: string]: unknown
}

export interface FacebookPage {
  uid: number
  id: string
  name: string
  type: string
  valid: Flag
  authdate?: Time
}

export interface Sponsor {
  id: number
  name: string
  linkurl?: string
  imageurl?: string
  tagline?: string
  description?: string
}

/** A local community. Which fields are there depends on how it was fetched. */
export interface Group extends Stored {
  id: number
  nameshort: string
  namedisplay: string
  type: string
  region?: string | null
  tagline?: string | null
  /** Markup, to be sanitised before it is shown. */
  description?: string | null
  founded?: Time
  membercount?: number
  modcount?: number
  lat: number
  lng: number
  altlat?: number | null
  altlng?: number | null
  polyofficial?: string | null
  poly?: string | null
  cga?: string | null
  dpa?: string | null
  polygon?: string | null
  postvisibility?: string | null
  bbox?: BoundingBox
  profile?: string | null
  onmap?: Flag
  publish?: Flag
  onhere?: Flag
  ontn?: Flag
  onlovejunk?: Flag
  mentored?: Flag
  showjoin?: number | null
  showmods?: { id: number; displayname: string; profile: { url: string } }[]
  sponsors?: Sponsor[]
  modsemail?: string
  modsmail?: string
  groupemail?: string
  url?: string
  facebook?: FacebookPage[]
  settings?: GroupSettings
  affiliationconfirmed?: Time | null
  affiliationconfirmedby?: number | null
  myrole?: Role
  lastautoapprove?: Time
  recentautoapproves?: number
  recentautoapprovespercent?: number
  activemodcount?: number
  lastmoderated?: Time
  backupownersactive?: number
  backupmodsactive?: number
}

/** One's own settings in a group. */
export interface MySettings {
  /** 0 for a backup moderator; absent counts as active. */
  active?: Flag | null
  configid?: number
  /** Hours between mails: -1 at once, 0 never. */
  emailfrequency?: number
  eventsallowed?: Flag
  volunteeringallowed?: Flag
  [key: string]: unknown
}

/** A group of the person signed in, with their role and settings in it. */
export interface MyGroup extends Group {
  role: Role
  mysettings?: MySettings
  configid?: number
  work?: Work
}
