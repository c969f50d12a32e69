import type { Stored, Time } from './common'
import type { PostingStatus } from './member'
import type { Attachment } from './message'

/** Texts from the server; dates while somebody edits them, and null until they are picked. */
export interface HappeningDate {
  id?: number
  start: Time | Date | null
  end: Time | Date | null
  /** As the server words it. */
  string?: { start?: string; end?: string; past?: boolean }
  /** Tells the rows of an editor apart, which numbers them itself. */
  uniqueid?: number
  past?: boolean
}

/** What goes on in a community beside its posts, announced by a member. */
interface Happening extends Stored {
  id: number
  title: string
  /** Emoji are still codes. */
  description?: string | null
  location?: string | null
  photo?: Attachment | null
  dates: HappeningDate[]
  earliestDate?: HappeningDate & { start: Time }
  /** The screens name only the first. */
  groups: { id: number; nameshort: string; namedisplay: string; ourPostingStatus?: PostingStatus | null }[]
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
  timecommitment?: string | null
  added: Time
  /** When its poster last said that it is still wanted. */
  renewed?: Time | null
  expired?: boolean
}

/** A record as its form holds it: what isn't filled in is null. */
export type Edited<Record> = { [field in keyof Record]?: Record[field] | null }
