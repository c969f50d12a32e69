import { useDocumentVisibility } from '@vueuse/core'
import { provide, watch } from 'vue'
import { useConfirm } from '@/composables/useConfirm'
import { KEEP_MOUNTED } from '@/composables/useKeepMounted'
import { usePagedList } from '@/composables/usePagedList'
import { useAuthStore } from '@/store/auth'
import { useChatMessagesStore } from '@/store/chatmessages'
import { logFailure } from '@/utils/logFailure'
import { useReviewAction } from './useReviewAction'

const PAGE_SIZE = 5

/** The chat messages that wait for a moderator, newest first. */
export function useReviewQueue() {
  const auth = useAuthStore()
  const store = useChatMessagesStore()
  const { confirm } = useConfirm()
  const act = useReviewAction()

  const list = usePagedList({
    fetch: store.fetchQueue,
    get: store.getReviewItem,
    count: () => (auth.work.chatreview ?? 0) + (auth.work.chatreviewother ?? 0),
    limit: PAGE_SIZE,
  })

  const refetch = (dropDecided: boolean) =>
    store.refetchQueue({ dropDecided }).catch(logFailure('Queue not refreshed'))

  // This count changes when a colleague holds or releases a message.
  watch(
    () => auth.work.chatreviewother,
    (_, before) => before !== undefined && list.records.length && refetch(false),
  )

  // What colleagues have decided leaves only after a break, and not while one of the cards has a dialog open.
  const inUse = new Set<symbol>()
  provide(KEEP_MOUNTED, inUse)
  watch(useDocumentVisibility(), (visibility) => visibility === 'visible' && refetch(!inUse.size))

  function isFree(id: number) {
    const item = store.getReviewItem(id)
    return !!item && !item.held
  }

  /** Rejects what is listed at the press, except for messages that somebody holds. */
  async function deleteAll() {
    const ids = list.records.map(({ id }) => id).filter(isFree)
    if (!(await confirm({ title: 'Delete all chat messages?', danger: true }))) return false
    return act(async () => {
      const rejections = ids.filter(isFree).map((id) => store.reject({ id, chatid: null }))
      // A failure is reported only after every request has been answered.
      await Promise.allSettled(rejections)
      await Promise.all(rejections)
    })
  }

  return { list, deleteAll }
}
