/*
 * Checks which memberships need a review and in what order a moderator gets them, on memberships
 * built from bare day numbers.
 */
import { expect, it } from 'vitest'
import type { Membership } from '@/records/member'
import { inReviewOrder, needsReview } from './memberships'

/**
 * Takes the days 1 to 9 only, since the digit follows a fixed 0.
 */
const day = (n?: number) => (n ? `2026-03-0${n}T12:00:00Z` : null)
const membership = (id: number, requested?: number, reviewed?: number) =>
  ({ id, added: day(id), reviewrequestedat: day(requested), reviewedat: day(reviewed) }) as Membership

it.each([
  [undefined, undefined, true],
  [2, 1, true],
  [2, 2, true],
  [1, 2, false],
  [undefined, 2, false],
])('requested on day %s and reviewed on day %s needs a review: %s', (requested, reviewed, needed) => {
  expect(needsReview(membership(1, requested, reviewed))).toBe(needed)
})

it("puts the flagged memberships of one's own communities first, and then the newest", () => {
  // 5 and 1 are flagged, the newer first. 4 is flagged on a community that isn't the moderator's,
  // so it sorts by date with 3 and 2.
  const all = [membership(1, 2), membership(2, 2, 2), membership(3), membership(4, 2), membership(5, 3, 2)]
  expect(inReviewOrder(all, (id) => id !== 4).map(({ id }) => id)).toEqual([5, 1, 4, 3, 2])
})
