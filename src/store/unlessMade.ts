import { isOutcomeUnknown } from '@/api/errors'

/**
 * Waits for a change. One that fails still succeeds if the server shows it: the answer was lost, or an earlier try had
 * made it. `isMade` is told whether the server may have made it just now. Where it only sees that something is gone, it
 * must count that for such a failure alone, since a refusal means that somebody else has decided.
 */
export async function unlessMade(
  change: Promise<unknown>,
  isMade: (isOutcomeUnknown: boolean) => boolean | Promise<boolean>,
) {
  try {
    await change
  } catch (error) {
    if (!(await Promise.resolve(isMade(isOutcomeUnknown(error))).catch(() => false))) throw error
  }
}
