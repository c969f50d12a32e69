import type { Stored, Time } from './common'

/** A short address that leads to a community's page. */
export interface Shortlink extends Stored {
  id: number
  /** The path of the short address. */
  name: string
  type: 'Group' | 'Other'
  /** The community's short name. */
  nameshort?: string
  /** Where it leads. */
  url: string
  created: Time
  clicks: number
  /** Only when it was fetched by itself. */
  clickhistory?: { date: string; count: number }[]
}
