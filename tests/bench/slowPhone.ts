import type { Browser, Page } from '@playwright/test'

/**
 * How long `workload` takes on the slow phone that all limits refer to. Changing the workload or this number
 * changes the meaning of every limit.
 */
const REFERENCE_MS = 105

const ROUNDS = 15

/** Runs in the page: a fixed amount of script, style and layout. */
function workload() {
  const records = Array.from({ length: 8000 }, (_, id) => ({ id, title: `Chair ${(id * 7919) % 8000}` }))
  const sorted = (JSON.parse(JSON.stringify(records)) as typeof records).sort((a, b) =>
    a.title < b.title ? -1 : 1,
  )
  for (let batch = 0; batch < 10; batch++) {
    const cards = sorted.slice(batch * 40, (batch + 1) * 40).map(
      ({ title }) => `<div style="display: flex; flex-wrap: wrap; gap: 8px">
        <h2>${title}</h2><p>${`${title} in good condition. `.repeat(8)}</p><button>Yes</button><button>No</button>
      </div>`,
    )
    document.body.innerHTML = cards.join('')
    document.body.getBoundingClientRect()
  }
  document.body.replaceChildren()
}

/** The workload's best time on this machine. Processor time is used, because other programs hardly affect it. */
async function timeWorkload(browser: Browser) {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } })
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  const busyMs = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  }
  const times: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    const before = await busyMs()
    await page.evaluate(workload)
    times.push((await busyMs()) - before)
  }
  await page.close()
  return Math.min(...times)
}

async function calibrate(browser: Browser) {
  const time = await timeWorkload(browser)
  const rate = Math.max(1, REFERENCE_MS / time)
  console.log(
    `Calibration: ${time.toFixed(1)} ms here, ${REFERENCE_MS} ms on the slow phone; slowing down ${rate.toFixed(2)} times`,
  )
  return rate
}

let slowdown: Promise<number> | undefined

/** Slows a page down to the speed of the slow phone, whatever machine it runs on. */
export async function slowPhone(page: Page) {
  const rate = await (slowdown ??= calibrate(page.context().browser()!))
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate })
}
