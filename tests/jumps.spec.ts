/*
 * Measures how much of each listed page moves by itself while its data arrives. An injected script
 * collects the browser's layout-shift entries, the API is then slowed down, and the page is loaded
 * again so that its answers come late. A shift above the limit fails the test.
 */
import { expect, signIn, test, type SignIn } from './helpers/app'

declare global {
  interface Window {
    /** What has moved by itself, and how much of the screen that was. */
    jumps?: { size: number; moved: string[] }[]
  }
}

const ANSWER_MS = 400
const LARGEST = 0.03

const PAGES: { path: string; who: SignIn | 'visitor'; width?: number }[] = [
  { path: '/message/144', who: 'visitor' },
  { path: '/browse', who: 'member' },
  { path: '/chats/1', who: 'member' },
  { path: '/myposts', who: 'member' },
  { path: '/chitchat', who: 'member' },
  { path: '/tendrix/messages/pending', who: 'moderator' },
  { path: '/tendrix/messages/pending', who: 'moderator', width: 1280 },
  { path: '/tendrix/messages/edits', who: 'moderator' },
  { path: '/tendrix/members/approved', who: 'moderator' },
]

/** Runs in the page. */
function watchJumps() {
  window.jumps = []
  new PerformanceObserver((list) => {
    for (const entry of list.getEntries() as (PerformanceEntry & {
      value: number
      sources: { node?: Node }[]
    })[])
      window.jumps!.push({
        size: entry.value,
        moved: entry.sources.map(({ node }) => (node as Element)?.outerHTML?.slice(0, 120) ?? ''),
      })
  }).observe({ type: 'layout-shift', buffered: true })
}

for (const { path, who, width = 390 } of PAGES) {
  test(`nothing jumps while ${path} fills at ${width} pixels`, async ({ page }) => {
    await page.setViewportSize({ width, height: 844 })
    // An init script runs anew on each navigation, so the reload starts with an empty list and
    // only its own shifts are judged.
    await page.addInitScript(watchJumps)
    await (who === 'visitor' ? page.goto(path) : signIn(page, who, path))
    await page.waitForLoadState('networkidle')
    // From now on the device knows the person, as it usually does.
    await page.route('**/api/**', async (route) => {
      await new Promise((resolve) => setTimeout(resolve, ANSWER_MS))
      // Passes the request on to handlers that were registered earlier, which continue() would
      // skip.
      await route.fallback()
    })
    await page.reload()
    await page.waitForLoadState('networkidle')
    const jumps = await page.evaluate(() => window.jumps!)
    // Comparing with an empty list shows the size and the HTML of each offender when the test
    // fails.
    expect(jumps.filter(({ size }) => size > LARGEST)).toEqual([])
  })
}
