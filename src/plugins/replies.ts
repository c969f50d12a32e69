import { until, useDocumentVisibility, useEventListener } from '@vueuse/core'
import type { Api } from '@/api'
import { isNetworkError, reasonOf, SupersededError } from '@/api/errors'
import type { Reply } from '@/phone'
import { useMiscStore } from '@/store/misc'
import { untwem } from '@/utils/emoji'
import { showToast } from '@/utils/toasts'

// Kept with the person's choices: it survives a restart, and goes when they sign out.
const WAITING = 'replies'
const DRAFT = 'chatdraft'

/**
 * Sends what people type into notifications, in their order. Without a network a reply waits for the next
 * one; what the server refuses becomes the draft of its chat.
 */
export function createReplies(api: Api) {
  const misc = useMiscStore()
  const visibility = useDocumentVisibility()
  const waiting = () => misc.get(WAITING) ?? []
  let last = Promise.resolve()

  // A reply is typed without opening the app, so its result is shown when the app is next visible.
  async function tell(title: string, text: string) {
    await until(visibility).toBe('visible')
    showToast({ title, text, variant: 'danger' })
  }

  async function sendNext(): Promise<void> {
    const [reply] = waiting()
    if (!reply) return
    const { chatid, message } = reply
    try {
      await api.chat.send({ roomid: chatid, message: untwem(message) })
    } catch (error) {
      if (error instanceof SupersededError) return
      if (isNetworkError(error)) {
        return void tell('Your reply is not sent yet', `"${message}" goes out when you are online again.`)
      }
      if (!misc.get(DRAFT)?.message) misc.set({ key: DRAFT, value: { id: chatid, message } })
      void tell('Your reply was not sent', `"${message}" - ${reasonOf(error) ?? 'Please try again.'}`)
    }
    misc.set({ key: WAITING, value: waiting().slice(1) })
    return sendNext()
  }

  const sendAll = () => (last = last.then(sendNext))

  useEventListener('online', sendAll)
  void sendAll()

  return (reply: Reply) => {
    misc.set({ key: WAITING, value: [...waiting(), reply] })
    return sendAll()
  }
}
