import { expect, signIn, test } from '../app'

const LIMIT = 1000

declare global {
  interface Window {
    /** When the menu first opened, in milliseconds since the start. */
    menuOpened?: number
  }
}

/** Presses the menu's button as soon as there is one, until the menu opens. */
function pressMenu() {
  const button = document.querySelector<HTMLButtonElement>('[aria-controls="console-menu"]')
  if (button?.ariaExpanded === 'true') window.menuOpened = performance.now()
  else {
    button?.click()
    requestAnimationFrame(pressMenu)
  }
}

test('warm start on a phone: the menu can be pressed', async ({ context, page }) => {
  test.slow()
  await signIn(page)
  await page.close()

  const times: number[] = []
  for (let start = 0; start < 5; start++) {
    const again = await context.newPage()
    await again.addInitScript(`requestAnimationFrame(${pressMenu})`)
    const devtools = await context.newCDPSession(again)
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    await again.goto('/', { waitUntil: 'commit' })
    await again.waitForFunction(() => window.menuOpened)
    times.push(await again.evaluate(() => window.menuOpened!))
    await again.close()
  }
  // Whatever else the machine does only adds to a start.
  const quickest = Math.round(Math.min(...times))
  console.log(
    `Warm start, processor slowed four times: the menu opens after ${quickest} ms, limit ${LIMIT} ms`,
  )
  expect(quickest).toBeLessThan(LIMIT)
})
