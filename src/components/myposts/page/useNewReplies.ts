import { watch } from 'vue'
import { useChatsStore } from '@/store/chats'

/** Calls `read` when the header counts more unread chat messages, since some of them may be replies to one's posts. */
export function useNewReplies(read: () => unknown) {
  const chats = useChatsStore()
  watch(
    () => chats.unseenCount,
    // The first count only catches up with the chats that were listed beside the posts.
    (now, before) => now > before && (before || chats.unlistedCount >= 0) && read(),
  )
}
