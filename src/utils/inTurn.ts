import { promiseTimeout } from '@vueuse/core'

/** How long it takes at most until a tab shows what another has just changed. */
const NEWS_MS = 2000

/**
 * Runs a step once no other tab is running one of the same name. After a wait, the other's changes are known here. Those
 * of one that has ended just before may not be.
 */
export async function inTurn<Result>(name: string, step: () => Promise<Result>): Promise<Result> {
  const { locks } = navigator
  if (!locks) return step()
  const first = await locks.request(
    name,
    { ifAvailable: true },
    async (lock) => lock && { result: await step() },
  )
  if (first) return first.result
  return locks.request(name, async () => {
    await promiseTimeout(NEWS_MS)
    return step()
  })
}
