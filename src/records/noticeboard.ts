import type { Flag, Stored, Time } from './common'

/** Something that was found or done at a noticeboard. */
export interface NoticeboardCheck {
  id: number
  checkedat: Time
  /** A poster was put up. */
  refreshed?: Flag
  inactive?: Flag
  comments?: string | null
  user?: { displayname: string }
}

/** A place where somebody has put up a poster. */
export interface Noticeboard extends Stored {
  id: number
  name?: string | null
  description?: string | null
  lat: number
  lng: number
  added?: Time
  addedby?: { displayname: string }
  checks?: NoticeboardCheck[]
}
