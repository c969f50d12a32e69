/*
 * Orders two accounts by their last activity, then compares their posts, communities, names and
 * addresses. Likeness alone is not enough for `probablySame`: a common community or activity on
 * the same day must come with it.
 */
import type { Member } from '@/records/member'
import { compareTimes } from '@/utils/compareTimes'
import { dayjs } from '@/utils/dates'
import { emailOf } from '@/utils/members'
import { commonRun } from './commonRun'

const LONG_THRESHOLD = 4

function which(first: unknown, second: unknown) {
  if (first) return second ? 'Both' : 'First only'
  return second ? 'Second only' : 'Neither'
}

/**
 * Only what stands before the @ is compared, or a common mail provider would make strangers alike.
 */
const localPart = (account: Member) => emailOf(account)?.match(/^([^@]*)@/)?.[1]
const isAlike = (one?: string, other?: string) => !!one && !!other && commonRun(one, other) >= LONG_THRESHOLD

/** How alike two accounts are that were used on one device. The one that was active last comes first. */
export function comparePair(member: Member, relatedto: Member) {
  const isLater = compareTimes(member.lastaccess, relatedto.lastaccess) > 0
  const [user1, user2] = isLater ? [member, relatedto] : [relatedto, member]

  // Both times must be known, as dayjs takes an undefined one for now.
  const activeSameDay =
    !!user1.lastaccess && !!user2.lastaccess && dayjs(user1.lastaccess).isSame(user2.lastaccess, 'day')
  const groupsInCommon = !!user1.memberof?.some(({ id }) => user2.memberof?.some((other) => other.id === id))
  const similarNameOrEmail =
    isAlike(localPart(user1), localPart(user2)) || isAlike(user1.displayname, user2.displayname)

  // First and second mean `user1` and `user2` after the ordering, not the order of the arguments.
  return {
    user1,
    user2,
    whichposted: which(user1.messagehistory?.length, user2.messagehistory?.length),
    whichjoined: which(user1.memberof?.length, user2.memberof?.length),
    activeSameDay,
    groupsInCommon,
    similarNameOrEmail,
    probablySame: similarNameOrEmail && (groupsInCommon || activeSameDay),
  }
}
