import { until, useIntervalFn, whenever } from '@vueuse/core'
import { computed, getCurrentScope, reactive, shallowRef } from 'vue'
import { useChange } from '@/composables/useChange'
import { useMiscValue } from '@/composables/useMiscValue'
import type { ChatContent } from '@/records/chat'
import { useChatsStore } from '@/store/chats'
import { twem, untwem } from '@/utils/emoji'
import { logFailure } from '@/utils/logFailure'
import { useOpenChat } from '../pane/useChat'
import { useSendMessage } from '../useSendMessage'

/** A photo or an address. Each remembers whether its own last attempt may have arrived. */
interface Attachment {
  content: ChatContent
  send: ReturnType<typeof useSendMessage>['send']
}

const TYPING_INTERVAL_MS = 10_000

// The draft outlives its view, so a chat that is closed and opened during a send must still know of the send.
const chatsSendingText = reactive(new Set<number>())

/** What somebody writes and attaches in the open chat. The text is a draft on this device until it is sent. */
export function useComposer() {
  const chats = useChatsStore()
  const { id, showLatest } = useOpenChat()
  // It is saved like the draft, so that a restart doesn't lead to a second copy.
  const unconfirmedText = useMiscValue(`chatunconfirmed-${id}` as const)
  const texts = useSendMessage(unconfirmedText)
  const sendingText = useChange()
  const { busy: attaching, failure: attachmentFailure, run: runAttaching } = useChange()

  const text = useMiscValue(`chatdraft-${id}` as const, '')
  const sending = computed(() => attaching.value || chatsSendingText.has(id))
  const failure = computed(() => sendingText.failure.value || attachmentFailure.value)
  /** The photos and addresses that could not be sent, for another try. */
  const unsent = shallowRef<Attachment[]>([])

  // The server holds back its mail about the last messages while their sender is still writing.
  let lastSeenText = ''
  const scope = getCurrentScope()
  const typing = useIntervalFn(
    () => {
      if (text.value === lastSeenText) return typing.pause()
      lastSeenText = text.value
      chats.typing({ chatid: id }).catch(logFailure('Typing notice not sent'))
    },
    TYPING_INTERVAL_MS,
    { immediate: false },
  )

  // What was typed meanwhile stays.
  function removeFromDraft(sent: string) {
    if (text.value.startsWith(sent)) text.value = text.value.slice(sent.length)
  }

  whenever(
    () => texts.hasTurnedUp(id) && !chatsSendingText.has(id),
    () => {
      removeFromDraft(twem(unconfirmedText.value?.content.message ?? ''))
      unconfirmedText.value = undefined
      sendingText.failure.value = ''
    },
    { immediate: true },
  )

  /** Resolves to the new message's id, if the text was sent. */
  async function sendText() {
    const sent = text.value
    if (!sent || chatsSendingText.has(id)) return undefined
    let sentId: number | undefined
    chatsSendingText.add(id)
    await sendingText.run(async () => (sentId = await texts.send(id, { message: untwem(sent) })))
    chatsSendingText.delete(id)
    if (!sentId) return undefined

    removeFromDraft(sent)
    lastSeenText = text.value
    if (scope?.active) typing.resume()
    showLatest()
    return sentId
  }

  async function sendAttachment(attachment: Attachment) {
    await until(attaching).toBe(false)
    unsent.value = unsent.value.filter((one) => one !== attachment)
    if (await runAttaching(() => attachment.send(id, attachment.content))) showLatest()
    else unsent.value = [...unsent.value, attachment]
  }

  const attach = (content: ChatContent) => sendAttachment({ content, send: useSendMessage().send })

  return { text, sending, failure, unsent, sendText, attach, sendAttachment }
}
