import { isNetworkError, reasonOf } from '@/api/errors'
import { useMessagesStore } from '@/store/messages'
import { showToast } from '@/utils/toasts'
import { useMe } from '@/composables/useMe'

/**
 * Does something to a post that another volunteer may have dealt with meanwhile. The server's reason for a
 * refusal is shown, and the post as it now is. Resolves to false when nothing was done; a step that resolves
 * to false has done nothing either. For a step of several requests, `doneSoFar` says which of them succeeded.
 */
export function usePostAction() {
  const messages = useMessagesStore()
  const { fetchMe } = useMe()

  return async function act(
    id: number,
    step: () => Promise<unknown>,
    doneSoFar?: () => string,
  ): Promise<boolean> {
    try {
      if ((await step()) === false) return false
      void fetchMe(['work'])
      return true
    } catch (error) {
      const reason = reasonOf(error)
      if (!reason) throw error
      const done = doneSoFar?.()
      showToast({
        title: done ? 'That was only partly done' : 'That was not done',
        text: done ? `${done} The rest was refused: ${reason}` : reason,
        variant: 'danger',
      })
      await messages.refresh(id).catch((failure) => {
        // After a network failure the post stays, and so does what was typed on its card.
        if (!isNetworkError(failure)) messages.removeFromCache({ id })
      })
      return false
    }
  }
}
