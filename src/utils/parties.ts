import type { ChatRoom } from '@/records/chat'
import type { User } from '@/records/user'

type Party = ChatRoom['user1'] | null

/** A summary of a chat holds ids where the full record holds users. */
export const idOf = (party: Party) => (typeof party === 'number' ? party : party?.id)

/** The record that a chat holds of one of its two users. */
export const partyOf = ({ user1, user2 }: ChatRoom, id?: number) =>
  [user1, user2].find((party): party is User => typeof party === 'object' && !!id && party?.id === id)

/** Whom the viewer talks to. Nobody in particular when that is a group's volunteers. */
export function otherUserIdOf(chat: ChatRoom, viewerId: number | undefined, modMode: boolean) {
  const first = idOf(chat.user1)
  if (chat.chattype === 'User2User') return first === viewerId ? idOf(chat.user2) : first
  return chat.chattype === 'User2Mod' && modMode && first !== viewerId ? first : undefined
}
