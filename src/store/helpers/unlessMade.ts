import { isOutcomeUnknown, isRefusal } from '@/api/errors'

/**
 * Waits for a change. One that fails still counts if the server shows it: its answer was lost, or an earlier try had
 * made it. `isMade` is told whether the answer was lost. Only then can it take a record that has left a list for this
 * change's doing; after a refusal it was probably a colleague's.
 *
 *     await unlessMade(sendChange(…), () => !this.list[id]?.bouncing)
 */
export async function unlessMade(
  change: Promise<unknown>,
  isMade: (isLost: boolean) => boolean | Promise<boolean>,
) {
  try {
    await change
  } catch (error) {
    const isLost = isOutcomeUnknown(error)
    if (!isLost && !isRefusal(error)) throw error
    if (!(await Promise.resolve(isMade(isLost)).catch(() => false))) throw error
  }
}
