import type { Membership } from '@/records/member'
import { compareTimes } from '@/utils/compareTimes'

/** Above 0 when the review was requested after the last one, 0 when at the same moment. */
const requestLead = ({ reviewrequestedat, reviewedat }: Membership) =>
  compareTimes(reviewrequestedat, reviewedat)

/** A membership that was never reviewed can be decided on, whether or not it was flagged. */
export const needsReview = (membership: Membership) => !membership.reviewedat || requestLead(membership) >= 0

/** The flagged memberships that this moderator can review come first, and otherwise the newest. */
export function inReviewOrder(memberships: Membership[], amAModOn: (groupid: number) => boolean) {
  const awaits = (membership: Membership) => Number(amAModOn(membership.id) && requestLead(membership) > 0)
  return [...memberships].sort((a, b) => awaits(b) - awaits(a) || compareTimes(b.added, a.added))
}
