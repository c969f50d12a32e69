import type { Stored, Time } from './common'

export interface AlertStats {
  sent: { mods: number; modemails: number }
  responses: {
    mods?: { reached: number; none: number } | null
    /** One for each group that it went to. */
    groups?: { summary?: { rsp: string; count: number }[] | null }[] | null
  }
}

/** A mail from the support team to the volunteers of one group, or of all. */
export interface Alert extends Stored {
  id: number
  subject: string
  text: string
  /** Markup, to be sanitised before it is shown. */
  html?: string | null
  created: Time
  /** When sending finished. */
  complete?: Time | null
  group?: { id: number; nameshort: string } | null
  /** Only there when it was fetched by its id. */
  stats?: AlertStats
}
