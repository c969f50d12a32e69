import type { Message, Reply } from '@/records/message'
import type { User } from '@/records/user'

export type KnownReply = Reply & { user: User }

/** Leaves out the replies of members whose accounts are gone. A draft has none. */
const knownReplies = ({ replies, isdraft }: Message) =>
  isdraft ? [] : (replies ?? []).filter((reply): reply is KnownReply => !!reply.user?.id)

/** Each member who replied, once, in the order of their first reply. */
export const repliersOf = (message: Message): User[] => [
  ...new Map(knownReplies(message).map(({ user }) => [user.id, user])).values(),
]
