import { computed, reactive } from 'vue'
import { useMe } from '@/composables/useMe'
import { useMiscValue } from '@/composables/useMiscValue'
import type { ChatMessage } from '@/records/chat'
import { untwem } from '@/utils/emoji'
import { useSendMessage } from './useSendMessage'

/**
 * The texts that are on their way into each chat, the next one first. The chat's draft begins with them until they have
 * arrived, since the phone may end the app. It outlives its view, and so does this.
 */
export const outgoing = reactive(new Map<number, string[]>())

/** What is on its way into a chat and not there yet, as one message, like a quick run of texts that has arrived. */
export function useOutgoingMessage(chatid: number) {
  const { myid } = useMe()
  const draft = useMiscValue(`chatdraft-${chatid}` as const, '')
  const { hasTurnedUp } = useSendMessage(useMiscValue(`chatunconfirmed-${chatid}` as const))

  return computed((): ChatMessage | undefined => {
    const texts = outgoing.get(chatid) ?? []
    // The draft is gone if another person has signed in.
    if (!myid.value || !draft.value.startsWith(texts.join('\n'))) return undefined
    // The chat may have been read again before the answer has come.
    const message = untwem(texts.slice(hasTurnedUp(chatid) ? 1 : 0).join('\n'))
    if (!message) return undefined
    const sent = { id: 0, chatid, userid: myid.value, date: '', secondsago: 0, sending: true }
    return { ...sent, type: 'Default', message }
  })
}
