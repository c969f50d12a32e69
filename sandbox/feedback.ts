/*
 * Stores what members said about finished posts and queues the unreviewed entries as work for the
 * moderators of their group.
 */
import type { Time } from '../src/records/common'
import type { Happiness } from '../src/records/member'
import { ago, Table } from './network'
import { countQueue } from './work'

/** What somebody said when their post was done with. */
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
 * The age grows with the id: entry 1 is 10 hours old, entry 5 is 38.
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
  ...{ id, fromuser, messageid, outcome, happiness, comments, reviewed },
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

// Four of the five samples count. Without a third argument, `workOf` skips them for a backup
// moderator.
countQueue('happiness', () => feedback.where(({ reviewed }) => !reviewed))
