/*
 * Leads visitors and a member through the pages that inform: legal texts, Help, the page for an
 * old item, the councils' toolkit and the dialog for rating the app. Where a test needs a failure,
 * a silent server or a foreign site, it sets a route before the step that sends the request.
 * Checks that something is absent mostly follow one that shows the page has been drawn, as they
 * would otherwise pass too early.
 */
import { expect, signIn, test } from './helpers/app'
import { installClock } from './helpers/clock'
import { crash } from './helpers/requests'

test('a visitor reads the terms, privacy, disclaimer and About', async ({ page }) => {
  // A locator is resolved anew at each use, so this one keeps working as the test moves from page
  // to page.
  const main = page.getByRole('main')
  await page.goto('/terms')
  await expect(main.getByRole('listitem')).toHaveCount(12)
  await main.getByRole('link', { name: 'disclaimer' }).click()
  await expect(main.getByRole('heading', { name: 'Scams' })).toBeVisible()
  await page.goBack()
  await main.getByRole('link', { name: 'privacy page' }).first().click()
  await expect(main.getByRole('heading', { name: 'Deleting your data' })).toBeVisible()
  await expect(main.getByRole('heading', { name: 'Session replay' })).toBeHidden()
  await main.getByRole('link', { name: 'contact us.' }).click()
  await expect(main.getByRole('link', { name: 'support@sandbox.test' })).toBeVisible()

  // The sample network has no board.
  const board = page.waitForResponse(/api\/team\?.*Board/)
  await page.goto('/about')
  // Until the answer is in, the board's heading would be missing in any case. The wait began
  // before the page was opened, so the response can't slip by.
  await (await board).finished()
  await expect(main.getByRole('heading', { name: 'Our volunteers' })).toBeVisible()
  await expect(main.getByRole('heading', { name: 'Our board' })).toBeHidden()
})

test("a member unfolds a question and contacts Ashcombe's volunteers", async ({ page }) => {
  await signIn(page, 'member', '/help')
  const answer = page.locator('#question-give')
  await expect(answer).toBeHidden()
  await page.getByRole('button', { name: 'How do I give something away?' }).click()
  await expect(answer).toBeVisible()

  const community = page.getByLabel('Which community is it about?')
  // selectOption wants the whole label and takes no pattern, so the text of the option that
  // mentions Ashcombe is read first.
  await community.selectOption({
    label: await community.getByRole('option', { name: /Ashcombe/ }).innerText(),
  })
  await page.getByRole('button', { name: 'Contact community volunteers' }).click()
  await expect(page).toHaveURL(/\/chats\/\d+/)
})

test.describe('the page for an old item', () => {
  test.use({ scale: 100 })

  test('shows a mosaic and a map, and leads to Give', async ({ page }) => {
    await page.goto('/what-to-do-with-an-old/chair')
    await expect(page.getByText(/\d+ (people are|person is) trovaning/)).toBeVisible()
    await expect(
      page.getByRole('img', { name: 'Photos of recent offers' }).locator('img').first(),
    ).toBeVisible()
    await expect(page.locator('.leaflet-marker-icon').first()).toBeAttached()
    await page.getByRole('link', { name: 'Give away my chair' }).click()
    await expect(page).toHaveURL(/\/give/)
  })

  test('says that the search has failed, and tries again', async ({ page }) => {
    // Only the first search fails. The one that the button starts gets past this route.
    await page.route('**/api/messages*', crash, { times: 1 })
    await page.goto('/what-to-do-with-an-old/chair')
    await page.getByRole('button', { name: 'Try again' }).click()
    await expect(page.locator('.leaflet-marker-icon').first()).toBeAttached()
  })

  test('shows its text without waiting for the search', async ({ page }) => {
    // A handler that neither answers nor continues leaves the request pending, so the heading has
    // to appear without any result.
    await page.route('**/api/messages*', () => {})
    await page.goto('/what-to-do-with-an-old/chair')
    await expect(page.getByRole('heading', { name: 'Got an old chair?' })).toBeVisible()
  })
})

test('every page of the toolkit is reached from its contents box', async ({ page }) => {
  await page.goto('/councils')
  const contents = page.getByRole('navigation', { name: 'Contents' })
  // Links with a # lead to sections, and are left out so that each remaining link is expected to
  // open another page.
  const pages = contents.locator('li a:not([href*="#"])')
  await expect(pages).toHaveCount(22)

  // all() doesn't wait for links to appear, so the count above has to come first.
  for (const link of await pages.all()) {
    const before = await page.title()
    await link.click()
    // The change of title shows that the new page has taken over. Without this wait, the checks
    // below could still examine the one before.
    await expect(page).not.toHaveTitle(before)
    await expect(page).toHaveTitle(/^Councils - /)
    // A section link is dead if it points into the current page and its hash matches no element.
    // Links into other pages are skipped, since their targets aren't in this document.
    const problems = await page.evaluate(() => ({
      tooWide: document.documentElement.scrollWidth > innerWidth,
      deadSections: [...document.querySelectorAll<HTMLAnchorElement>('main a[href*="#"]:not(.skip)')]
        .filter(({ pathname, hash }) => pathname === location.pathname && !document.querySelector(hash))
        .map(({ hash }) => hash),
    }))
    expect(problems, page.url()).toEqual({ tooWide: false, deadSections: [] })
  }
})

