/*
 * Measures, on a page slowed to a phone's speed, how long an approved card takes to leave the
 * moderator's list, and how much of the other cards is drawn again when a member's post arrives.
 * Observers are placed in the page before the action that they watch and leave their results on
 * `window`, where a later `evaluate` reads them. The slowdowns begin once the first card is on
 * screen, so they don't lengthen the sign-in.
 */
import type { Page } from '@playwright/test'
import { actAs, expect, signIn, test } from '../helpers/app'
import { report, SCALE } from './measure'
import { slowPhone } from './slowPhone'

const LATENCY_MS = 300

/** Each answer takes as long as on a phone's connection. */
async function slowConnection(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  // A throughput of -1 means no limit, so the delay is the one thing that is added to the
  // connection.
  const speed = { offline: false, latency: LATENCY_MS, downloadThroughput: -1, uploadThroughput: -1 }
  await devtools.send('Network.emulateNetworkConditions', speed)
}

test.describe.configure({ timeout: 300_000 })
test.use({ scale: SCALE })

test('an approved card goes, and a new post leaves the others alone', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  const cards = page.getByRole('article')
  await cards.first().waitFor()
  await slowPhone(page)
  await slowConnection(page)
  // Somebody reads for a while, and now and then moves the page a little.
  for (let seconds = 0; seconds < 15; seconds += 3) {
    await page.mouse.wheel(0, seconds % 2 ? -20 : 20)
    await page.waitForTimeout(3000)
  }

  // Read before the press, because `cards.first()` is looked up anew on each use and means the
  // next card afterwards.
  const heading = await cards.first().getByRole('heading').innerText()
  await page.evaluate(() => {
    const page = window as unknown as { gone: Promise<number>; answered: number; pressed: number }
    // Capturing on the window runs ahead of the button's own handler, so the time includes the
    // handler's work.
    addEventListener('click', () => (page.pressed = performance.now()), { capture: true, once: true })
    const first = document.querySelector('article')!
    page.gone = new Promise((resolve) => {
      new MutationObserver(() => {
        if (!first.isConnected) resolve(performance.now())
      }).observe(document.body, { childList: true, subtree: true })
    })
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries()) {
        // `endsWith` passes over addresses with a query, and `??=` keeps the first answer.
        // `responseEnd` is on the same clock as `performance.now()`, which allows the subtraction
        // below.
        if (entry.name.endsWith('/api/message'))
          page.answered ??= (entry as PerformanceResourceTiming).responseEnd
      }
    }).observe({ type: 'resource' })
  })
  await cards.first().getByRole('button', { name: 'Approve' }).click()
  await expect(page.getByRole('heading', { name: heading, exact: true })).toHaveCount(0)
  const times = await page.evaluate(async () => {
    const page = window as unknown as { gone: Promise<number>; answered: number; pressed: number }
    const gone = await page.gone
    return { sincePress: gone - page.pressed, sinceAnswer: gone - page.answered }
  })
  report('from pressing Approve until the card is gone', times.sincePress, 'ms', 600)
  report('from the answer until the approved card is gone', times.sinceAnswer, 'ms', 100)

  await page.waitForTimeout(3000)
  await page.evaluate(() => {
    const page = window as unknown as { redrawn: string[] }
    page.redrawn = []
    for (const article of document.querySelectorAll('article')) {
      // Observers are attached to the cards present now, so the new post's own card isn't counted.
      new MutationObserver((changes) => {
        // A change of text has a text node as its target, which has no `outerHTML`, so its text is
        // taken instead.
        page.redrawn.push(
          ...changes.map(({ target }) => (target as Element).outerHTML?.slice(0, 80) ?? target.textContent),
        )
      }).observe(article, { childList: true, subtree: true, characterData: true })
    }
  })
  const { id } = await actAs(page, 'member', 'PUT', '/message', {
    msgtype: 'Offer',
    item: 'Kettle',
    location: 'SB1 1AA',
    textbody: 'Works well.',
    groupid: 1,
  })
  await actAs(page, 'member', 'POST', '/message', { action: 'JoinAndPost', id, email: 'member@sandbox.test' })
  await page.getByRole('button', { name: 'Show 1 new post' }).click({ timeout: 45_000 })
  await expect(page.getByRole('heading', { name: /Kettle/ })).toHaveCount(1)
  const redrawn = await page.evaluate(() => (window as unknown as { redrawn: string[] }).redrawn)
  // Ages such as "5 minutes ago" may change.
  const changes = redrawn.filter((text) => !/ago/.test(text))
  if (changes.length) console.log(changes.slice(0, 5))
  report('parts of other cards drawn again for a new post', changes.length, '', 0)
})
