import { onScopeDispose, watch } from 'vue'
import { schedulePoll } from '@/store/helpers/schedulePoll'
import { logFailure } from '@/utils/logFailure'
import { useShown } from './useShown'

/**
 * Runs a step repeatedly, with a pause after each run, while the component's page is on show. After a failure the pause is
 * longer. Returns a function that runs the next step at once. With `later`, the first run comes only after a pause.
 */
export function usePoll(step: () => Promise<unknown>, pause: number, { later = false } = {}) {
  const shown = useShown()
  let cancel = () => {}
  let failures = 0
  let over = false

  function wait() {
    cancel()
    if (!over && shown.value) cancel = schedulePoll(attempt, pause, failures)
  }

  async function attempt() {
    cancel()
    if (!shown.value) return
    try {
      await step()
      failures = 0
    } catch (error) {
      failures++
      logFailure('Poll failed')(error)
    }
    wait()
  }

  const start = later ? wait : attempt
  void start()
  watch(shown, start)
  onScopeDispose(() => {
    over = true
    cancel()
  })
  return attempt
}
