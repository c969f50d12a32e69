import { reasonOf } from '@/api/errors'
import { resting } from './useDoubleTapGuard'
import { useMe } from './useMe'
import { showToast } from '@/utils/toasts'

/**
 * Runs a moderator's decision and then refreshes the work counts. Resolves to false when nothing was done: the
 * server refused, which is shown with its reason, or the card has only just moved under the finger.
 */
export function useModeratorAction() {
  const { fetchMe } = useMe()

  return async function act(step: () => Promise<unknown>): Promise<boolean> {
    if (resting.value) return false
    try {
      if ((await step()) === false) return false
    } catch (error) {
      const reason = reasonOf(error)
      if (!reason) throw error
      showToast({ title: 'That was not done', text: reason, variant: 'danger' })
      return false
    }
    void fetchMe(['work'])
    return true
  }
}
