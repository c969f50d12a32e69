import { logFailure } from '@/utils/logFailure'
import { dismissFailuresOf, dismissReadToasts } from '@/utils/toasts'
import { showError } from './showError'
import { runChange } from './useChange'
import { useMe } from './useMe'

/**
 * Runs a moderator's decision and then refreshes the work counts. Resolves to false when nothing is known to be done;
 * the reason is then in a toast, with the record's name. For a decision of several requests, `doneSoFar` says which of
 * them succeeded.
 */
export function useModeratorAction(nameOf?: () => string | null | undefined) {
  const { fetchMe } = useMe()

  return async function act(step: () => Promise<unknown>, doneSoFar?: () => string): Promise<boolean> {
    dismissReadToasts()
    const name = nameOf?.()
    try {
      const done = (await runChange(step)) !== false
      if (done && name) dismissFailuresOf(name)
      return done
    } catch (error) {
      if (!showError(error, doneSoFar?.(), name)) throw error
      return false
    } finally {
      // Also after a failure: a colleague may have been faster, or the change may have been made.
      fetchMe(['work']).catch(logFailure('Work counts not refreshed'))
    }
  }
}
