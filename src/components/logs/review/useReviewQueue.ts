import { watch } from 'vue'
import { useConfirm } from '@/composables/useConfirm'
import { useModeratorAction } from '@/composables/useModeratorAction'
import { usePagedList } from '@/composables/usePagedList'
import { useAuthStore } from '@/store/auth'
import { useChatMessagesStore } from '@/store/chatmessages'
import { unlessMade } from '@/store/helpers/unlessMade'
import { logFailure } from '@/utils/logFailure'
import { plural } from '@/utils/plural'

const PAGE_SIZE = 5

/** The chat messages that wait for a moderator, newest first. */
export function useReviewQueue() {
  const auth = useAuthStore()
  const store = useChatMessagesStore()
  const { confirm } = useConfirm()
  const act = useModeratorAction()

  const list = usePagedList({
    fetch: store.fetchQueue,
    get: store.getReviewItem,
    count: () => (auth.work.chatreview ?? 0) + (auth.work.chatreviewother ?? 0),
    limit: PAGE_SIZE,
  })

  // This count changes when a colleague holds or releases a message. What colleagues have decided leaves when it is read.
  watch(
    () => auth.work.chatreviewother,
    (_, before) =>
      before !== undefined &&
      list.records.length &&
      store.refetchQueue().catch(logFailure('Queue not refreshed')),
  )

  function isFree(id: number) {
    const item = store.getReviewItem(id)
    return !!item && !item.held
  }

  /** Rejects what is listed at the press, except for messages that somebody holds. */
  async function deleteAll() {
    const ids = list.records.map(({ id }) => id).filter(isFree)
    if (!(await confirm({ title: 'Delete all chat messages?', danger: true }))) return false
    let deleted = 0
    async function reject(id: number) {
      await unlessMade(store.reject({ id, chatid: null }), (isLost) => isLost && !store.getReviewItem(id))
      deleted++
    }
    return act(
      async () => {
        const rejections = ids.filter(isFree).map(reject)
        // A failure is reported only after every request has been answered.
        await Promise.allSettled(rejections)
        await Promise.all(rejections)
      },
      () => (deleted ? `${deleted} of ${plural(ids.length, 'message')} were deleted.` : ''),
    )
  }

  return { list, deleteAll }
}
