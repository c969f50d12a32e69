/*
 * Measures a first visit over an emulated slow line, as a visitor, a moderator and a member.
 * `visit` plants a script that notes in `window.readAt` when the wanted content is drawn, slows
 * the line, opens the page and reads both that time and the first contentful paint. The test
 * repeats this in fresh browser contexts and reports the median of each figure.
 */
import type { Page } from '@playwright/test'
import { signIn, test, type SignIn } from '../helpers/app'
import { report } from './measure'

/** A slow phone line: how long each request waits for its answer, and the bytes that come in a second. */
const LINE = { latency: 562, downloadThroughput: 1.4e6 / 8, uploadThroughput: 0.7e6 / 8 }

const VISITS = 3
const FIRST_SIGN_MS = 1500

const CASES: { who: SignIn | 'visitor'; path: string; read: string; limit: number }[] = [
  { who: 'visitor', path: '/message/144', read: 'main article', limit: 4000 },
  { who: 'moderator', path: '/tendrix/messages/pending', read: 'main article', limit: 4500 },
  { who: 'member', path: '/browse', read: 'main article', limit: 5500 },
]

declare global {
  interface Window {
    /** When what one came for was drawn, in milliseconds since the start. */
    readAt?: number
  }
}

/** Runs in the page. */
function waitForContent(selector: string) {
  // Looks again in each frame until a match is visible and has text, so an element that is still
  // empty doesn't end the wait.
  const look = () => {
    const found = [...document.querySelectorAll<HTMLElement>(selector)]
    if (found.some((element) => element.checkVisibility() && element.innerText.trim()))
      window.readAt = performance.now()
    else requestAnimationFrame(look)
  }
  look()
}

async function visit(page: Page, { who, path, read }: (typeof CASES)[number]) {
  // Has to come before the navigation, since an init script runs only in documents that are
  // created after it was added. The function is sent to the page as source text, so it can use
  // nothing from this module except through its argument.
  await page.addInitScript(waitForContent, read)
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Network.emulateNetworkConditions', { offline: false, ...LINE })
  await (who === 'visitor' ? page.goto(path) : signIn(page, who, path))
  await page.waitForFunction(() => window.readAt)
  return page.evaluate(() => ({
    firstSign: performance.getEntriesByName('first-contentful-paint')[0]!.startTime,
    content: window.readAt!,
  }))
}

/**
 * Three values give index 1, the middle one, so a single unusually slow visit doesn't decide the
 * figure.
 */
const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

for (const one of CASES) {
  test(`first visit on a slow line: ${one.path} as ${one.who}`, async ({ browser, baseURL }) => {
    // Triples the timeout, as the visits of a case run one after another within one test.
    test.slow()
    const times: Awaited<ReturnType<typeof visit>>[] = []
    for (let count = 0; count < VISITS; count++) {
      // Nothing is cached in a new context.
      const context = await browser.newContext({ baseURL })
      times.push(await visit(await context.newPage(), one))
      await context.close()
    }
    report('the first sign of the app', median(times.map(({ firstSign }) => firstSign)), 'ms', FIRST_SIGN_MS)
    report('what one came for', median(times.map(({ content }) => content)), 'ms', one.limit)
  })
}
