import { setTimeout as sleep } from 'node:timers/promises'
import { expect, type Locator, type Page, type Request } from '@playwright/test'
import type { App } from 'vue'

/** The size of the sample network that the limits refer to: `test.use({ scale: SCALE })`. */
export const SCALE = 500

/** How many frames `countSlowFrames` scrolls for. */
export const FRAMES = 1000

const QUIET_MS = 2000
const MIN_SCROLLED = 10_000
const MIN_CARDS = 20

/** Prints a figure. One above its limit fails the test, which still goes on to its other figures. */
export function report(what: string, value: number, unit: string, limit: number) {
  console.log(`  ${what}: ${`${Number(value.toFixed(value < 10 ? 1 : 0))} ${unit}`.trim()} (limit ${limit})`)
  expect.soft(value, what).toBeLessThanOrEqual(limit)
}

/** The paths of the API requests that an action causes, until the page has sent none for two seconds. */
export async function requestsDuring(page: Page, action: () => Promise<unknown>) {
  const paths: string[] = []
  const record = (request: Request) => {
    const { pathname } = new URL(request.url())
    if (pathname.startsWith('/api/')) paths.push(pathname)
  }
  page.on('request', record)
  await action()
  let count
  do {
    count = paths.length
    await sleep(QUIET_MS)
  } while (paths.length > count)
  page.off('request', record)
  return paths
}

/**
 * Goes to an address inside the running app. Resolves to the milliseconds until `selector` is painted there and
 * the page is idle, and so would respond to a tap.
 */
export function timeToShow(page: Page, address: string, selector: string) {
  return page.evaluate(
    async ({ address, selector }) => {
      const app = (document.querySelector('#app') as unknown as { __vue_app__: App }).__vue_app__
      const before = new Set(document.querySelectorAll(selector))
      const isNew = (element: Element) => !before.has(element) && element.checkVisibility()
      const start = performance.now()
      await app.config.globalProperties.$router.push(address)
      do await new Promise(requestAnimationFrame)
      while (![...document.querySelectorAll(selector)].some(isNew))
      await new Promise((resolve) => requestIdleCallback(resolve))
      return performance.now() - start
    },
    { address, selector },
  )
}

/** Types a text into a field; resolves to the median milliseconds from a key press to the next paint. */
export async function keystrokeTime(field: Locator, text: string) {
  await field.focus()
  const times: number[] = []
  for (const character of text) {
    const keystroke = await field.evaluateHandle((element) => ({
      time: new Promise<number>((resolve) => {
        const measure = ({ timeStamp }: Event) =>
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - timeStamp)))
        element.addEventListener('keydown', measure, { once: true })
      }),
    }))
    await field.page().keyboard.type(character)
    times.push(await keystroke.evaluate(({ time }) => time))
  }
  return times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!
}

/** Scrolls at the pace of a flicking thumb; resolves to how many frames took more than 50 ms. */
export async function countSlowFrames(page: Page, { card, upwards }: { card: string; upwards?: boolean }) {
  const { slow, moved, cards } = await page
    .locator(card)
    .first()
    .evaluate(
      async (first, { card, frames, step }) => {
        const scrolls = (element: Element) =>
          element.scrollHeight > element.clientHeight &&
          /auto|scroll/.test(getComputedStyle(element).overflowY)
        let box = first.parentElement
        while (box && !scrolls(box)) box = box.parentElement
        const scroller = box ?? window
        const position = () => box?.scrollTop ?? scrollY
        const start = position()
        const seen = new Set<Element>()

        let slow = 0
        const observer = new PerformanceObserver((list) => (slow += list.getEntries().length))
        observer.observe({ type: 'long-animation-frame' })
        for (let frame = 0; frame < frames; frame++) {
          scroller.scrollBy({ top: step, behavior: 'instant' })
          await new Promise(requestAnimationFrame)
          if (frame % 20 === 0) for (const drawn of document.querySelectorAll(card)) seen.add(drawn)
        }
        observer.disconnect()
        return { slow, moved: Math.abs(position() - start), cards: seen.size }
      },
      { card, frames: FRAMES, step: upwards ? -60 : 60 },
    )
  // A list that stands still or draws nothing has no slow frames either.
  expect(moved, 'pixels scrolled').toBeGreaterThan(MIN_SCROLLED)
  expect(cards, 'cards drawn while scrolling').toBeGreaterThan(MIN_CARDS)
  return slow
}

/** The size of the script heap after a garbage collection. */
export async function heapMegabytes(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('HeapProfiler.collectGarbage')
  const { usedSize } = await devtools.send('Runtime.getHeapUsage')
  return usedSize / 1e6
}
