import type { Flag, Time } from './common'
import type { User } from './user'

export type CommentLine = `user${1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9 | 10 | 11}`

/** A moderator's note on a member: up to eleven lines. */
export interface Comment extends Partial<Record<CommentLine, string | null>> {
  id: number
  userid?: number
  /** The community that the note was written for; null for none. */
  groupid: number | null
  byuser?: { id?: number; displayname: string }
  date: Time
  /** Equal to `date` until somebody reviews the note. */
  reviewed: Time
  /** Other communities are alerted about the member. */
  flag?: Flag
  /** The member, in lists that are not about one. */
  user?: User
}
