import type { Flag, Picture, Stored, Time } from './common'
import type { Attachment } from './message'

/** A member's story about giving or receiving. */
export interface Story extends Stored {
  id: number
  headline: string
  story: string
  photo?: Attachment | null
  /** The author lets others read it; a moderator's review decides anew. */
  public: Flag
  reviewed?: Flag
  newsletter?: Flag
  newsletterreviewed?: Flag
  likes?: number
  liked?: boolean
  date: Time
  groupid?: number
  groupname?: string
  /** The author, for moderators. */
  user?: { id: number; email?: string; profile?: Picture }
  url?: string
}
