import { usePromiseDialog } from '@/components/myposts/promise/usePromiseDialog'
import { useDialog } from '@/composables/useDialog'
import type { User } from '@/records/user'
import { useChatMessagesStore } from '@/store/chatmessages'
import { useChatAround } from '../pane/useChat'
import { useChatMessage } from './useChatMessage'

/** The dialogs with which a poster moves on the post that a message is about. */
export function usePostDialogs() {
  const store = useChatMessagesStore()
  const { chat, refmsg, otheruser } = useChatMessage()
  const around = useChatAround()
  const openPromise = usePromiseDialog(() => refmsg.value!)
  const renegeDialog = useDialog(() => import('@/components/myposts/promise/RenegeModal.vue'))
  const outcomeDialog = useDialog(() => import('@/components/myposts/outcome/OutcomeModal.vue'))

  async function showResult(dialog: Promise<unknown>) {
    const done = await dialog
    // It may have found that the post was moved on from another device.
    await store.refetch({ chatid: chat.value.id })
    return !!done
  }

  /** What tells the other member of it is the chat's newest message, and the press may have been far above. */
  async function showMessage(dialog: Promise<unknown>) {
    if (await showResult(dialog)) around?.showLatest()
  }

  const promise = () => showMessage(openPromise(otheruser?.value))
  const changeTime = () => showResult(openPromise(otheruser?.value, true))

  function unpromise() {
    const user = otheruser?.value
    return user && showMessage(renegeDialog.open({ message: refmsg.value!, user }))
  }

  function outcome(type: 'Taken' | 'Withdrawn', taker?: User) {
    const takenBy = taker && { userid: taker.id, displayname: taker.displayname, count: 1 }
    return showResult(outcomeDialog.open({ message: refmsg.value!, type, takenBy }))
  }

  return { promise, changeTime, unpromise, outcome }
}
