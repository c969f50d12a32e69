import type { Stored, Time } from './common'

/** A post of a social network that groups may share on their pages there. */
export interface SocialAction extends Stored {
  id: number
  date: Time
  /** Markup that shows the post. */
  iframe: string
  /** The pages on which it may be shared: the `uid` of groups' pages. */
  uids: number[]
}

/** A member's post that many people looked at. */
export interface PopularPost extends Stored {
  id: number
  date: Time
  msgid: number
  groupid: number
}
