import { explain, isOutcomeUnknown, isRefusal } from '@/api/errors'
import { useMessagesStore } from '@/store/messages'
import { dismissAllToasts, showToast } from '@/utils/toasts'
import { useMe } from '@/composables/useMe'

/**
 * Does something to a post that another volunteer may have dealt with meanwhile. The server's reason for a
 * refusal is shown, and the post as it now is. Resolves to false when nothing is known to be done; so may a
 * step. For a step of several requests, `doneSoFar` says which of them succeeded.
 */
export function usePostAction() {
  const messages = useMessagesStore()
  const { fetchMe } = useMe()

  return async function act(
    id: number,
    step: () => Promise<unknown>,
    doneSoFar?: () => string,
  ): Promise<boolean> {
    // An earlier "That was not done" would seem to be about this action.
    dismissAllToasts()
    try {
      if ((await step()) === false) return false
      void fetchMe(['work'])
      return true
    } catch (error) {
      const done = doneSoFar?.()
      if (isOutcomeUnknown(error)) {
        const text = "The server's answer didn't arrive. Please check the post before you try again."
        showToast({
          title: 'That may have gone through',
          text: done ? `${done} ${text}` : text,
          variant: 'info',
        })
      } else if (isRefusal(error)) {
        showToast({
          title: done ? 'That was only partly done' : 'That was not done',
          text: done ? `${done} The rest was refused: ${explain(error)}` : explain(error),
          variant: 'danger',
        })
      } else throw error
      void fetchMe(['work'])
      await messages.refresh(id).catch((failure) => {
        // A post that merely can't be read stays, and so does what was typed on its card.
        if (isRefusal(failure)) messages.removeFromCache({ id })
      })
      return false
    }
  }
}