test('links to sections land on their headings, and Back closes the phone script', async ({ page }) => {
  await page.goto('/councils/bulkywaste')
  // The second round presses the link after the page has already been to the note, and it must
  // scroll there again.
  for (let round = 0; round < 2; round++) {
    await page.getByRole('link', { name: '[3]' }).click()
    await expect(page.locator('#foot3')).toBeInViewport()
  }

  await page.getByRole('link', { name: 'example telephone script' }).click()
  const heading = page.getByRole('heading', { name: 'Talking to residents about bulky waste' })
  // The heading has to come to rest about 90 pixels below the top of the window: from 85 up to,
  // but not including, 95 rounds to 9. Polling allows for the time that scrolling takes.
  await expect.poll(async () => Math.round((await heading.boundingBox())!.y / 10)).toBe(9)

  await page.getByRole('button', { name: 'example phone script' }).click()
  await expect(page.getByRole('dialog', { name: 'Example Phone Script' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  // Back has closed only the dialog, and the page beneath is still the same.
  await expect(heading).toBeVisible()
})

test('Back keeps the reading position, whether it closes a dialog or returns to the page', async ({
  page,
}) => {
  const position = () => page.evaluate(() => Math.round(scrollY))
  await installClock(page)
  await page.goto('/councils/workbest')
  await page.getByRole('link', { name: 'Bulky waste', exact: true }).click()
  await expect(page.locator('#bulkywaste')).toBeInViewport()

  await page.getByRole('button', { name: 'example phone script' }).click()
  await expect(page.getByRole('dialog')).toBeVisible()
  // Read while the dialog is open, as the figure to which the page must return once Back has
  // closed it.
  const atScript = await position()
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect.poll(position).toBe(atScript)
  // The browser has gone back first, and returns to the section's entry.
  await expect(page).toHaveURL(/#bulkywaste$/)

  const link = page.getByRole('link', { name: 'live stats', exact: true })
  await link.click()
  await expect(page).toHaveTitle('Statistics by Authority')
  await page.goBack()
  await expect(link).toBeInViewport()
  // Runs the page's timers for one second, so that a late scroll that moves the link out of view
  // would be noticed.
  await page.clock.runFor(1000)
  await expect(link).toBeInViewport()
})

test('a video loads only when it is pressed', async ({ page }) => {
  await page.goto('/councils/photosvideos#videos')
  const play = page.getByRole('button', { name: /^Play video/ })
  await expect(play).toBeVisible()
  // The play button is visible by now, so the missing iframe doesn't just mean that the page is
  // still loading.
  await expect(page.locator('iframe')).toHaveCount(0)
  await play.click()
  await expect(page.frameLocator('iframe').getByText('The video plays here')).toBeVisible()
})

test('a visitor finds Help in the footer of their home page, and rates the app', async ({
  page,
  context,
}) => {
  // The store opens in a page of its own, which a route on this page alone would not cover.
  await context.route('https://android.sandbox.test/**', (route) => route.fulfill({ body: 'The store' }))
  const declined = () => page.evaluate(() => localStorage.getItem('rateappnotagain'))
  await page.goto('/explore')
  await expect(page.getByRole('link', { name: 'Home' })).toBeVisible()
  await page.getByRole('navigation', { name: 'Footer' }).getByRole('link', { name: 'Contact' }).click()

  const rate = page.getByRole('button', { name: 'Rate the app' })
  await rate.click()
  await page.getByRole('button', { name: "Don't ask again" }).click()
  await expect(page.getByRole('dialog')).toBeHidden()
  expect(await declined()).toBe('true')

  // The button still opens the dialog after "Don't ask again".
  await rate.click()
  // Waiting starts before the press, or the new page could open unnoticed.
  const store = context.waitForEvent('page')
  await page.getByRole('button', { name: 'Rate now' }).click()
  await expect(await store).toHaveURL(/\/store\/apps\/details\?id=test.sandbox.tendrix$/)
  await expect(page.getByRole('dialog')).toBeHidden()
  // Choosing to rate has removed the stored 'true', and getItem gives null for a missing key.
  expect(await declined()).toBeNull()
})
