/*
 * Checks that pages which were left come back as they were. The scroll tests note which card is in
 * the middle of the screen and how high it stands, go away or sign in again, and compare the note
 * with a new one. The other tests look at the limits of keeping a page: out of sight it must not
 * show a login, set the title or ask for its data, the next person must not find it, and its dates
 * must follow the clock.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, signInThroughDialog, test, type SignIn } from './helpers/app'
import { installClock } from './helpers/clock'
import { followLink } from './helpers/followLink'
import { endSession, expireSignIn } from './helpers/requests'

/**
 * Gives the id of the nearest element around the middle of the screen with its rounded top edge,
 * in the form "post-101 at 212". Unlike scrollY, this still holds when the content above has
 * another height. The middle must lie on an element inside one with an id, as null is not handled.
 */
const positionNow = (page: Page) =>
  page.evaluate(() => {
    const card = document.elementFromPoint(innerWidth / 2, innerHeight / 2)!.closest('[id]')!
    return `${card.id} at ${Math.round(card.getBoundingClientRect().top)}`
  })

/** Which card is in the middle of the screen, and where it stands, once the page has come to rest. */
async function positionOf(page: Page) {
  let last = ''
  // The left side is read before the assignment on the right, so the previous position is compared
  // with the new one, which is then kept. At least two readings are therefore needed, 400 ms
  // apart.
  const isAtRest = async () => last === (last = await positionNow(page))
  await expect.poll(isAtRest, { intervals: [400] }).toBe(true)
  return last
}

test.describe('with long lists', () => {
  test.use({ scale: 20 })

  async function scrollDown(page: Page) {
    await page.waitForLoadState('networkidle')
    for (let turns = 0; turns < 5; turns++) {
      // On a busy machine a turn of the wheel may count only later.
      await page.evaluate(() => scrollBy(0, 900))
      await page.waitForTimeout(200)
    }
    await page.waitForLoadState('networkidle')
    const position = await positionOf(page)
    // Without this, a list too short to scroll would pass the comparisons by simply staying at the
    // top.
    expect(await page.evaluate(() => scrollY)).toBeGreaterThan(1000)
    return position
  }

  const LISTS: [SignIn, string, string][] = [
    ['moderator', '/tendrix/members/approved/1', '/browse'],
    ['member', '/explore/Ashcombe', '/about'],
    ['member', '/chitchat', '/chitchat/2'],
  ]
  for (const [who, list, next] of LISTS) {
    test(`Back returns to where one was in ${list}`, async ({ page }) => {
      await signIn(page, who, next)
      await followLink(page, list)
      // The list is opened, left by Back and opened anew, so it is on its second visit when it is
      // scrolled. Back must later return to the position of that visit.
      await page.goBack()
      await followLink(page, list)
      const before = await scrollDown(page)
      await followLink(page, next)
      await expect(page.locator('main')).toBeVisible()
      await page.goBack()
      await page.waitForLoadState('networkidle')
      expect(await positionOf(page)).toEqual(before)
    })
  }

  test('Back returns to where one was before the menu opened', async ({ page }) => {
    await signIn(page, 'member', '/explore/Ashcombe')
    const before = await scrollDown(page)
    await page.getByRole('button', { name: 'Menu' }).click()
    expect(await positionOf(page)).toEqual(before)
    await page.getByRole('link', { name: 'Help' }).click()
    await expect(page).toHaveURL('/help')
    await page.goBack()
    await page.waitForLoadState('networkidle')
    expect(await positionOf(page)).toEqual(before)
  })

  test('Back returns to where one was in the list of chats, which scrolls by itself', async ({ page }) => {
    await signIn(page, 'member', '/chats')
    const list = page.locator('main .rows')
    // This list has a scroll box of its own, so the position is read from the box and not from the
    // window.
    const position = () => list.evaluate((box) => box.scrollTop)
    await expect(list.getByRole('link').nth(10)).toBeVisible()
    await list.evaluate((box) => box.scrollTo({ top: 300, behavior: 'instant' }))
    await expect.poll(position).toBe(300)
    await followLink(page, '/about')
    await expect(list).toHaveCount(0)
    await page.goBack()
    // The position may come back a little short of 300, but not at the top.
    await expect.poll(position).toBeGreaterThan(250)
  })

  for (const list of ['/tendrix/members/approved/1', '/tendrix/members/review']) {
    test(`who signs in again goes on where they were in ${list}`, async ({ page }) => {
      const clock = await installClock(page)
      await signIn(page, 'moderator', list)
      const before = await scrollDown(page)
      // Only one session request is answered this way. The route is then used up, so signing in
      // again can succeed.
      await page.route('**/api/session?*', expireSignIn, { times: 1 })
      // The console asks regularly what work there is.
      await clock.skip(30_000)
      await signInThroughDialog(page, 'moderator', list)
      await page.waitForLoadState('networkidle')
      expect(await positionOf(page)).toEqual(before)
    })
  }
})

