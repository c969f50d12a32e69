import type { Time } from './common'
import type { Member } from './member'

export type SpammerCollection = 'PendingAdd' | 'Spammer' | 'Whitelisted' | 'PendingRemove'

interface Volunteer {
  id?: number
  displayname: string
  email?: string
}

/** An account's place on the network's list of spammers, as part of its user record. */
export interface Spammer {
  id: number
  collection: SpammerCollection
  reason?: string | null
  added: Time
  byuserid?: number | null
  byuser?: Volunteer
}

/** The list's own entry. */
export interface SpammerEntry {
  id: number
  user: Member
  byuser?: Volunteer
  /** Other accounts that were lately used from the same address. */
  sameip?: number[] | null
}
