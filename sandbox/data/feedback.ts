/*
 * Keeps two in-memory tables, one of feedback on posts and one of ratings between members, and
 * hands a callback for each to the 'happiness' queue. Both tables are seeded by functions, so
 * their ages are worked out again when they are first read after a restart. The callbacks query
 * the tables when they are called, so a row leaves its result once its review flag changes.
 */
import type { Time } from '../../src/records/common'
import type { Happiness, Rating } from '../../src/records/member'
import { ago, Table } from './network'
import { countQueue } from './work'

/** A member's feedback on a completed post. */
export interface StoredFeedback {
  id: number
  timestamp: Time
  fromuser: number
  groupid: number
  messageid: number
  outcome: string
  happiness?: Happiness | null
  comments?: string | null
  reviewed: boolean
}

/**
 * The age follows from the id: row 1 is 3 + 7 = 10 hours old and row 5 is 38, so a higher id means
 * older feedback.
 */
const said = (
  id: number,
  fromuser: number,
  messageid: number,
  outcome: string,
  happiness: Happiness | null,
  comments: string | null,
  reviewed = false,
): StoredFeedback => ({
  id,
  fromuser,
  messageid,
  outcome,
  happiness,
  comments,
  reviewed,
  groupid: 1,
  timestamp: ago({ hours: 3 + id * 7 }),
})

export const feedback = new Table<StoredFeedback>(() => [
  said(1, 29, 149, 'Taken', 'Happy', 'Collected within the hour by a lovely couple.'),
  said(2, 30, 150, 'Taken', 'Unhappy', 'Three people said they would come, and only the fourth did.'),
  said(3, 31, 151, 'Withdrawn', 'Fine', ' \n '),
  said(4, 9, 141, 'Withdrawn', null, null),
  said(5, 9, 143, 'Received', 'Happy', 'Thank you all \\u{1f600}', true),
])

countQueue('happiness', () => feedback.where(({ reviewed }) => !reviewed))

/** The ratings that members gave each other. */
export type StoredRating = Omit<Rating, 'raterdisplayname' | 'rateedisplayname'>

/**
 * `more` is spread last, so a row can replace any default here, such as `reviewrequired`.
 */
const rated = (
  id: number,
  rater: number,
  ratee: number,
  rating: Rating['rating'],
  more: Partial<StoredRating> = {},
): StoredRating => ({
  id,
  rater,
  ratee,
  rating,
  groupid: 1,
  reviewrequired: false,
  timestamp: ago({ hours: 5 + id * 9 }),
  ...more,
})

export const ratings = new Table<StoredRating>(() => [
  rated(1, 5, 9, 'Up'),
  rated(2, 25, 8, 'Down', { reason: 'NoShow', text: 'Waited an hour for him.', reviewrequired: true }),
  rated(3, 26, 8, 'Down', { reason: 'Ghosted', reviewrequired: true }),
  rated(4, 27, 8, 'Down', { reason: 'Rude', text: 'Shouted at my mother.', reviewrequired: true }),
  rated(5, 28, 5, 'Up'),
  rated(6, 9, 11, 'Down', { reason: 'Punctuality', text: 'Two hours late.' }),
  rated(7, 29, 9, 'Up'),
])

// The flag decides, not the rating: sample 6 is a 'Down' that stays out.
countQueue('happiness', () => ratings.where(({ reviewrequired }) => reviewrequired))
