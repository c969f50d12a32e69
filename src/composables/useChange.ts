import { refAutoReset } from '@vueuse/core'
import { ref } from 'vue'
import { explain, SupersededError } from '@/api/errors'
import { useAuthStore } from '@/store/auth'
import { logFailure } from '@/utils/logFailure'
import { dismissReadToasts } from '@/utils/toasts'
import { askToSignIn, showError } from './showError'
import { useIsSeen } from './useShown'

const TICK_SHOWN_FOR = 2000
/** Stands beside the control after a new sign-in, where a change that was made would look the same. */
const SIGNED_OUT = 'You had been signed out, so this was not done. Please try again.'

let underWay = 0
/** Whether a reload could end a change before all of it is sent. */
export const isChangeUnderWay = () => underWay > 0

/** Runs a change. Until it is done, the browser asks before a reload. */
export async function runChange<Result>(step: () => Result): Promise<Awaited<Result>> {
  underWay++
  try {
    return await step()
  } finally {
    underWay--
  }
}

interface Options {
  /** Gives the text for a failure, where `explain` is not enough. */
  describeFailure?: (error: unknown) => string
  /** A failure shows in a toast, for a control that has no place for it. */
  toast?: boolean
  /** What the change is about, for a toast that comes after its screen was left. */
  name?: () => string | undefined
}

/**
 * Runs the changes of a form, a card or a control, one at a time: while one runs, another does nothing. `failure` is
 * the reason of the last one that failed, for a `FailureLine` beside the control.
 */
export function useChange({ describeFailure = explain, toast, name }: Options = {}) {
  const busy = ref(false)
  const saved = refAutoReset(false, TICK_SHOWN_FOR)
  const failure = ref('')
  // Somebody who has gone on to another page would not see the reason beside the control.
  const isSeen = useIsSeen()

  /** Resolves to whether the step succeeded. A step that resolves to false has done nothing. */
  async function run(step: () => unknown): Promise<boolean> {
    if (busy.value) return false
    busy.value = true
    saved.value = false
    failure.value = ''
    dismissReadToasts()
    const sentBy = useAuthStore().user?.id
    try {
      saved.value = (await runChange(step)) !== false
    } catch (error) {
      logFailure('Change failed')(error)
      if (askToSignIn(error, sentBy)) {
        if (!toast) failure.value = SIGNED_OUT
        return false
      }
      if (!toast && !(error instanceof SupersededError)) failure.value = describeFailure(error)
      if ((toast || !isSeen()) && !showError(error, '', name?.())) throw error
    } finally {
      busy.value = false
    }
    return saved.value
  }

  return { busy, saved, failure, run }
}
