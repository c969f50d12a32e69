import type { Stored, Time } from './common'
import type { PostingStatus } from './member'
import type { Attachment } from './message'

/** Texts from the server; dates while somebody edits them, and null until they are picked. */
export interface HappeningDate {
  id?: number
  start: Time | Date | null
  end: Time | Date | null
  /** Formatted by the server. */
  string?: { start?: string; end?: string; past?: boolean }
}

export interface HappeningGroup {
  id: number
  nameshort: string
  namedisplay: string
  /** The poster's, in the moderators' lists. */
  ourPostingStatus?: PostingStatus | null
}

/** What events and volunteering opportunities have in common. */
export interface Happening extends Stored {
  id: number
  title: string
  /** Emoji are encoded. */
  description?: string | null
  location?: string | null
  /** Only opportunities have one. */
  timecommitment?: string | null
  photo?: Attachment | null
  dates?: HappeningDate[] | null
  earliestDate?: HappeningDate & { start: Time | null }
  /** The screens name only the first. */
  groups?: HappeningGroup[] | null
  /** Absent when the account is gone. */
  user?: { id: number; displayname: string }
  url?: string
  contactname?: string | null
  contactemail?: string | null
  contactphone?: string | null
  contacturl?: string | null
  /** Waits for a volunteer's approval. */
  pending?: boolean
  canmodify?: boolean
}

export type CommunityEvent = Happening

/** A call for volunteers. It may have no dates, and one for the whole network has no groups. */
export interface Volunteering extends Happening {
  added: Time
  /** When its poster last said that it is still wanted. */
  renewed?: Time | null
  expired?: boolean
}

/** A record as its form holds it: what isn't filled in is null. */
export type Edited<Record> = { [field in keyof Record]?: Record[field] | null }
