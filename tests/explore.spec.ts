/*
 * Follows people through the pages for finding communities: the map with its posts, links to
 * places and regions, a community's own page, joining and leaving, and the live scenes. The map
 * helpers come from a shared module, while the tests here count requests, hold them back or let
 * them fail. Listeners and waits are set up before the step that triggers the request, since one
 * that has already passed can't be caught.
 */
import type { Locator } from '@playwright/test'
import { expect, signIn, signInThroughDialog, test } from './helpers/app'
import {
  card,
  cards,
  clusters,
  map,
  recordMapQueries,
  restartWithLockedMap,
  searchPlace,
  zoom,
} from './helpers/browsing'
import { pauseClock } from './helpers/clock'
import { crash, gate } from './helpers/requests'

/**
 * Builds the address of a place, with name and box as JSON encoded into the path. The box may be
 * of any shape, so that a test can also pass a broken one.
 */
const placeLink = (bbox: unknown) =>
  `/explore/place/${encodeURIComponent(JSON.stringify({ name: 'The village', bbox }))}`

for (const width of [390, 1280]) {
  test(`a visitor finds a town on the map and opens a post at ${width} pixels`, async ({ page }) => {
    await page.setViewportSize({ width, height: 844 })
    let lists = 0
    // Counts the requests for the list of communities. The region, Back and the search happen
    // within one page load, so the check for 1 further down shows that the list is reused.
    page.on('request', (request) => request.url().includes('/api/groups') && lists++)
    await page.goto('/explore')
    await page.getByRole('link', { name: 'Wales' }).click()
    await expect(card(page, 'Eastmoor').getByRole('link', { name: 'Contact volunteers' })).toBeVisible()
    await page.goBack()
    await expect(page.getByRole('link', { name: 'Wales' })).toBeVisible()

    await searchPlace(page, 'Dunmere')
    await expect(page.getByRole('button', { name: 'Join Dunmere Trovana', exact: true })).toBeVisible()
    await expect(cards(page).first()).toContainText('front garden')
    expect(lists).toBe(1)

    // Takes the leading number of each cluster, so "12 posts" counts as 12. With no clusters on
    // the map the result is -Infinity, and polling for a number above 5 simply goes on.
    const largest = async () =>
      Math.max(...(await clusters(page).allInnerTexts()).map((text) => parseInt(text)))
    await zoom(page, 'out')
    await expect.poll(largest).toBeGreaterThan(5)
    const count = await largest()
    // Opens the largest cluster by keyboard, found by the number its name starts with. Its posts
    // must then spread over smaller clusters.
    await map(page)
      .getByRole('button', { name: new RegExp(`^${count} ?posts`) })
      .first()
      .press('Enter')
    await expect.poll(largest).toBeLessThan(count)

    await cards(page).first().getByRole('button', { name: 'See details and reply' }).click()
    await expect(page.getByRole('dialog')).toContainText('Collection from the front garden.')
  })
}

test('a map that fails to load says so, and loads at the next try', async ({ page }) => {
  await page.route('**/assets/map-*', (route) => route.abort())
  await page.goto('/explore')
  const failure = page.getByRole('alert').filter({ hasText: "Sorry, we couldn't load the map." })
  await expect(failure).toBeVisible()
  // Unblocked before the press, so only a real second attempt at loading can clear the message.
  await page.unroute('**/assets/map-*')
  await failure.getByRole('button', { name: 'Try again' }).click()
  await expect(page.locator('.leaflet-container')).toBeVisible()
  await expect(failure).toHaveCount(0)
})