test('a console whose sign-in has ended leaves no login over the page before', async ({ page }) => {
  const clock = await installClock(page)
  await signIn(page, 'moderator', '/help')
  await followLink(page, '/about')
  await followLink(page, '/tendrix/members/approved/1')
  const search = page.getByRole('main').getByRole('searchbox')
  await search.fill('Half a name')
  // The session ends while the console is open, which notices it only when it next asks for its
  // work.
  await endSession(page)
  const login = page.getByRole('dialog').filter({ has: page.getByRole('textbox', { name: 'password' }) })
  await clock.skip(30_000)
  await expect(login).toBeVisible()
  // The login belongs to the console and must go away with it. Signing in then happens on the page
  // before, and Forward has to show the console with the search text still in place.
  await page.goBack()
  await expect(page.getByRole('main')).toContainText('What we do')
  await expect(login).toBeHidden()

  await page.getByRole('button', { name: 'Log in' }).click()
  await signInThroughDialog(page, 'moderator', '/about')
  await page.goForward()
  await expect(search).toHaveValue('Half a name')
})

test('a page that was left sets no title and asks for nothing, and the next person doesn’t find it', async ({
  page,
}) => {
  await page.clock.install()
  await signIn(page, 'member', '/chitchat')
  const box = page.getByPlaceholder("What's going on in your world?")
  await box.fill('Half a thought')
  await page.waitForLoadState('networkidle')
  await followLink(page, '/about')
  await expect(page).toHaveTitle(/About/)

  // Collected only after the page was left, so that its earlier requests don't count.
  const asked: string[] = []
  page.on('request', (request) => asked.push(request.url()))
  // runFor fires a timer as often as it falls due within the five minutes, so polling that went on
  // in the page left behind would show up in asked.
  await page.clock.runFor(5 * 60_000)
  // The header goes on counting what is new.
  const isOfPage = (url: string) => /newsfeed|message/.test(url) && !url.includes('count=true')
  expect(asked.filter(isOfPage)).toEqual([])
  await expect(page).toHaveTitle(/About/)

  await page.getByRole('button', { name: 'Menu' }).click()
  // Logout may be a button or plain text. Both locators can match at once, and first() keeps the
  // click from failing over that.
  await page.getByRole('button', { name: 'Logout' }).or(page.getByText('Logout')).first().click()
  await expect(page.getByRole('button', { name: 'Log in' })).toBeVisible()
  await signInThroughDialog(page, 'newcomer', '/chitchat')
  await expect(box).toHaveValue('')
})

test('pages that are shown again the next day count their days from then', async ({ page }) => {
  const clock = await installClock(page)
  await signIn(page, 'moderator', '/settings')
  await page.getByText('Mails On', { exact: true }).click()
  const firstDay = page.getByLabel('Paused until:')
  const before = await firstDay.getAttribute('min')
  await followLink(page, '/tendrix')
  await expect(page.getByText('Latest Discourse Topics')).toBeVisible()
  await followLink(page, '/about')
  await clock.skip(24 * 60 * 60_000)

  // Read in the page, whose clock is a day ahead of the test's own.
  const now = await page.evaluate(() => Date.now())
  // Keeps the latest end date that was asked for, by the first component of the request.
  const asked = new Map<string | null, number>()
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname !== '/api/dashboard') return
    asked.set(searchParams.get('components[0]'), Date.parse(searchParams.get('end')!))
  })
  await page.goBack()
  for (const figures of ['RecentCounts', 'DiscourseTopics'])
    await expect.poll(() => asked.get(figures)).toBeGreaterThanOrEqual(now)
  // The pages were left in the order settings, console, about, so the second step back leads to
  // the settings.
  await page.goBack()
  await expect(firstDay).not.toHaveAttribute('min', before!)
})
