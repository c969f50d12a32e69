import { whenever } from '@vueuse/core'
import { ref, watch } from 'vue'
import { useMe } from '@/composables/useMe'
import { usePagedList } from '@/composables/usePagedList'
import { useMessagesStore } from '@/store/messages'
import { logFailure } from '@/utils/logFailure'
import { isOpen } from '../postState'
import { useRisingCounts } from './useRisingCounts'

// The first page is small so that it shows soon. The order and the counts need all the others too.
const LATER_PAGE_SIZE = 100
const MOST_EXPANDED = 5

/** Loads all of the member's posts, one page after the other. */
export function useMyPosts() {
  const messages = useMessagesStore()
  const { myid, loggedIn } = useMe()
  const started = Date.now()
  /** There are so few open posts that their cards start expanded. */
  const expand = ref(false)

  const list = usePagedList({
    fetch: ({ context, limit }) =>
      messages.fetchMessages({
        collection: 'AllUser',
        summary: true,
        types: ['Offer', 'Wanted'],
        fromuser: myid.value,
        context,
        limit: context ? LATER_PAGE_SIZE : limit,
      }),
    get: messages.get,
    limit: 15,
  })

  function finish() {
    expand.value = list.records.filter(isOpen).length <= MOST_EXPANDED
    // Posts that were deleted elsewhere must not cause a warning of duplicates.
    for (const { id, mine, addedToStore = 0 } of messages.getAll) {
      if (mine && addedToStore < started) messages.removeFromCache({ id })
    }
  }

  watch(
    () => list.version,
    () => (list.ended ? finish() : list.loadMore()),
    { immediate: true },
  )
  useRisingCounts(() => list.refresh().catch(logFailure('New replies not read')))
  watch(loggedIn, () => loggedIn.value && list.failure && list.restart())
  // They are one's own, and the lists of each type have no button for them.
  whenever(
    () => list.newCount,
    () => list.showNew(),
  )

  return { list, expand }
}
