import { until, useDocumentVisibility, useEventListener, useTimeoutFn } from '@vueuse/core'
import { watch } from 'vue'
import type { Api } from '@/api'
import { isNetworkError, isOutcomeUnknown, MaintenanceError, reasonOf, SupersededError } from '@/api/errors'
import type { Reply } from '@/phone'
import { useAuthStore } from '@/store/auth'
import { useMiscStore, type WaitingReply } from '@/store/misc'
import { untwem } from '@/utils/emoji'
import { showToast } from '@/utils/toasts'

// Kept with the person's choices: it survives a restart, and goes when they sign out.
const WAITING = 'replies'

const RETRY_DELAY = 30_000
// How far the phone's clock may be ahead of the server's.
const CLOCK_TOLERANCE = 2 * 60_000
const RECENT_MESSAGES = 20

const isTemporary = (error: unknown) =>
  isNetworkError(error) || isOutcomeUnknown(error) || error instanceof MaintenanceError

/**
 * Sends what people type into notifications, in their order. Without a network a reply waits and is tried
 * again; what the server refuses becomes the draft of its chat.
 */
export function createReplies(api: Api) {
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

  /** An attempt whose answer was lost may have arrived, which the chat itself shows. */
  async function hasArrived({ chatid, message, triedAt }: WaitingReply) {
    if (!triedAt) return false
    const { chatmessages } = await api.chat.fetch(chatid, { limit: RECENT_MESSAGES })
    return chatmessages.some(
      (sent) =>
        sent.userid === auth.user?.id &&
        sent.message === untwem(message) &&
        Date.parse(sent.date) > triedAt - CLOCK_TOLERANCE,
    )
  }

  async function send(reply: WaitingReply) {
    // Noted beforehand, since the phone may end the app before the answer comes.
    replaceFirst({ triedAt: Date.now(), ...reply })
    await api.chat.send({ roomid: reply.chatid, message: untwem(reply.message) })
  }

  function tryLater(message: string, error: unknown) {
    retry.start()
    if (announced === message) return
    announced = message
    if (isOutcomeUnknown(error)) {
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
      if (!(await hasArrived(reply))) await send(reply)
    } catch (error) {
      if (error instanceof SupersededError || auth.expiredId || !waiting().length) return
      if (isTemporary(error)) return tryLater(message, error)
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
