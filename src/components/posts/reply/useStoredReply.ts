import { watch } from 'vue'
import { explain, SupersededError } from '@/api/errors'
import { useMe } from '@/composables/useMe'
import { showToast } from '@/utils/toasts'
import { useReplyToPost } from './useReplyToPost'

/** Sends a reply that is still stored when a member's page opens or somebody signs in on it. */
export function useStoredReply() {
  const { loggedIn } = useMe()
  const { replyToPost } = useReplyToPost()

  async function send() {
    try {
      await replyToPost()
    } catch (error) {
      if (error instanceof SupersededError) return
      showToast({
        title: 'Your reply',
        text: explain(error, "We couldn't send your reply."),
        variant: 'danger',
      })
    }
  }

  watch(loggedIn, () => loggedIn.value && send(), { immediate: true })
}
