import type { Time } from './common'

/** A post that somebody has just made, and where. */
export interface RecentPost {
  id: number
  message: { id: number; subject: string; arrival: Time }
  group: { lat: number; lng: number; namedisplay: string }
}

interface Person {
  id: number
  /** The address of their picture. */
  icon?: string | null
}

/** An item that one member gave to another, with everybody who asked for it. */
export interface GivenItem {
  id: number
  msgid: number
  attachment: { thumb: string }
  from: Person
  fromlat: number
  fromlng: number
  to: Person
  tolat: number
  tolng: number
  touser: number
  others: (Person & { lat: number; lng: number })[]
}
