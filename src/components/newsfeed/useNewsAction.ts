import { useFailure } from '@/composables/useFailure'
import { useOneAtATime } from '@/composables/useOneAtATime'
import { showToast } from '@/utils/toasts'

/** Runs one change at a time, for small buttons that have no room for a failure message beside them. */
export function useNewsAction() {
  const { busy, run } = useOneAtATime()
  const { failure, attempt } = useFailure()

  async function attemptOrTell(change: () => Promise<unknown>) {
    await attempt(change)
    if (failure.value) showToast({ title: 'Sorry', text: failure.value, variant: 'danger' })
  }

  return { busy, run: (change: () => Promise<unknown>) => run(() => attemptOrTell(change)) }
}
