import { promiseTimeout } from '@vueuse/core'
import { isOutcomeUnknown, isRefusal } from '@/api/errors'
import { logFailure } from '@/utils/logFailure'
import { showToast } from '@/utils/toasts'
import { storeResets } from '.'

interface Effects<Result> {
  /** Shows the accepted change in the cache at once. Leave it out where only the server knows what to show. */
  apply?: (result: Result) => unknown
  /** Reads again what the change concerns, and drops a record that the server no longer has. */
  reread: () => Promise<unknown>
  /** `apply` shows all that there is to see, so `reread` runs only after a failure. */
  isComplete?: boolean
}

// The reason of a failure is shown after the record, but a slow network must not hold it back for long.
const REREAD_TIMEOUT_MS = 5000
const LATER_MS = [5000, 20_000, 60_000]

/** For what was saved but can't be shown yet: people would enter it again. */
async function readLater(reread: () => Promise<unknown>) {
  showToast({ title: 'Saved', text: 'That was saved. It will show here in a moment.', variant: 'success' })
  const reset = storeResets.now()
  for (const delay of LATER_MS) {
    await promiseTimeout(delay)
    if (storeResets.isStale(reset)) return
    try {
      return await reread()
    } catch (error) {
      logFailure('Saved change still not shown')(error)
    }
  }
}

/**
 * The way in which stores change something on the server: whatever happens to the request, the cache then shows
 * the truth. An accepted change succeeds even if the refresh after it fails. After a refusal or a lost answer the
 * record is read again before the error is passed on, so that nobody repeats what is done.
 *
 *     await sendChange(this.$api.message.hold(id), { reread: () => this.reread(id) })
 */
export async function sendChange<Result>(
  request: Promise<Result>,
  { apply, reread, isComplete }: Effects<Result>,
): Promise<Result> {
  let result: Result
  try {
    result = await request
  } catch (error) {
    if (isRefusal(error) || isOutcomeUnknown(error)) {
      const read = reread().catch(logFailure('Not read again after a failed change'))
      await Promise.race([read, promiseTimeout(REREAD_TIMEOUT_MS)])
    }
    throw error
  }
  apply?.(result)
  if (isComplete) return result
  try {
    await reread()
  } catch (error) {
    logFailure('Change not shown yet')(error)
    if (!apply) void readLater(reread)
  }
  return result
}
