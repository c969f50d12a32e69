import type { Time } from './common'
import type { UserEmail } from './user'

/** This month's fundraising, in whole pounds. */
export interface DonationFigures {
  target: number
  raised: number
}

export interface Donation {
  id: number
  /** In pounds. */
  GrossAmount: number
  timestamp: Time
  /** "PayPalGivingFund", "eBay" and "Facebook" claim the tax back themselves. */
  source: string
}

/** What a declaration covers. "Since", "This" and "Future" are older choices. */
export type GiftAidPeriod = 'Past4YearsAndFuture' | 'Since' | 'This' | 'Future' | 'Declined'

/** Lets the charity claim back the tax on somebody's donations. */
export interface GiftAid {
  id: number
  userid: number
  fullname: string
  homeaddress: string
  /** Worked out from the address by the server, and corrected by reviewers. */
  postcode?: string | null
  housenameornumber?: string | null
  period: GiftAidPeriod
  timestamp: Time
}

export interface GiftAidToReview extends GiftAid {
  email?: UserEmail[] | null
}

export interface FoundGiftAid extends GiftAid {
  email?: string | null
  donations?: Donation[] | null
}