test('a map that loads only once its page was left is there after Back', async ({ page }) => {
  // Holds back the map's code until open is called, so it surely arrives after the visitor has
  // left the page.
  const library = gate()
  await page.route('**/assets/map-*', library.hold)
  const asked = page.waitForRequest('**/assets/map-*')
  await page.goto('/explore')
  await asked
  await page.getByRole('link', { name: 'Wales' }).click()
  await expect(page.getByRole('link', { name: 'Wales' })).toBeHidden()
  library.open()
  await expect(page.getByRole('button', { name: 'Zoom in' })).toBeVisible()
  // The map was set up while another page was shown. It must now stand in view along with the
  // first page's links.
  await page.goBack()
  await expect(page.getByRole('link', { name: 'Wales' })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Zoom in' })).toBeInViewport()
})

test('the map steps out once from a village, and then stays where it is put', async ({ page }) => {
  const queries = recordMapQueries(page)
  await page.goto(
    placeLink([
      [53.01, -1.09],
      [52.99, -1.11],
    ]),
  )
  await expect(card(page, 'Plates').first()).toBeVisible()

  // The map has already widened its view to find posts. Zooming in afterwards must stick, so
  // exactly these three posts remain.
  await zoom(page, 'in')
  await zoom(page, 'in')
  await expect(cards(page)).toHaveText([/Firewood/, /Hay net/, /Water butt/])
  // Choosing a type has to filter the posts that are already there, without another query.
  const asked = queries.length
  await page.getByLabel('Type of posts to view').selectOption('Just WANTEDs')
  await expect(cards(page)).toHaveText([/Hay net/])
  expect(queries).toHaveLength(asked)
})

test('links name a location, a region or a place, and win over a locked map', async ({ page }) => {
  await signIn(page, 'newcomer', '/explore')
  await page.getByRole('button', { name: /^Lock the map/ }).click()
  // From here on a locked map is remembered, and each link below has to win over it.
  await restartWithLockedMap(page)

  await page.goto('/explore/location/SB1%201AA')
  await expect(cards(page).first()).toContainText('Ashcombe')
  await expect(page).toHaveTitle(/Explore Trovana communities in SB1 1AA/)

  // A leading space and mixed capitals must still lead to Wales.
  await page.goto('/explore/region/%20wALES')
  await expect(card(page, 'Eastmoor')).toBeVisible()
  await page.goto('/explore/region/Atlantis')
  await expect(page.getByText("That region isn't valid.")).toBeVisible()
  // Two plain numbers are no pair of corners, so the page has to report an error and not draw a
  // map from them.
  await page.goto(placeLink([1, 2]))
  await expect(page.getByText('Something went wrong.')).toBeVisible()
})

test("a community's page shows its header and posts, and tells a wrong name from a failure", async ({
  page,
}) => {
  await page.goto('/explore/Ashcombe/144')
  const header = page.getByRole('region', { name: 'Ashcombe Trovana' })
  await expect(header).toContainText('Welcome to Ashcombe.')
  await expect(header).toContainText('Ashcombe Council')
  await expect(header.getByTitle('Morwenna Ash')).toBeVisible()
  await expect(cards(page).first()).toContainText('Camping set')
  // Waits until the list has arrived below the linked post. Only then does the count of one show
  // that the list doesn't repeat that post.
  await expect(cards(page).nth(1)).toBeAttached()
  await expect(card(page, 'Camping set')).toHaveCount(1)
  await expect(page).toHaveTitle('Ashcombe Trovana')

  // The community may also be given by its number. A missing post must not take the other posts
  // down with it.
  await page.goto('/explore/1/999999')
  await expect(page.getByText('Sorry, that message is no longer available.')).toBeVisible()
  await expect(card(page, 'Camping set')).toBeAttached()

  const invalid = page.getByText('That community name is invalid - please check it.')
  await page.goto('/explore/Nowhere')
  await expect(invalid).toBeVisible()
  // The name can't be looked up now, which is no proof that it is wrong, so the page must offer
  // another try instead.
  await page.route('**/api/group?*', crash)
  await page.goto('/explore/Coldwater')
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible()
  await expect(invalid).toBeHidden()
})

test("members' pages show no pending post after a visit to the console", async ({ page }) => {
  const pending = page.waitForResponse('**/api/messages?*Pending*')
  await signIn(page, 'moderator', '/tendrix/messages/pending/1')
  const posts: { id: number; groups: { collection: string }[] }[] = (await (await pending).json()).messages
  // Keeps the posts that are pending in all their groups; one that is approved somewhere may
  // rightly be shown to members.
  const ids = posts
    .filter(({ groups }) => groups.every(({ collection }) => collection === 'Pending'))
    .map(({ id }) => id)
  await expect(cards(page).first()).toBeVisible()

  const linked = page.waitForResponse(`**/api/message?*id=${ids[0]}*`)
  // Moves to the members' page inside the running app. A normal load would throw away what the
  // console has fetched, and with it the mix-up this test looks for.
  await page.evaluate((path) => {
    history.pushState(null, '', path)
    dispatchEvent(new PopStateEvent('popstate'))
  }, `/explore/Ashcombe/${ids[0]}`)
  // The pending post's own answer must be in before its absence means anything.
  await linked
  await expect(card(page, 'Camping set')).toBeAttached()
  // One selector covers all the posts: for ids 7 and 8 it is "#msg-7, #post-7,#msg-8, #post-8".
  await expect(page.locator(ids.map((id) => `#msg-${id}, #post-${id}`).join())).toHaveCount(0)
})

test('a newcomer joins through a link and leaves, and Back does not join again', async ({ page }) => {
  let joins = 0
  page.on('request', (request) => {
    // The header names the intended method, so joining is told apart from leaving and from
    // reading.
    if (request.url().includes('/memberships') && request.headers()['x-http-method-override'] === 'PUT')
      joins++
  })
  await page.goto('/explore/Birchley')
  const members = page.getByText(/current trovanar/)
  const before = await members.innerText()
  await page.getByRole('button', { name: 'Join this community' }).click()
  await expect(page).toHaveURL('/explore/join/2')
  await signInThroughDialog(page, 'newcomer', '/explore/join/2')
  await expect(page).toHaveURL('/explore/Birchley')
  await expect(members).not.toHaveText(before)

  await page.getByRole('button', { name: 'Leave' }).click()
  await expect(page.getByRole('button', { name: 'Join this community' })).toBeVisible()
  await expect(members).toHaveText(before)
  // Back must reach the community's page and not the joining link, which would add the newcomer
  // again.
  await page.goBack()
  await expect(page).toHaveURL('/explore/Birchley')
  await expect(page.getByRole('button', { name: 'Join this community' })).toBeVisible()
  expect(joins).toBe(1)

  // The joining link takes a number; a name in its place leads to the start of the map pages.
  await page.goto('/explore/join/Birchley')
  await expect(page).toHaveURL('/explore')
})

test('the live map shows posts arriving, and hand-overs play on a phone', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  // Installed before the page loads, so that its timers run on the clock which the test controls.
  await page.clock.install()
  await page.goto('/livemap')
  const posts = map(page).getByText(/^On \w+/)
  await expect(posts.first()).toBeAttached()
  await page.clock.fastForward('02:00')
  await expect(posts).toHaveCount(20)

  // Each scene lasts only a moment, so the test moves the clock.
  await pauseClock(page)
  await page.goto('/visualise')
  // Plays half a second at a time and stops as soon as the element exists. The clock then stands
  // still, so the scene can't move on before the checks that follow.
  const playUntil = (shown: Locator) =>
    expect(async () => {
      await page.clock.runFor(500)
      expect(await shown.count()).toBeGreaterThan(0)
    }).toPass({ intervals: [100] })
  await playUntil(page.getByAltText('Trovanar'))
  await expect(page.getByAltText('Trovanar').first()).toBeInViewport()
  await playUntil(page.getByText('May I collect?'))
  await expect(page.getByText('May I collect?')).toBeInViewport()
  await expect(page.getByAltText('post')).toBeInViewport()
})
