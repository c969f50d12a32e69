/** Runs steps, a limited number at a time. After a failure it starts no more, and rejects once the rest have ended. */
export async function runPooled(steps: (() => Promise<unknown>)[], atOnce: number) {
  const waiting = [...steps]
  const failures: unknown[] = []

  async function work() {
    while (waiting.length && !failures.length) await waiting.shift()!().catch((error) => failures.push(error))
  }

  await Promise.all(Array.from({ length: atOnce }, work))
  if (failures.length) throw failures[0]
}
