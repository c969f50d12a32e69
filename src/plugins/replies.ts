import { until, useDocumentVisibility, useEventListener, useTimeoutFn } from '@vueuse/core'
import { computed, watch } from 'vue'
import { isNetworkError, isRefusal, MaintenanceError, reasonOf, SupersededError } from '@/api/errors'
import { useSendMessage } from '@/components/chat/useSendMessage'
import type { Reply } from '@/phone'
import { useAuthStore } from '@/store/auth'
import { useMiscStore, type WaitingReply } from '@/store/misc'
import { untwem } from '@/utils/emoji'
import { showToast } from '@/utils/toasts'

// Kept with the person's choices: it survives a restart, and goes when they sign out.
const WAITING = 'replies'

const RETRY_DELAY = 30_000

/**
 * Sends what people type into notifications, in their order. Without a network a reply waits and is tried
 * again; what the server refuses becomes the draft of its chat.
 */
export function createReplies() {
  const auth = useAuthStore()
  const misc = useMiscStore()
  const visibility = useDocumentVisibility()
  const waiting = () => misc.get(WAITING) ?? []
  let last = Promise.resolve()
  let announced: string | undefined

  // A reply is typed without opening the app, so its result is shown when the app is next visible.
  async function tell(title: string, text: string) {
    await until(visibility).toBe('visible')
    showToast({ title, text, variant: 'danger' })
  }

  const replaceFirst = (...replies: WaitingReply[]) =>
    misc.set({ key: WAITING, value: [...replies, ...waiting().slice(1)] })

  const unconfirmed = computed({
    get: () => waiting()[0]?.attempt,
    set(attempt) {
      const [first] = waiting()
      if (first) replaceFirst({ ...first, attempt })
    },
  })
  const { send } = useSendMessage(unconfirmed)

  function tryLater(message: string) {
    retry.start()
    if (announced === message) return
    announced = message
    if (unconfirmed.value) {
      void tell(
        'Your reply may have gone through',
        `We will check, and send "${message}" again if it has not.`,
      )
    } else void tell('Your reply is not sent yet', `"${message}" goes out when you are online again.`)
  }

  async function sendNext(): Promise<void> {
    const [reply] = waiting()
    if (!reply || auth.expiredId) return
    const { chatid, message } = reply
    try {
      await send(chatid, { message: untwem(message) })
    } catch (error) {
      if (error instanceof SupersededError || auth.expiredId || !waiting().length) return
      const isTemporary = isNetworkError(error) || error instanceof MaintenanceError
      if (isTemporary || (unconfirmed.value && !isRefusal(error))) return tryLater(message)
      const key = `chatdraft-${chatid}` as const
      misc.set({ key, value: [misc.get(key), message].filter(Boolean).join('\n') })
      void tell('Your reply was not sent', `"${message}" - ${reasonOf(error) ?? 'Please try again.'}`)
    }
    announced = undefined
    replaceFirst()
    return sendNext()
  }

  const sendAll = () => (last = last.then(sendNext))
  const retry = useTimeoutFn(sendAll, RETRY_DELAY, { immediate: false })

  useEventListener('online', sendAll)
  watch([visibility, () => auth.expiredId], sendAll)
  void sendAll()

  return (reply: Reply) => {
    misc.set({ key: WAITING, value: [...waiting(), reply] })
    return sendAll()
  }
}
