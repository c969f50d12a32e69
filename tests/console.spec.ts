/*
 * Runs the moderators' console in a browser and checks its counts, its dashboard and the dialogs
 * it opens, with a network that works, fails or is cut off. Tests sign in as a chosen user and
 * then act through the page. `actAs` goes to the API beside the page, to create a post or to read
 * which settings were really saved. Whatever must shape the first load, such as the clock or a
 * changed answer, is set up before signing in, and the network is cut only afterwards.
 */
import type { Locator, Page } from '@playwright/test'
import { actAs, expect, signIn, signInThroughDialog, test } from './helpers/app'
import { installClock } from './helpers/clock'
import { expectSaved } from './helpers/savedState'

/**
 * Found by its accessible name, because the visible text is a count that changes and may be empty.
 */
const menuButton = (page: Page) => page.getByRole('button', { name: 'Menu' })

/** A post that waits for the moderators of Ashcombe. */
async function post(page: Page) {
  // A post takes two requests: the answer to the PUT holds the id that the second one needs. Both
  // are made as the member, so the moderator's open page has no part in them and must find the
  // post by itself.
  const { id } = await actAs(page, 'member', 'PUT', '/message', {
    msgtype: 'Offer',
    item: 'Garden chairs',
    location: 'SB1 1AA',
    textbody: 'Four of them.',
    groupid: 1,
  })
  await actAs(page, 'member', 'POST', '/message', { id, action: 'JoinAndPost', email: 'member@sandbox.test' })
}

/** Scrolls down the dashboard, because each widget loads when it comes into view. */
async function readOn(page: Page, last: Locator) {
  // The wheel acts on whatever is under the pointer, so the pointer is first put over the content.
  await page.mouse.move(180, 400)
  // Widgets that load on the way can push the target out of view again, so the whole step repeats
  // until the target stays there. The short timeouts inside make one attempt give up quickly,
  // rather than use up the time of the test.
  await expect(async () => {
    // `count` answers at once, without waiting. As long as the target does not exist, there is
    // nothing to scroll to, and 400 pixels further down makes the next widgets load.
    if (await last.count()) await last.scrollIntoViewIfNeeded({ timeout: 1000 })
    else await page.mouse.wheel(0, 400)
    await expect(last).toBeInViewport({ timeout: 500 })
  }).toPass()
}

const section = (page: Page, name: string | RegExp) =>
  page.locator('section', { has: page.getByRole('heading', { name }) })

test('a post that arrives raises the counts without a reload, also after a failure', async ({ page }) => {
  // The clock comes before the sign-in, so that the timers which the page sets while loading run
  // on it too.
  const clock = await installClock(page)
  await signIn(page)
  // `innerText` below reads just once. Before the count has arrived the text may be empty, and
  // `Number('')` is 0, which would be a wrong starting point for every comparison after it.
  await expect(menuButton(page)).toHaveText(/\d/)

  const before = Number(await menuButton(page).innerText())
  const unread = Number(await page.getByRole('link', { name: /^Chats, \d+ unread/ }).innerText())
  // A title that begins with "(5)" gives 5. Without a number in brackets there is no match, and
  // `Number(undefined)` is NaN, which equals no count, so the polling goes on.
  const title = async () => Number((await page.title()).match(/\((\d+)\)/)?.[1])
  // The title adds both kinds of work: 3 in the menu and 2 unread chats make 5.
  await expect.poll(title).toBe(before + unread)

  // The wait starts before the network goes, so that an early failure is not missed.
  const failure = page.waitForEvent('requestfailed')
  await page.context().setOffline(true)
  await clock.skip(35_000)
  // This proves that a request was made and failed while offline. Without it, the network could be
  // back before the page had asked for anything, and the test would not cover the recovery.
  await failure
  await page.context().setOffline(false)

  await post(page)
  await clock.skip(35_000)
  // The post adds one to the menu and nothing to the unread chats, so the title below must rise by
  // exactly one as well.
  await expect(menuButton(page)).toHaveText(String(before + 1))
  await expect.poll(title).toBe(before + unread + 1)
  await menuButton(page).click()
  await expect(page.getByRole('link', { name: 'Pending' })).toContainText(/\d/)
})

test('a page that fails to load offline leaves the page and the menu, and opens once the network is back', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  await menuButton(page).click()
  const logs = page.getByRole('link', { name: 'Logs' })
  await page.context().setOffline(true)
  await logs.click()
  await expect(page.getByText('You seem to be offline')).toBeVisible()
  // The post is still there, so the failed navigation did not take the old page away. The second
  // click on Logs does not open the menu first, and so needs it to have stayed open.
  await expect(page.locator('#post-101')).toBeVisible()

  await page.context().setOffline(false)
  await logs.click()
  await expect(page.getByRole('heading', { name: 'Logs' })).toBeVisible()
})

