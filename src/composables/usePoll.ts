import { onScopeDispose } from 'vue'
import { logFailure } from '@/utils/logFailure'

/**
 * Runs a step repeatedly, with a pause after each run, until the component unmounts. Failures don't stop it.
 * Returns a function that runs the next step at once.
 */
export function usePoll(step: () => Promise<unknown>, pause: number) {
  let timer: ReturnType<typeof setTimeout>
  let over = false

  async function attempt() {
    clearTimeout(timer)
    try {
      await step()
    } catch (error) {
      logFailure('Poll failed')(error)
    }
    clearTimeout(timer)
    if (!over) timer = setTimeout(attempt, pause)
  }

  void attempt()
  onScopeDispose(() => {
    over = true
    clearTimeout(timer)
  })
  return attempt
}
