import { promiseTimeout } from '@vueuse/core'
import { isOutcomeUnknown, isRefusal } from '@/api/errors'
import { logFailure } from '@/utils/logFailure'
import { showToast } from '@/utils/toasts'
import { storeResets } from '..'

export interface Effects<Result> {
  /** Shows the accepted change in the cache at once. Leave it out where only the server knows what to show. */
  apply?: (result: Result) => unknown
  /** Reads again what the change concerns, and drops a record that the server no longer has. */
  reread: () => Promise<unknown>
  /** `apply` shows all that there is to see, so `reread` runs only after a failure. */
  showsAll?: boolean
}

const READING_TIMEOUT_MS = 5000
const LATER_MS = [5000, 20_000, 60_000]
const SAVED = {
  title: 'Saved',
  text: 'That was saved. It will show here in a moment.',
  variant: 'success',
} as const

/** The outcome of a change is told after something is read again, but a slow network must not hold it back for long. */
export const notForLong = <Result>(reading: Result) =>
  Promise.race([reading, promiseTimeout(READING_TIMEOUT_MS).then(() => undefined)])

/** A connection that loses an answer often loses the next request, too. */
async function readLater(reread: () => Promise<unknown>) {
  const reset = storeResets.now()
  for (const delay of LATER_MS) {
    await promiseTimeout(delay)
    if (storeResets.isStale(reset)) return
    try {
      return await reread()
    } catch (error) {
      logFailure('Still not read again after a change')(error)
    }
  }
}

/**
 * The way in which stores change something on the server: whatever happens to the request, the cache then shows
 * the truth. An accepted change succeeds even if the refresh after it fails. After a refusal or a lost answer the
 * record is read again before the error is passed on, so that nobody repeats what is done. If it can't be read, it
 * is tried again a little later.
 *
 *     await sendChange(this.$api.message.hold(id), { reread: () => this.reread(id) })
 */
export async function sendChange<Result>(
  request: Promise<Result>,
  { apply, reread, showsAll }: Effects<Result>,
): Promise<Result> {
  const showTruth = (onFailure?: () => void) => {
    const read = reread().catch(() => {
      onFailure?.()
      void readLater(reread)
    })
    return notForLong(read)
  }

  let result: Result
  try {
    result = await request
  } catch (error) {
    if (isRefusal(error) || isOutcomeUnknown(error)) await showTruth()
    throw error
  }
  apply?.(result)
  // People would enter again what they can't see.
  if (!showsAll) await showTruth(() => apply || showToast(SAVED))
  return result
}
