import { useFailure } from '@/composables/useFailure'
import { useMe } from '@/composables/useMe'
import { refreshAfterChange } from '@/store/cache'

/** Sends a card's decision, keeps the reason if it fails, and refreshes the menu's counts. */
export function useDecision() {
  const { fetchMe } = useMe()
  const { failure, attempt } = useFailure()

  async function decide(send: () => Promise<unknown>) {
    const accepted = await attempt(send)
    // Also after a failure, since some of several requests may have gone through.
    void refreshAfterChange(fetchMe(['work'], true))
    return accepted
  }

  return { failure, decide }
}
