import type { Page } from '@playwright/test'
import { actAs, expect, signIn, test } from '../app'

// A moderator's worst morning, on a phone of some years ago.
const POSTS = 500
const SLOWDOWN = 4

test.setTimeout(300_000)
test.use({ scale: POSTS, viewport: { width: 390, height: 844 } })

const report = (what: string, value: number, unit: string, limit: number) => {
  console.log(`${POSTS} pending posts: ${what} ${value.toFixed(0)} ${unit} (limit ${limit})`)
  expect.soft(value, what).toBeLessThanOrEqual(limit)
}

async function devtoolsOf(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  return devtools
}

const cards = (page: Page) => page.getByRole('article')

/** Opens the queue as a volunteer does, from the menu. */
async function openQueue(page: Page) {
  await page.getByRole('button', { name: 'Menu' }).click()
  const entry = page.getByRole('navigation', { name: 'Console' }).getByRole('link', { name: /^Pending/ })
  await expect(entry).toBeInViewport()
  const started = Date.now()
  await entry.click()
  await cards(page).first().getByRole('heading').waitFor()
  return Date.now() - started
}

test('the first card, and what is asked for before anybody scrolls', async ({ page }) => {
  await signIn(page)
  await page.waitForTimeout(3000)
  const asked: string[] = []
  page.on('request', (request) => {
    if (request.url().includes('/api/')) asked.push(new URL(request.url()).pathname)
  })
  await devtoolsOf(page)
  report('the first card can be read after', await openQueue(page), 'ms', 1500)
  await page.waitForTimeout(6000)
  report(`requests before scrolling (${[...new Set(asked)].join(' ')}):`, asked.length, '', 12)
})

test('scrolling through all of them', async ({ page }) => {
  await signIn(page)
  const devtools = await devtoolsOf(page)
  await openQueue(page)

  // At the pace of a thumb that flicks from post to post.
  const frames = 1400
  const long = await page.evaluate(async (count) => {
    const long: number[] = []
    const observer = new PerformanceObserver((list) =>
      long.push(...list.getEntries().map(({ duration }) => duration)),
    )
    observer.observe({ type: 'long-animation-frame' })
    for (let n = 0; n < count; n++) {
      scrollBy(0, 60)
      await new Promise(requestAnimationFrame)
    }
    observer.disconnect()
    return long.sort((a, b) => b - a)
  }, frames)
  console.log(
    `${frames} frames; the longest took ${long.slice(0, 5).map(Math.round).join(', ') || 'less than 50'} ms`,
  )
  report('frames in a thousand that take more than 50 ms:', (long.length / frames) * 1000, '', 10)

  await page.evaluate(async (posts) => {
    const places = () => document.querySelectorAll('[id^="post-"]').length
    const atEnd = () => scrollY + innerHeight > document.documentElement.scrollHeight - 50
    while (places() < posts || !atEnd()) {
      scrollBy(0, 400)
      await new Promise(requestAnimationFrame)
    }
  }, POSTS)
  expect(await page.locator('[id^="post-"]').count()).toBeGreaterThanOrEqual(POSTS)
  await devtools.send('HeapProfiler.collectGarbage')
  const { usedSize } = await devtools.send('Runtime.getHeapUsage')
  report('heap after scrolling through all', usedSize / 1e6, 'MB', 150)
})

test('an approved card goes, and a new post leaves the others alone', async ({ page }) => {
  await signIn(page)
  await devtoolsOf(page)
  await openQueue(page)
  await page.waitForTimeout(3000)

  const heading = await cards(page).first().getByRole('heading').innerText()
  await page.evaluate(() => {
    const page = window as unknown as { gone: Promise<number>; answered: number }
    const first = document.querySelector('article')!
    page.gone = new Promise((resolve) => {
      new MutationObserver(() => {
        if (!first.isConnected) resolve(performance.now())
      }).observe(document.body, { childList: true, subtree: true })
    })
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries()) {
        if (entry.name.endsWith('/api/message'))
          page.answered ??= (entry as PerformanceResourceTiming).responseEnd
      }
    }).observe({ type: 'resource' })
  })
  await cards(page).first().getByRole('button', { name: 'Approve' }).click()
  await expect(page.getByRole('heading', { name: heading, exact: true })).toHaveCount(0)
  const delay = await page.evaluate(async () => {
    const { gone, answered } = window as unknown as { gone: Promise<number>; answered: number }
    return (await gone) - answered
  })
  report('an approved card is gone after the answer within', delay, 'ms', 100)

  await page.waitForTimeout(3000)
  await page.evaluate(() => {
    const page = window as unknown as { redrawn: string[] }
    page.redrawn = []
    for (const article of document.querySelectorAll('article')) {
      new MutationObserver((changes) => {
        page.redrawn.push(
          ...changes.map(({ target }) => (target as Element).outerHTML?.slice(0, 80) ?? target.textContent),
        )
      }).observe(article, { childList: true, subtree: true, characterData: true })
    }
  })
  const { id } = await actAs(page, 'member', 'PUT', '/message', {
    ...{ msgtype: 'Offer', item: 'Kettle', location: 'SB1 1AA', textbody: 'Works well.', groupid: 1 },
  })
  await actAs(page, 'member', 'POST', '/message', { action: 'JoinAndPost', id, email: 'member@sandbox.test' })
  await expect(page.getByRole('heading', { name: /Kettle/ })).toHaveCount(1, { timeout: 45_000 })
  const redrawn = await page.evaluate(() => (window as unknown as { redrawn: string[] }).redrawn)
  // Ages such as "5 minutes ago" may move on.
  const changes = redrawn.filter((text) => !/ago/.test(text))
  console.log(changes.slice(0, 5))
  report('parts of other cards drawn again for a new post:', changes.length, '', 0)
})
