import type { ChatRoom } from '@/records/chat'
import { twem } from '@/utils/emoji'
import { otherUserIdOf, partyOf } from '@/utils/parties'

// The server cuts the text at a fixed length, which may fall inside an emoji's code.
const CUT_EMOJI = /(?<!\\)\\+(u(\{[0-9a-f]*)?)?$/i

/** The start of a chat's latest message. */
export function snippetOf({ snippet }: Pick<ChatRoom, 'snippet'>): string {
  if (!snippet || snippet === 'null' || snippet === 'false') return '...'
  const text = twem(snippet).replace(CUT_EMOJI, '')
  return `${text.replace(/(?<!\.)\.+$/, '')}...`
}

export const isWithSupporter = (chat: ChatRoom, myid?: number) =>
  !!(chat.supporter || partyOf(chat, otherUserIdOf(chat, myid, false))?.supporter)
