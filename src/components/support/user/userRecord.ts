/*
 * Selects from a support user's record what is to be listed: memberships, addresses, history and
 * chats. Missing memberships, addresses and history are treated as empty lists.
 */
import type { ChatRoom } from '@/records/chat'
import type { SupportedUser } from '@/records/support'
import { latestFirst } from '@/utils/latestFirst'
import { idOf } from '@/utils/parties'
import { uniqueBy } from '@/utils/uniqueBy'
import { byShortName } from '../groups/groupNames'

/**
 * `filter` makes a new array, so sorting it in place leaves the record's own list in its order.
 */
export const networkMemberships = ({ memberof }: SupportedUser) =>
  (memberof ?? []).filter(({ type }) => type === 'Trovana').sort(byShortName)

export const otherEmails = ({ emails, email: main }: SupportedUser) =>
  (emails ?? []).filter(({ email, ourdomain }) => email !== main && !ourdomain)

/** The membership history, with only the first entry for each time. */
export const distinctHistory = ({ membershiphistory }: SupportedUser) =>
  uniqueBy(membershiphistory ?? [], 'timestamp')

export const memberChats = ({ chatrooms }: SupportedUser) =>
  latestFirst(chatrooms, 'lastdate').filter(({ chattype }) => chattype !== 'Mod2Mod')

/** Only a chat between two members has another user. */
export function otherUserOf({ chattype, user1, user2 }: ChatRoom, pov?: number) {
  if (chattype !== 'User2User') return undefined
  const [first, second] = [user1, user2].map(idOf)
  // With users 14 and 9, viewer 9 gets 14. A viewer who is neither of them, or is undefined, gets
  // the first user.
  return first === pov ? second : first
}
