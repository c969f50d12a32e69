import { computed } from 'vue'
import { isRefusal } from '@/api/errors'
import { useHolders } from '@/composables/useKeepMounted'
import { useLoad } from '@/composables/useLoad'
import { useMe } from '@/composables/useMe'
import { useMessagesStore } from '@/store/messages'
import { useReplyStore } from '@/store/reply'
import { isOver, posterIdOf } from '@/utils/posts'

/**
 * Fetches a post with its poster. A cached copy shows meanwhile, and stays while somebody is writing a reply to a post
 * that has gone.
 */
export function useFullPost(source: () => number | undefined) {
  const messages = useMessagesStore()
  const replies = useReplyStore()
  const { myid } = useMe()
  const writing = useHolders()

  async function fetch(id: number) {
    try {
      await messages.fetch({ id, force: true })
    } catch (error) {
      if (!writing.value || !isRefusal(error)) throw error
    }
  }

  const post = useLoad(source, fetch, { cached: (id) => messages.get(id) })
  const mine = computed(() => !!myid.value && !!post.data && posterIdOf(post.data) === myid.value)
  /** There is nothing left to reply to. Whoever has written a reply keeps it when somebody else gets the thing. */
  const unavailable = computed(
    () => !!post.data && isOver(post.data) && !mine.value && !writing.value && !replies.textFor(post.data.id),
  )

  return { post, mine, unavailable }
}
