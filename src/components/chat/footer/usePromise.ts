import type { Dayjs } from 'dayjs'
import { shallowRef } from 'vue'
import { useDialog } from '@/composables/useDialog'
import { useMe } from '@/composables/useMe'
import type { Message } from '@/records/message'
import { useChatMessagesStore } from '@/store/chatmessages'
import { useMessagesStore } from '@/store/messages'
import { ISO_DAY } from '@/utils/dates'
import { useOpenChat } from '../pane/useChat'

const MAX_OFFERS = 100

/** Promises one of one's open offers to the other member of the open chat. */
export function usePromise() {
  const messages = useMessagesStore()
  const { myid } = useMe()
  const store = useChatMessagesStore()
  const { id: chatid, chatmessages, otheruser, showLatest } = useOpenChat()
  const dialog = useDialog(() => import('@/components/myposts/promise/PromiseModal.vue'))

  // One is chosen when they arrive. What is written while the dialog is open doesn't change it.
  const ouroffers = shallowRef<{ messages: Message[] | null; selectedMessage?: number }>({ messages: null })

  /** Of the offers that are still free, the one that was talked about last. */
  function likelyOffer(offers: Message[]) {
    const free = offers.filter(({ promised, outcomes }) => !promised && !outcomes?.length)
    return chatmessages.value.findLast(({ refmsg }) => free.some(({ id }) => id === refmsg?.id))?.refmsg?.id
  }

  async function loadOffers() {
    ouroffers.value = { messages: null }
    try {
      const page = await messages.fetchMessages({
        fromuser: myid.value,
        types: ['Offer'],
        hasoutcome: false,
        limit: MAX_OFFERS,
        collection: 'AllUser',
      })
      const offers = page.records.filter(({ isdraft }) => !isdraft)
      ouroffers.value = { messages: offers, selectedMessage: likelyOffer(offers) }
    } catch (error) {
      dialog.close()
      throw error
    }
  }

  async function promise(date?: Dayjs) {
    if (!otheruser.value || dialog.isOpen.value) return
    const users = [otheruser.value]
    const id = ['chat', chatid, date?.format(ISO_DAY)].join('-')
    const choices = () => ({ id, ...ouroffers.value, users, date })
    const [, promised] = await Promise.all([loadOffers(), dialog.open(choices)])
    if (!promised) return
    await store.refetch({ chatid })
    showLatest()
  }

  return { promise, isPromising: dialog.isOpen }
}
