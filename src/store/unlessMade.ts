import { isOutcomeUnknown } from '@/api/errors'

/** Waits for a change. One whose answer was lost fails only if the server doesn't show it. */
export async function unlessMade(change: Promise<unknown>, isMade: () => Promise<boolean>) {
  try {
    await change
  } catch (error) {
    if (!isOutcomeUnknown(error) || !(await isMade().catch(() => false))) throw error
  }
}
