import { isRefusal } from '@/api/errors'
import { useHolders } from '@/composables/useKeepMounted'
import { useLoad } from '@/composables/useLoad'
import { useMessagesStore } from '@/store/messages'

/**
 * Fetches a post with its poster. A cached copy shows meanwhile, and stays while somebody is writing a reply to a post
 * that has gone.
 */
export function useFullPost(source: () => number | undefined) {
  const messages = useMessagesStore()
  const writing = useHolders()

  async function fetch(id: number) {
    try {
      await messages.fetch({ id, force: true })
    } catch (error) {
      if (!writing.value || !isRefusal(error)) throw error
    }
  }

  const post = useLoad(source, fetch, { cached: (id) => messages.get(id) })
  return { post, writing }
}
