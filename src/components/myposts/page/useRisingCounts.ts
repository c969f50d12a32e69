import { watch } from 'vue'
import { useMe } from '@/composables/useMe'
import { useChatsStore } from '@/store/chats'

/**
 * Calls `read` when one of the header's counts rises: an unread chat message may be a reply to one's posts, and a post is
 * open once a volunteer has approved it.
 */
export function useRisingCounts(read: () => unknown) {
  const chats = useChatsStore()
  const { me } = useMe()
  watch(
    () => chats.unseenCount,
    // The first count only catches up with the chats that were listed beside the posts.
    (now, before) => now > before && (before || chats.unlistedCount >= 0) && read(),
  )
  watch(
    () => me.value?.openposts,
    (now = 0, before = now) => now > before && read(),
  )
}
