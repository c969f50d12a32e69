/*
 * Measures how soon the menu opens on a warm start, and what an idle minute costs in a large
 * network. The first test signs in once and then opens fresh pages in the same context, each
 * pressing the button by itself; the second counts bytes and long tasks while nobody touches the
 * page.
 */
import { signIn, signInThroughDialog, test } from '../helpers/app'
import { report, requestsDuring, SCALE } from './measure'
import { slowPhone } from './slowPhone'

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
    // Without a button yet, the click is skipped and the next frame looks again. A button that
    // does not react at once is clicked again.
    button?.click()
    requestAnimationFrame(pressMenu)
  }
}

test('warm start on a phone: the menu can be pressed', async ({ context, page }) => {
  test.slow()
  await signInThroughDialog(page)
  await page.close()

  const times: number[] = []
  for (let start = 0; start < 5; start++) {
    const again = await context.newPage()
    // The function is inserted as source text and runs before the page's own scripts. Its name
    // stays usable inside it, so it can schedule itself again.
    await again.addInitScript(`requestAnimationFrame(${pressMenu})`)
    await slowPhone(again)
    await again.goto('/', { waitUntil: 'commit' })
    await again.waitForFunction(() => window.menuOpened)
    times.push(await again.evaluate(() => window.menuOpened!))
    await again.close()
  }
  // Other work on the machine only ever adds time.
  report('warm start, until the menu opens', Math.min(...times), 'ms', 1000)
})

test.describe('in a large network', () => {
  test.use({ scale: SCALE })

  test('a minute in which nothing happens', async ({ page }) => {
    test.slow()
    await requestsDuring(page, () => signIn(page, 'moderator', '/tendrix'))
    await slowPhone(page)
    const devtools = await page.context().newCDPSession(page)
    let bytes = 0
    devtools.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength))
    await devtools.send('Network.enable')
    const longestTask = await page.evaluate(async () => {
      let longest = 0
      const note = (list: PerformanceObserverEntryList) => {
        // The zero start means that a minute without long tasks reports 0.
        longest = Math.max(longest, ...list.getEntries().map(({ duration }) => duration))
      }
      new PerformanceObserver(note).observe({ type: 'longtask' })
      await new Promise((resolve) => setTimeout(resolve, 60_000))
      return longest
    })
    report('received in an idle minute', bytes / 1000, 'kB', 100)
    report('its longest task', longestTask, 'ms', 100)
  })
})
