import type { Time } from './common'

/** What somebody offers or looks for. "Other" came by mail, and nobody could tell which of the two it is. */
export type PostType = 'Offer' | 'Wanted' | 'Other'

export type PostCollection = 'Pending' | 'Approved' | 'Rejected'

export interface Outcome {
  outcome: 'Taken' | 'Received' | 'Withdrawn'
  timestamp: Time
}
