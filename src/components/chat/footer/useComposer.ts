import { until, useIntervalFn, whenever } from '@vueuse/core'
import { computed, getCurrentScope, reactive, shallowRef } from 'vue'
import { useChange } from '@/composables/useChange'
import { useMiscValue } from '@/composables/useMiscValue'
import type { ChatContent } from '@/records/chat'
import { useChatsStore } from '@/store/chats'
import { twem, untwem } from '@/utils/emoji'
import { logFailure } from '@/utils/logFailure'
import { useOpenChat } from '../pane/useChat'
import { outgoing } from '../useOutgoingMessage'
import { useSendMessage } from '../useSendMessage'

/** A photo or an address. Each remembers whether its own last attempt may have arrived. */
interface Attachment {
  content: ChatContent
  send: ReturnType<typeof useSendMessage>['send']
}

const TYPING_INTERVAL_MS = 10_000

/** What a draft says after a text with which it begins. */
const restOf = (draft: string, text: string) =>
  text && draft.startsWith(text) ? draft.slice(text.length).replace(/^\n/, '') : draft

/** What somebody writes and attaches in the open chat. The text is a draft on this device until it is sent. */
export function useComposer() {
  const chats = useChatsStore()
  const { id, chat, scrollToLatest, showLatest } = useOpenChat()
  // It is saved like the draft, so that a restart doesn't lead to a second copy.
  const unconfirmedText = useMiscValue(`chatunconfirmed-${id}` as const)
  const { send, hasTurnedUp } = useSendMessage(unconfirmedText)
  const unconfirmed = () => twem(unconfirmedText.value?.content.message ?? '')
  const name = () => chat.value?.name
  const sendingText = useChange({ name })
  const { busy: attaching, failure: attachmentFailure, run: runAttaching } = useChange({ name })

  const draft = useMiscValue(`chatdraft-${id}` as const, '')
  const sent = computed(() => outgoing.get(id)?.join('\n') ?? '')
  /** The draft without what is being sent. An arrival doesn't change it, and so not the word that is being composed. */
  const text = computed({
    get: () => restOf(draft.value, sent.value),
    set: (typed) => (draft.value = [sent.value, typed].filter(Boolean).join('\n')),
  })
  const sending = computed(() => attaching.value || outgoing.has(id))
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

  whenever(
    () => hasTurnedUp(id) && !outgoing.has(id),
    () => {
      draft.value = restOf(draft.value, unconfirmed())
      unconfirmedText.value = undefined
      sendingText.failure.value = ''
    },
    { immediate: true },
  )

  /** Resolves to the last new message's id, if one was sent. What is sent meanwhile goes out after the first. */
  async function sendText() {
    if (!text.value.trim()) return undefined
    scrollToLatest()
    const earlier = outgoing.get(id)
    if (earlier) return void earlier.push(text.value)

    // A text that may have arrived is looked for by itself, without what was written after it.
    const unsure = unconfirmed()
    const isFollowed = unsure && text.value.startsWith(`${unsure}\n`)
    const texts = reactive(isFollowed ? [unsure, restOf(text.value, unsure)] : [text.value])
    let sentId: number | undefined
    outgoing.set(id, texts)
    await sendingText.run(async () => {
      // Another tab may have sent the rest meanwhile, and emptied the draft.
      for (let [first] = texts; first && draft.value.startsWith(first); [first] = texts) {
        sentId = await send(id, { message: untwem(first) })
        draft.value = restOf(draft.value, first)
        texts.shift()
        lastSeenText = text.value
        if (scope?.active) typing.resume()
        chats.fetch({ id }).catch(logFailure('Chat not refreshed'))
      }
    })
    // What could not be sent is back in the box.
    outgoing.delete(id)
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
