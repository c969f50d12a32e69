import type { Locator, Page, Route } from '@playwright/test'

/** Answers a request as a server that has crashed. */
export const crash = (route: Route) => route.fulfill({ status: 500, body: 'Oops' })

/** Answers a request as if the sign-in had expired. */
export const expireSignIn = (route: Route) => route.fulfill({ json: { ret: 1, status: 'Not logged in' } })

/** Ends the session on the server. Like every server, it then answers reads of public things as for a visitor. */
export async function endSession(page: Page) {
  let ended: string | undefined
  await page.route('**/api/**', (route) => {
    const { authorization, ...headers } = route.request().headers()
    ended ??= authorization
    return route.fallback(authorization === ended ? { headers } : {})
  })
}

/**
 * Presses a button as the session ends. If it ended sooner, a request that the page makes by itself could find it out,
 * and the login would cover the button.
 */
export async function pressAsSessionEnds(page: Page, button: Locator) {
  // The first route takes Chromium a moment, in which a request would still get past it.
  await page.route('**/api/**', (route) => route.fallback())
  await button.click({ trial: true })
  await button.hover()
  await page.mouse.down()
  await endSession(page)
  await page.mouse.up()
}

/** Lets the server act on a request, and loses its answer. */
export async function loseAnswer(route: Route) {
  await route.fetch()
  await route.abort()
}

/** Holds requests back until the test calls `open`. `hold` is the handler for a route; others await `opened`. */
export function gate() {
  let open!: () => void
  const opened = new Promise<void>((resolve) => (open = resolve))
  const hold = (route: Route) => opened.then(() => route.continue())
  return { opened, open, hold }
}

/**
 * Takes steps while the app can't read posts, threads, hand-overs and counts again. Else it might show what somebody
 * changes in the first step before the press that the last one makes.
 */
export async function beforeRereading(page: Page, steps: () => Promise<unknown>) {
  const reads = gate()
  await page.route(/\/api\/(messages?|newsfeed|tryst|session)\?/, reads.hold)
  await steps()
  reads.open()
}
