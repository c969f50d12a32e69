import type { Message, Reply } from '@/records/message'
import type { User } from '@/records/user'
import { compareTimes } from '@/utils/compareTimes'

export type KnownReply = Reply & { user: User }

/** Leaves out the replies of members whose accounts are gone. A draft has none. */
const knownReplies = ({ replies, isdraft }: Message) =>
  isdraft ? [] : (replies ?? []).filter((reply): reply is KnownReply => !!reply.user?.id)

/** Each member who replied, once, in the order of their first reply. */
export const repliersOf = (message: Message): User[] => [
  ...new Map(knownReplies(message).map(({ user }) => [user.id, user])).values(),
]

/** One reply for each chat: those with more unread messages first, then the latest. */
export function sortedReplies(message: Message, unseenIn: (chatid: number) => number): KnownReply[] {
  const byChat = new Map(knownReplies(message).map((reply) => [reply.chatid, reply]))
  return [...byChat.values()].sort(
    (a, b) => unseenIn(b.chatid) - unseenIn(a.chatid) || compareTimes(b.lastdate, a.lastdate),
  )
}

/** Only for members who are rated well enough to be singled out. */
function shareOfThumbsDown({ info }: User) {
  const { Up = 0, Down = 0 } = info?.ratings ?? {}
  return Up > 2 && Up > Down ? Down / (Up + Down) : undefined
}

/** The member with the lowest score, the earlier one of equals. */
function lowest(users: User[], score: (user: User) => number | null | undefined) {
  const scores = users.map((user) => score(user) ?? Infinity)
  const best = Math.min(...scores)
  return best < Infinity ? users[scores.indexOf(best)] : undefined
}

/** What singles a replier out. Where only one member has replied, there is nobody to compare them with. */
export function marksOf(userid: number, repliers: User[]): string[] {
  if (repliers.length < 2) return []
  const holders = {
    Nearby: lowest(repliers, ({ info }) => info?.milesaway),
    'Good rating': lowest(repliers, shareOfThumbsDown),
    'Quick reply': lowest(repliers, ({ info }) => info?.replytime || undefined),
  }
  return Object.entries(holders).flatMap(([mark, user]) => (user?.id === userid ? mark : []))
}
