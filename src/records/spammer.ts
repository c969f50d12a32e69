import type { Member, Volunteer } from './member'

/** The list's own entry. */
export interface SpammerEntry {
  id: number
  user: Member
  byuser?: Volunteer
  /** Other accounts that were lately used from the same address. */
  sameip?: number[] | null
}
