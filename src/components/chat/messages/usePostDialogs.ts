import { usePromiseDialog } from '@/components/myposts/promise/usePromiseDialog'
import { useDialog } from '@/composables/useDialog'
import type { User } from '@/records/user'
import { useChatMessagesStore } from '@/store/chatmessages'
import { useChatMessage } from './useChatMessage'

/** The dialogs with which a poster moves on the post that a message is about. */
export function usePostDialogs() {
  const store = useChatMessagesStore()
  const { chat, refmsg, otheruser } = useChatMessage()
  const openPromise = usePromiseDialog(() => refmsg.value!)
  const renegeDialog = useDialog(() => import('@/components/myposts/promise/RenegeModal.vue'))
  const outcomeDialog = useDialog(() => import('@/components/myposts/outcome/OutcomeModal.vue'))

  async function showResult(dialog: Promise<unknown>) {
    await dialog
    // It may have found that the post was moved on from another device.
    await store.refetch({ chatid: chat.value.id })
  }

  const promise = () => showResult(openPromise(otheruser?.value))

  function unpromise() {
    const user = otheruser?.value
    return user && showResult(renegeDialog.open({ message: refmsg.value!, user }))
  }

  function outcome(type: 'Taken' | 'Withdrawn', taker?: User) {
    const takenBy = taker && { userid: taker.id, displayname: taker.displayname, count: 1 }
    return showResult(outcomeDialog.open({ message: refmsg.value!, type, takenBy }))
  }

  return { promise, unpromise, outcome }
}
