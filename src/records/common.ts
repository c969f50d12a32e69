/** A time as the server sends it: ISO 8601, in UTC. */
export type Time = string

/** A flag of the server: some records hold true and false, others 1 and 0. */
export type Flag = boolean | 0 | 1

/** The server's cursor for the next page of a list, sent back unchanged. */
export type Context = Record<string, unknown>

/** What every paged store action resolves to. */
export interface Page<Entry> {
  records: Entry[]
  /** Where the next page starts; null at the end of the list. */
  context: Context | null
}

/** The envelope of every answer; the payload's fields stand beside these. */
export interface Answer {
  ret: number
  status: string
}

/** What a moderator writes to a member along with an action, mostly from a standard message. */
export interface StandardReply {
  subject?: string | null
  stdmsgid?: number | null
  body?: string | null
}

/** When the store put a record into its cache. */
export interface Stored {
  addedToStore?: number
}

export interface Picture {
  id?: number
  url?: string
  turl?: string
  ours?: boolean
}
