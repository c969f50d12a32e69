import { onScopeDispose, watch } from 'vue'
import { logFailure } from '@/utils/logFailure'
import { useShown } from './useShown'

/**
 * Runs a step repeatedly, with a pause after each run, while the component's page is on show. Failures don't stop it.
 * Returns a function that runs the next step at once.
 */
export function usePoll(step: () => Promise<unknown>, pause: number) {
  const shown = useShown()
  let timer: ReturnType<typeof setTimeout>
  let over = false

  async function attempt() {
    clearTimeout(timer)
    if (!shown.value) return
    try {
      await step()
    } catch (error) {
      logFailure('Poll failed')(error)
    }
    clearTimeout(timer)
    if (!over) timer = setTimeout(attempt, pause)
  }

  void attempt()
  watch(shown, attempt)
  onScopeDispose(() => {
    over = true
    clearTimeout(timer)
  })
  return attempt
}