test('signing out without a network clears the device', async ({ page }) => {
  // The dashboard, to which a sign-out leads, has not been loaded yet.
  await signInThroughDialog(page, 'moderator', '/tendrix/messages/pending')
  await menuButton(page).click()
  // Going to Logs leaves the pending page behind, so that the device has something stored about it
  // that the sign-out must remove.
  await page.getByRole('link', { name: 'Logs' }).click()
  await expect(page).toHaveURL(/logs/)
  await menuButton(page).click()
  await page.context().setOffline(true)
  await page.getByRole('link', { name: 'Logout' }).click()
  await expect(page.getByRole('dialog')).toBeVisible({ timeout: 10_000 })
  await expect(page.getByText('Morwenna')).toHaveCount(0)
  // This reads the storage once, without a retry, so it has to come after the dialog, which shows
  // that the sign-out is through.
  expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('pending')

  await page.context().setOffline(false)
  // With the network back, a reload must still ask for a sign-in. It would show the user's name
  // again if the session could be restored from the device.
  await page.reload()
  await expect(page.getByRole('dialog')).toBeVisible()
  await expect(page.getByText('Morwenna')).toHaveCount(0)
})

test('a widget that fails says so, leaves the others alone, and can be tried again', async ({ page }) => {
  let broken = true
  // The handler looks at `broken` for each request, so changing the variable is enough to let the
  // next try through.
  await page.route(/dashboard.*PopularPosts/, (route) => (broken ? route.abort() : route.fallback()))
  await signIn(page)
  await expect(page.getByText('During this time there have been')).toBeVisible()

  const posts = section(page, 'Popular Posts')
  await readOn(page, posts)
  await expect(posts).toContainText("this didn't load")
  broken = false
  await posts.getByRole('button', { name: 'Try again' }).click()
  await expect(posts).toContainText(/web \d+ views/)
})

test('every figure is about the community that was applied', async ({ page }) => {
  test.slow()
  await signIn(page)
  // Requests that name no community are noted as 'all', so that one which forgets the choice shows
  // up in the comparison.
  const asked: string[] = []
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname === '/api/dashboard') asked.push(searchParams.get('group') ?? 'all')
  })
  const graph = section(page, /^Activity/)
  await readOn(page, graph.getByRole('img'))

  // Emptied in place, because the listener keeps adding to this same array. What the first load
  // asked for does not count.
  asked.length = 0
  await page.getByLabel('Choose community:').selectOption('Birchley Trovana')
  // Choosing alone changes nothing: the graph keeps its old words and no request goes out until
  // Update is pressed.
  await expect(graph).toContainText('on all my communities')
  expect(asked).toEqual([])
  await page.getByRole('button', { name: 'Update' }).click()
  await expect(graph).toContainText('on Birchley Trovana')
  await expect(page.getByText('last visited TS or TX')).toBeVisible()
  // Several requests may ask for the same community, so only the distinct values count. A single
  // one for the old choice would make the set 'all' and '2', and fail.
  expect(new Set(asked)).toEqual(new Set(['2']))
})

test('specific dates are remembered as a kind, and open with the last 7 days', async ({ page }) => {
  await signIn(page)
  await page.getByLabel('Show info from:').selectOption('Specific dates')
  await page.getByLabel('From:', { exact: true }).fill('2015-08-23')
  // The reload must not come before the choice is stored, or there would be nothing to remember.
  await expectSaved(page, 'dashboardShowInfo')
  await page.reload()
  await expect(page.getByLabel('Show info from:')).toHaveValue('custom')
  await expect(page.getByText('During this time there have been')).toBeVisible()
  // A date without a time is parsed as UTC, and `toISOString` writes UTC, so neither the time zone
  // nor a change to summer time shifts the day. A To on the 31st expects a From on the 24th, not
  // the date that was filled in before the reload.
  const week = Date.parse(await page.getByLabel('To:').inputValue()) - 7 * 24 * 3600 * 1000
  await expect(page.getByLabel('From:', { exact: true })).toHaveValue(
    new Date(week).toISOString().slice(0, 10),
  )
})

test('a volunteer without a community is told so, not shown zeros', async ({ page }) => {
  await signIn(page, 'newcomer')
  await expect(page.getByText("You don't moderate a community yet")).toBeVisible()
  await expect(page.getByLabel('Choose community:')).toHaveCount(0)
  // No number at all, where a 0 would suggest that there is a community with nothing to do.
  await expect(menuButton(page)).toHaveText('')
})

