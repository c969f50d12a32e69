/*
 * Checks how the app behaves when code it fetches late is no longer on the server. Most tests open
 * a page normally, then intercept script requests so that a page or dialog whose code the browser
 * does not hold yet cannot start, and watch whether the app loads itself anew or offers a link for
 * it. The interception has to begin after sign-in, because it passes everything through once a new
 * document is requested. The last two tests cover code that stays missing after a reload and an
 * entry script that fails from the start.
 */
import type { Page, Route } from '@playwright/test'
import { expect, signIn, test } from './helpers/app'

const QUEUE = '/tendrix/messages/pending'
const OFFER = 'There is a new version of the app'

/** How hosts answer for the files of the old version. */
const ANSWERS = {
  'a 404': (route: Route) => route.fulfill({ status: 404, body: 'Not found' }),
  'index.html': async (route: Route) =>
    route.fulfill({ response: await route.fetch({ url: new URL('/', route.request().url()).href }) }),
}

/** Replaces the build on the server: only a page that is loaded from now on finds its code. */
async function replaceBuild(page: Page, answer: (route: Route) => Promise<void>) {
  // An object rather than a bare number, so that the caller sees increments made after this
  // function has returned.
  const loads = { count: 0 }
  await page.route('**/*', (route) => {
    const request = route.request()
    // Moving between pages inside the app requests no document, so the count stays 0 until the
    // browser really loads one.
    if (request.isNavigationRequest() && request.frame() === page.mainFrame()) loads.count++
    // The navigation request raises the count before the new document asks for its scripts. With
    // loads.count at 0 a .js request gets the failing answer; at 1 it reaches the server.
    const isOldScript = !loads.count && new URL(request.url()).pathname.endsWith('.js')
    return isOldScript ? answer(route) : route.fallback()
  })
  return loads
}

async function openFromMenu(page: Page, entry: RegExp) {
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('link', { name: entry }).click()
}

for (const [name, answer] of Object.entries(ANSWERS)) {
  test.describe(`when the server has a new version, and ${name} for the old files`, () => {
    test('a page that has not been opened yet is loaded anew, once', async ({ page }) => {
      await signIn(page, 'moderator', QUEUE)
      await expect(page.locator('#post-101')).toBeVisible()
      const loads = await replaceBuild(page, answer)
      await openFromMenu(page, /^Feedback/)
      await expect(page.getByRole('heading', { name: 'Feedback' })).toBeVisible()
      await expect(page).toHaveURL(/members\/feedback/)
      expect(loads.count).toBe(1)
      await page.goBack()
      await expect(page.locator('#post-101')).toBeVisible()
    })

    test('a page with typed text stays, and offers to load the new version', async ({ page }) => {
      await signIn(page, 'member', '/chitchat')
      const post = page.getByLabel('Chat to nearby trovanars!')
      await post.fill('Half written')
      const loads = await replaceBuild(page, answer)
      await openFromMenu(page, /^Settings/)
      await expect(page.getByText(OFFER)).toBeVisible()
      await expect(post).toHaveValue('Half written')
      expect(loads.count).toBe(0)

      await post.fill('')
      await page.getByRole('link', { name: 'Load it' }).click()
      await expect(page.getByText('Your Public Profile')).toBeVisible()
    })

    test('a dialog that has not been opened yet offers to load the new version', async ({ page }) => {
      await signIn(page, 'moderator', QUEUE)
      const reject = page.locator('#post-101').getByRole('button', { name: 'Reject' })
      // A trial click waits until the button can be clicked but does not press it. The page is
      // then ready, while the dialog's code has not been requested before the scripts are blocked.
      await reject.click({ trial: true })
      await replaceBuild(page, answer)
      await reject.click()
      await expect(page.getByText(OFFER)).toBeVisible()
      await page.getByRole('link', { name: 'Load it' }).click()
      await expect(page.getByText(OFFER)).toHaveCount(0)
      await reject.click()
      await expect(page.getByRole('dialog')).toContainText('Reject')
    })
  })
}

test('a page whose code the server lacks is asked for only once more', async ({ page }) => {
  const loaded = new Set<string>()
  page.on('requestfinished', (request) => loaded.add(request.url()))
  await signIn(page, 'moderator', QUEUE)
  await expect(page.locator('#post-101')).toBeVisible()
  await page.waitForLoadState('networkidle')

  // A copy is needed because the listener goes on adding to the first set. A request answered with
  // 404 also counts as finished, so without the copy a missing script would be let through on the
  // next try.
  const kept = new Set(loaded)
  let loads = 0
  // Added after sign-in, so only documents loaded from here on are counted.
  page.on('domcontentloaded', () => loads++)
  await page.route('**/assets/*.js', (route) =>
    kept.has(route.request().url()) ? route.fallback() : ANSWERS['a 404'](route),
  )
  await openFromMenu(page, /^Feedback/)
  await expect.poll(() => loads).toBe(2)
  await expect(page.getByText(OFFER)).toBeVisible()
  await expect(page.getByRole('link', { name: 'Load it' })).toHaveAttribute('href', /feedback/)
  // Counted again once the offer is visible, since the poll above would also pass on the way to a
  // third load.
  expect(loads).toBe(2)
})

test('an app that has not started fetches its script anew with each try', async ({ page }) => {
  let isBroken = true
  let fetched = 0
  await page.route('**/assets/index-*.js', (route) => {
    // Counts only requests made with fetch(); the same file requested by a script element has
    // another resource type.
    if (route.request().resourceType() === 'fetch') fetched++
    return isBroken ? route.fulfill({ status: 404 }) : route.fallback()
  })
  await page.goto('/about')
  const retry = page.getByRole('link', { name: 'Try again' })
  for (const time of [1, 2]) {
    await expect.poll(() => fetched).toBe(time)
    await expect(page.getByText("Sorry, this page didn't load.")).toBeVisible()
    // The first retry still meets the 404 and has to raise the count to 2. The script is restored
    // just before the second click, so that one starts the app.
    if (time === 2) isBroken = false
    await retry.click()
  }
  await expect(page.getByRole('heading', { name: 'About Us' })).toBeVisible()
})
