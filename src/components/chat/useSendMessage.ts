import { promiseTimeout } from '@vueuse/core'
import { dequal } from 'dequal/lite'
import { shallowRef, type Ref } from 'vue'
import type { NewChatMessage } from '@/api/ChatAPI'
import { isOutcomeUnknown, SupersededError } from '@/api/errors'
import { useMe } from '@/composables/useMe'
import type { ChatContent, ChatMessage, ChatMessageType, SendAttempt } from '@/records/chat'
import { useChatMessagesStore } from '@/store/chatmessages'
import { wasSentSince } from '@/utils/wasSentSince'

// Others may have written much since an attempt that is looked for after a restart.
const SEARCHED_MESSAGES = 100

/** A message that is on its way from another tab, or from before a reload, arrives within this time, or not at all. */
const ARRIVES_WITHIN_MS = 5000

/** The type by which a message without a text is recognised, for each field that it can have instead. */
const TYPES: Record<Exclude<keyof ChatContent, 'message'>, ChatMessageType> = {
  imageid: 'Image',
  addressid: 'Address',
}

function isResultOf({ content, afterId, sentAt }: SendAttempt, found: ChatMessage) {
  const { id, type, message } = found
  if (id <= afterId || !wasSentSince(found, sentAt)) return false
  if (content.message) return message?.trim() === content.message.trim()
  const fields = Object.keys(TYPES) as (keyof typeof TYPES)[]
  return fields.some((field) => content[field] && type === TYPES[field])
}

const isOwn = ({ sentAt, pageOpenedAt }: SendAttempt) =>
  pageOpenedAt ? pageOpenedAt === performance.timeOrigin : sentAt > performance.timeOrigin

/**
 * Sends into a chat. When the answer is lost it looks for the message, then and before it is sent again.
 * `unconfirmed` holds an attempt for as long as its outcome is unknown.
 */
export function useSendMessage(unconfirmed: Ref<SendAttempt | undefined> = shallowRef()) {
  const store = useChatMessagesStore()
  const { myid } = useMe()

  const findIn = (messages: ChatMessage[], attempt: SendAttempt) =>
    messages.find((message) => message.userid === myid.value && isResultOf(attempt, message))?.id

  async function findSent(roomid: number, attempt: SendAttempt) {
    const { records } = await store.fetch({ chatid: roomid, limit: SEARCHED_MESSAGES })
    return findIn(records, attempt)
  }

  /** Finds what an earlier attempt has sent. Such a message may still be on its way. */
  async function findEarlier(roomid: number, attempt: SendAttempt) {
    const id = await findSent(roomid, attempt)
    const wait = attempt.sentAt + ARRIVES_WITHIN_MS - Date.now()
    if (id || wait <= 0 || isOwn(attempt)) return id
    await promiseTimeout(wait)
    return findSent(roomid, attempt)
  }

  async function post(roomid: number, content: ChatContent) {
    const afterId = store.getMessages(roomid).at(-1)?.id ?? 0
    const attempt = { content, afterId, sentAt: Date.now(), pageOpenedAt: performance.timeOrigin }
    // Noted beforehand, since the phone may end the app before the answer comes.
    unconfirmed.value = attempt
    try {
      return await store.send({ roomid, ...content })
    } catch (error) {
      if (isOutcomeUnknown(error)) {
        const id = await findSent(roomid, attempt).catch(() => undefined)
        if (id) return id
      } else if (!(error instanceof SupersededError)) unconfirmed.value = undefined
      throw error
    }
  }

  /** Resolves to the message's id, or to nothing if it isn't wanted any more by the time it would go out. */
  async function send(roomid: number, content: Omit<NewChatMessage, 'roomid'>, isWanted = () => true) {
    const earlier = unconfirmed.value
    const sentId = earlier && dequal(earlier.content, content) && (await findEarlier(roomid, earlier))
    if (!sentId && !isWanted()) return undefined
    const id = sentId || (await post(roomid, content))
    unconfirmed.value = undefined
    return id
  }

  /** Whether the unconfirmed attempt's message has turned up in the chat. */
  const hasTurnedUp = (roomid: number) =>
    !!unconfirmed.value && !!findIn(store.getMessages(roomid), unconfirmed.value)

  return { send, findEarlier, hasTurnedUp }
}