test('nothing moves sideways on a small phone, not even with fifty communities', async ({ page }) => {
  test.slow()
  await page.setViewportSize({ width: 360, height: 640 })
  await page.route('**/api/session?*', async (route) => {
    const answer = await route.fetch()
    const body = await answer.json()
    // The first real group is the pattern for all fifty, so each has the fields the app expects.
    // An answer without groups goes through unchanged.
    const [group] = body.groups ?? []
    if (group) {
      const name = 'Ashcombe-under-the-Long-Hill and the Villages around It'
      // The ids run from 1 to 50, and each tagline is empty, which is what makes the notice below
      // count 50 groups.
      body.groups = Array.from({ length: 50 }, (_, n) => ({
        ...group,
        id: n + 1,
        tagline: '',
        namedisplay: `${name} ${n + 1}`,
      }))
    }
    await route.fulfill({ response: answer, json: body })
  })
  await signIn(page)
  await expect(page.getByText('50 groups are missing')).toBeVisible()
  // The fifty communities, and one option that stands for no single community.
  await expect(page.getByLabel('Choose community:').locator('option')).toHaveCount(51)
  await page
    .locator('.notice', { hasText: 'missing taglines' })
    .getByRole('button', { name: 'Click to view' })
    .click()
  await readOn(page, page.getByRole('img', { name: 'Activity' }))
  // The scroll width grows beyond the viewport as soon as anything sticks out at the side, so on
  // this screen it must be exactly 360.
  const width = () => page.evaluate(() => document.documentElement.scrollWidth)
  expect(await width()).toBe(360)
  await menuButton(page).click()
  await page.getByRole('link', { name: 'Pending' }).click()
  await expect(page).toHaveURL(/pending/)
  // The menu has to be gone before the second measurement, so that the new page is measured and
  // not the open menu.
  await expect(page.getByRole('link', { name: 'Pending' })).toBeHidden()
  expect(await width()).toBe(360)
})

test('the forum opens beside the app', async ({ page, context }) => {
  // Set on the context, because a route on `page` would not reach the new tab.
  await context.route('https://forum.sandbox.test/**', (route) => route.fulfill({ body: 'The forum' }))
  await signIn(page)
  const opened = context.waitForEvent('page')
  await page.goto('/discourse')
  await expect((await opened).getByText('The forum')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Open Discourse' })).toBeVisible()
})

test('the aims are shown once a year, on whatever device', async ({ page }) => {
  await signIn(page, 'backup', '/tendrix/messages/pending')
  const aims = page.getByRole('dialog', { name: 'Trovana Aims' })
  await expect(aims).toBeVisible()
  await aims.getByRole('button', { name: 'Close' }).last().click()
  await expect(async () => {
    const { me } = await actAs(page, 'backup', 'GET', '/session', { components: ['me'] })
    // The other settings must survive: saving the day of the aims may not replace the whole set.
    expect(me.settings).toMatchObject({ notificationmails: true, engagement: true })
    // A missing or unreadable date makes the difference NaN, which is not less than anything, so
    // that fails too.
    expect(Date.now() - Date.parse(me.settings.lastaimsshow)).toBeLessThan(60_000)
  }).toPass()
})

test('a new device asks about an affiliation at the first visit, and about cake at the next', async ({
  page,
}) => {
  await page.goto('/help?u=1&k=sandbox')
  await expectSaved(page, 'Morwenna')
  await page.goto('/tendrix/messages/pending')
  const affiliation = page.getByRole('dialog', { name: /confirm affiliation/ })
  await affiliation.getByRole('button', { name: 'Not now' }).click()
  await expect(affiliation).toBeHidden()

  // The reload has to wait until the question is noted as asked, or the next visit could ask it
  // again instead of the one about cake.
  await expectSaved(page, 'lastaffiliationask')
  await page.reload()
  // Any dialog matches here, so the check of the name also shows that the affiliation is not asked
  // about twice.
  const cake = page.getByRole('dialog')
  await expect(cake).toHaveAccessibleName('Would you like some cake?')
  // It takes the focus once it has opened.
  await expect(cake).toBeFocused()
  await cake.getByRole('switch').press('Space')
  await cake.getByRole('textbox').fill('No nuts')
  await cake.getByRole('button', { name: 'Close' }).last().click()
  const settings = async () =>
    (await actAs(page, 'moderator', 'GET', '/session', { components: ['me'] })).me.settings
  await expect.poll(settings).toMatchObject({ modcake: true, modcakenotes: 'No nuts' })

  // All is saved, so nothing is asked before the reload.
  const reloaded = page.waitForEvent('load')
  await page.getByRole('button', { name: 'Menu' }).click()
  // The link leads to the page that is already open. Only a full load of the document fires
  // `load`, a change of route within the app does not.
  await page.locator('nav a[href="/tendrix/messages/pending"]').click()
  await reloaded
})
