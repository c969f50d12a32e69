import { dequal } from 'dequal/lite'
import type { NewChatMessage } from '@/api/ChatAPI'
import { isOutcomeUnknown } from '@/api/errors'
import { useMe } from '@/composables/useMe'
import type { ChatMessage } from '@/records/chat'
import { useChatMessagesStore } from '@/store/chatmessages'

export type Content = Pick<NewChatMessage, 'message' | 'imageid' | 'addressid'>

interface Attempt {
  content: Content
  /** The newest message that was held before the attempt. */
  afterId: number
  sentAt: number
}

const CLOCK_TOLERANCE_MS = 5000

// By chat. Kept outside the view, because the second try may come after the chat was closed and opened again.
const unconfirmed = new Map<number, Attempt>()

function isResultOf({ content, afterId, sentAt }: Attempt, { id, type, message, secondsago }: ChatMessage) {
  if (id <= afterId || (secondsago ?? 0) * 1000 > Date.now() - sentAt + CLOCK_TOLERANCE_MS) return false
  if (content.message) return message?.trim() === content.message.trim()
  return type === (content.imageid ? 'Image' : 'Address')
}

/** Sends into a chat. When the answer is lost it looks for the message, then and before it is sent again. */
export function useSendMessage(roomid: number) {
  const store = useChatMessagesStore()
  const { myid } = useMe()

  async function hasArrived(attempt: Attempt) {
    const { records } = await store.fetch({ chatid: roomid })
    return records.some((message) => message.userid === myid.value && isResultOf(attempt, message))
  }

  async function post(content: Content) {
    const attempt = { content, afterId: store.getMessages(roomid).at(-1)?.id ?? 0, sentAt: Date.now() }
    try {
      await store.send({ roomid, ...content })
    } catch (error) {
      if (!isOutcomeUnknown(error)) throw error
      unconfirmed.set(roomid, attempt)
      if (!(await hasArrived(attempt).catch(() => false))) throw error
    }
  }

  return async (content: Content) => {
    const earlier = unconfirmed.get(roomid)
    const isSent = earlier && dequal(earlier.content, content) && (await hasArrived(earlier))
    if (!isSent) await post(content)
    unconfirmed.delete(roomid)
  }
}
