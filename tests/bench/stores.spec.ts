import { fileURLToPath } from 'node:url'
import { expect, test } from '@playwright/test'
import { runnerImport } from 'vite'
import { settings } from '../../scripts/settings'

const HELD = 10_000
const PAGE = 50

// The stores read the settings of a build, which Playwright's own loader doesn't have.
const { module } = await runnerImport<typeof import('./filledStores')>('./tests/bench/filledStores.ts', {
  mode: 'test',
  define: { __BUILD_DATE__: '""' },
  plugins: [settings()],
  resolve: { alias: { '@': fileURLToPath(new URL('../../src', import.meta.url)) } },
})

/** The median milliseconds of a call, which a pause of the machine doesn't affect. */
async function timed(call: () => unknown) {
  const times: number[] = []
  for (let round = 0; round < 41; round++) {
    const start = performance.now()
    await call()
    times.push(performance.now() - start)
  }
  return times.sort((a, b) => a - b)[20]
}

for (const [name, open] of Object.entries(module.stores)) {
  test(`${HELD} ${name} held: reading one, and adding a page of ${PAGE}`, async () => {
    const { read, add } = open()
    await add(HELD)
    const READS = 1000
    const reading = await timed(() => {
      for (let n = 1; n <= READS; n++) if (!read(n * 10)) throw new Error(`${n * 10} is missing`)
    })
    const adding = await timed(() => add(PAGE))
    console.log(
      `${HELD} ${name} held: ${((reading! / READS) * 1000).toFixed(2)} µs to read one, ${adding!.toFixed(2)} ms to add ${PAGE}`,
    )
    // Walking or copying the whole list takes many times as long.
    expect(reading! / READS).toBeLessThan(0.02)
    expect(adding).toBeLessThan(2)
  })
}
