import { useLoad } from '@/composables/useLoad'
import { useMessagesStore } from '@/store/messages'

/** Fetches a post with its poster. A cached copy shows meanwhile. */
export function useFullPost(source: () => number | undefined) {
  const messages = useMessagesStore()
  return useLoad(source, (id) => messages.fetch({ id, force: true }), { cached: (id) => messages.get(id) })
}
