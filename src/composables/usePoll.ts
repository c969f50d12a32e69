import { onScopeDispose } from 'vue'
import { logFailure } from '@/utils/logFailure'

/**
 * Does something again and again, each time a while after the last one ended. A failure is passed over: the
 * next attempt follows all the same. Ends with the screen that started it. What it returns takes the next step
 * at once.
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
