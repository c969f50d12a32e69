/*
 * Plays through the browse page as a member, a moderator, a newcomer and a visitor: areas by
 * travel time, the map, searches and the way back from a post. The cards in the list are the main
 * evidence; post 402 shows whether an area reaches as far as 20 minutes. Where the order of events
 * matters, a route holds, refuses or fails requests, so that the order doesn't depend on the speed
 * of the machine. Several tests change an account through `actAs`, outside the page, so that what
 * the page has kept differs from what the server holds.
 */
import type { Page } from '@playwright/test'
import { actAs, expect, signIn, signInThroughDialog, test } from './helpers/app'
import {
  browseAs,
  card,
  cards,
  clusters,
  map,
  pan,
  recordMapQueries,
  restartWithLockedMap,
  searchPlace,
  searchPosts,
} from './helpers/browsing'
import { followLink } from './helpers/followLink'
import { crash, gate } from './helpers/requests'
import { expectSaved } from './helpers/savedState'

const homeArea = (page: Page) => page.getByRole('group', { name: 'Travel time: (from SB1 1AA)' })
/** The place in the list of a post that is 20 minutes from home. Its card is drawn only near the screen. */
const beyondReach = (page: Page) => page.locator('#post-402')

for (const width of [390, 1280]) {
  test(`a member widens the travel time, searches and opens a post at ${width} pixels`, async ({ page }) => {
    await page.setViewportSize({ width, height: 844 })
    await browseAs(page, 'member')
    await expect(card(page, 'Deckchairs')).toBeVisible()
    // The place is checked instead of the card, because a missing card might just be far from the
    // screen.
    await expect(beyondReach(page)).toHaveCount(0)

    await homeArea(page).getByRole('slider').fill('20')
    await expect(beyondReach(page)).toBeAttached()

    await page.getByPlaceholder('Search posts').fill('camping')
    // Typing alone leaves the list as it is; Enter starts the search.
    await expect(card(page, 'Deckchairs')).toBeVisible()
    await page.getByPlaceholder('Search posts').press('Enter')
    // An array demands exactly as many cards as it has entries, so nothing but the camping set may
    // remain.
    await expect(cards(page)).toHaveText([/Camping set/])
    // The wait starts before the press, or a quick request could be missed. It is awaited after
    // the dialog has shown.
    const reported = page.waitForRequest((request) => !!request.postData()?.includes('messageview'))
    await cards(page).getByRole('button', { name: 'See details and reply' }).click()
    await expect(page.getByRole('dialog')).toContainText('Used for one wet weekend')
    expect((await reported).postDataJSON()).toMatchObject({ variant: 'isochrone' })
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).first().click()
    await expect(page.getByRole('dialog')).toBeHidden()

    await searchPosts(page, 'zeppelin')
    await expect(page.getByText("Sorry, we didn't find anything.")).toBeVisible()
    await page.getByPlaceholder('Search posts').clear()
    await expect(card(page, 'Deckchairs')).toBeVisible()
  })
}

test('a member replies to a post that a search found, and Back returns to the results', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await browseAs(page, 'member')
  await searchPosts(page, 'camping')
  await card(page, 'Camping set').getByRole('button', { name: 'See details and reply' }).click()
  await page.getByLabel('Your reply:').fill('Could I collect tomorrow?')
  await page.getByRole('button', { name: 'Send reply' }).click()
  await expect(page).toHaveURL(/\/chats\/\d+$/)
  await expect(page.getByText('Could I collect tomorrow?').last()).toBeVisible()

  await page.goBack()
  await expect(page.getByPlaceholder('Search posts')).toHaveValue('camping')
  await expect(cards(page)).toHaveText([/Camping set/])
})

test('the list follows the areas until the map is panned, with one request for each move', async ({
  page,
}) => {
  // Recording starts before the page opens, so that its first two queries are in the list. `asked`
  // reads the list afresh on each call, which polling needs.
  const queries = recordMapQueries(page)
  const asked = () => queries.map(({ subaction }) => subaction)
  await browseAs(page, 'member')
  await expect(page.locator('.fadedMarker').first()).toBeAttached()
  expect(asked()).toEqual(['isochrones', 'inbounds'])

  await page.getByRole('button', { name: 'Zoom out' }).click()
  // Zooming costs a third query but doesn't change the list, which still follows the areas.
  await expect.poll(asked).toHaveLength(3)
  await expect(beyondReach(page)).toHaveCount(0)

  await pan(page, 40)
  // Panning makes the list follow the map instead: the post beyond the areas appears, and no
  // marker is faded any more.
  await expect(beyondReach(page)).toBeAttached()
  await expect(page.locator('.fadedMarker')).toHaveCount(0)
  expect(asked()).toHaveLength(4)

  // Pressing the home takes the list back to the areas, so the far post leaves it again.
  await page.getByRole('button', { name: /where your postcode is/ }).press('Enter')
  await expect(beyondReach(page)).toHaveCount(0)

  await page.getByLabel('Communities to view').selectOption('Dunmere Trovana')
  await expect(page.getByRole('region', { name: 'Dunmere Trovana' })).toBeVisible()
  await expect(cards(page).first()).toContainText('Dunmere')

  await searchPlace(page, 'SB9 9ZZ')
  await expect(page.getByText('There are no posts in this area at the moment.')).toBeVisible()
  await expect(page.getByRole('region', { name: 'Dunmere Trovana' })).toBeHidden()
})

test('quick changes of an area carry the latest choices, and a refused one goes back', async ({ page }) => {
  await browseAs(page, 'member')
  const sent: unknown[] = []
  const saving = gate()
  await page.route('**/api/isochrone', async (route) => {
    sent.push(route.request().postDataJSON())
    await saving.opened
    // The count is read after the gate has opened. The first two requests reach the server, and
    // the third gets a refusal in an ordinary answer.
    await (sent.length < 3 ? route.continue() : route.fulfill({ json: { ret: 3, status: 'Not now' } }))
  })

  await homeArea(page).getByTitle('Walk').click()
  await homeArea(page).getByTitle('Show further posts').click()
  // The gate opens after both presses, so the second choice is made while the first is still
  // unanswered.
  saving.open()
  // The later request carries both choices: 20 minutes from the second press and Walk from the
  // first.
  await expect
    .poll(() => sent)
    .toMatchObject([
      { minutes: 15, transport: 'Walk' },
      { minutes: 20, transport: 'Walk' },
    ])

  await homeArea(page).getByTitle('Cycle').click()
  await expect.poll(() => sent).toHaveLength(3)
  // The refused Cycle gives way to Walk, the last choice that was saved, and the 20 minutes stay.
  await expect(homeArea(page).getByTitle('Walk')).toHaveAttribute('aria-pressed', 'true')
  await expect(homeArea(page).getByRole('slider')).toHaveValue('20')
})

test('a member adds and removes an area, and sees everybody’s on the overview', async ({ page }) => {
  await browseAs(page, 'member')
  await page.getByRole('button', { name: 'Add location' }).click()
  const form = page.locator('form', { hasText: 'New Postcode:' })
  const add = form.getByRole('button', { name: 'Add location' })
  await form.getByLabel('Nickname (e.g. Work):').fill('Island')
  await form.getByTitle('Walk').click()
  await form.getByLabel('New Postcode:').fill('SB1 2BB')
  // A postcode close to an existing area takes the button away; a distant one brings it back,
  // which the press below relies on.
  await expect(form).toContainText('You already see the posts near this postcode.')
  await expect(add).toBeHidden()
  await form.getByLabel('New Postcode:').fill('SB9 9ZZ')
  await add.click()

  const island = page.getByRole('group', { name: 'Travel time from Island: (SB9 9ZZ)' })
  await expect(island.getByRole('slider')).toHaveValue('20')
  await expect(form).toBeHidden()
  await island.getByRole('button', { name: 'Remove' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click()
  await expect(island).toBeHidden()

  await page.goto('/isochrones')
  await map(page).locator('canvas').waitFor()
  // Larger areas lie around it.
  await map(page).click()
  await expect(page.getByText('Slider at 44% by Cycle')).toBeVisible()
})

for (const view of ['nearby', 'mygroups'])
  test(`the map opens on the areas around a postcode that was set on another device, with ${view}`, async ({
    page,
  }) => {
    const { me } = await actAs(page, 'member', 'GET', '/session', { components: ['me'] })
    // `view` is set again on every call, because `me.settings` is from before the first one and
    // would bring the old view back.
    const save = (changes: object) =>
      actAs(page, 'member', 'PATCH', '/session', {
        settings: { ...me.settings, browseView: view, ...changes },
      })
    await save({})
    await browseAs(page, 'member')
    await expect(cards(page).first()).toBeVisible()
    const { locations } = await actAs(page, 'member', 'GET', '/locations', { typeahead: 'SB5 5EE' })
    await save({ mylocation: locations[0] })
    // Without the areas from before, the page waits for the new ones.
    await expectSaved(page, 'transport')
    // The new areas are held back until the map shows its buttons, so they are certain to arrive
    // after it is drawn.
    const areas = gate()
    await page.route('**/api/isochrone*', areas.hold)
    await page.reload()
    await map(page).scrollIntoViewIfNeeded()
    await expect(page.getByRole('button', { name: 'Zoom in' })).toBeVisible()
    areas.open()
    await expect(page.getByRole('button', { name: /where your postcode is/ })).toBeInViewport()
  })

/** Saves a newcomer's postcode as another device does. */
async function moveNewcomer(page: Page, postcode: string) {
  const { me } = await actAs(page, 'newcomer', 'GET', '/session', { components: ['me'] })
  const { locations } = await actAs(page, 'newcomer', 'GET', '/locations', { typeahead: postcode })
  // The other settings are sent back unchanged, so that the postcode is the one difference.
  const settings = { ...me.settings, mylocation: locations[0] }
  await actAs(page, 'newcomer', 'PATCH', '/session', { settings })
}

test('a postcode that was changed before the first visit brings none of the old posts', async ({ page }) => {
  // The order matters: areas are asked for at SB1 1AA, which has posts, and then the postcode
  // moves to SB5 5EE, which has none. Any card would come from the old place.
  await moveNewcomer(page, 'SB1 1AA')
  await actAs(page, 'newcomer', 'GET', '/isochrone')
  await moveNewcomer(page, 'SB5 5EE')
  await browseAs(page, 'newcomer')
  await expect(page.getByText('There are no posts in this area at the moment.')).toBeVisible()
  await expect(cards(page)).toHaveCount(0)
})

test('Browse shows the posts around a nearby postcode that is saved while it opens', async ({ page }) => {
  await moveNewcomer(page, 'SB1 2BB')
  await actAs(page, 'newcomer', 'GET', '/isochrone')
  const areas = gate()
  await page.route('**/api/isochrone?*', areas.hold)
  // Waited for from before the sign-in. When it arrives, the page has already received an answer
  // about posts for SB1 2BB, and the postcode changes while the areas are still held.
  const early = page.waitForResponse('**/api/messages?*isochrones*')
  await signIn(page, 'newcomer', '/browse')
  await early
  await moveNewcomer(page, 'SB1 1AA')
  areas.open()
  await expect(card(page, 'Deckchairs')).toBeVisible()
})

test('Browse follows a postcode that is still being saved when it opens', async ({ page }) => {
  await moveNewcomer(page, 'SB5 5EE')
  await signIn(page, 'newcomer', '/settings')
  await page.getByLabel('Your postcode:').fill('SB1 1AA')
  const saving = gate()
  await page.route('**/api/session', saving.hold)
  const sent = page.waitForRequest('**/api/session')
  await page.getByRole('button', { name: 'Save your postcode' }).click()
  // The page is left once the save is on its way; leaving sooner could mean that there is none to
  // follow.
  await sent
  await followLink(page, '/browse')
  // The server still has SB5 5EE, so the list is empty at first, and the posts appear when the
  // save gets through.
  await expect(page.getByText('There are no posts in this area at the moment.')).toBeVisible()
  saving.open()
  await expect(card(page, 'Deckchairs')).toBeVisible()
})

test('a member switches to their communities, filters, and locks the map for good', async ({ page }) => {
  await browseAs(page, 'member')
  await page.getByRole('button', { name: 'all my communities' }).click()
  await expect(page.getByRole('button', { name: 'nearby instead' })).toBeVisible()
  await page.getByLabel('Type of posts to view').selectOption('Just WANTEDs')
  await expect(cards(page).first()).toContainText(/wanted/i)
  // The word boundaries leave words such as 'offered' out of the match.
  await expect(cards(page).filter({ hasText: /\boffer\b/i })).toHaveCount(0)

  await searchPlace(page, 'Dunmere')
  await expect(cards(page).first()).toContainText('Dunmere')
  await page.getByTitle('Lock the map to this area').first().click()
  await page.getByRole('dialog', { name: 'Map Locked' }).getByRole('button', { name: 'OK' }).click()

  await restartWithLockedMap(page)
  await expect(page.getByRole('button', { name: 'Zoom in' })).toBeHidden()
  await expect(page.getByLabel('Type of posts to view')).toHaveValue('Wanted')
  await expect(cards(page).first()).toContainText('Dunmere')

  await page.getByRole('button', { name: 'Unlock map and search...' }).click()
  await searchPlace(page, 'Ashcombe')
  await expect(page.getByRole('button', { name: 'Zoom in' })).toBeVisible()
  await expect(cards(page).first()).toContainText('Ashcombe')

  await page.getByRole('button', { name: 'Hide map' }).click()
  await page.getByLabel('Type of posts to view').selectOption('All posts')
  await searchPosts(page, 'camping')
  await expect(cards(page)).toHaveText([/Camping set/])
  await page.getByRole('button', { name: 'Show map of posts' }).click()
  await expect(clusters(page)).toHaveCount(1)
})

test('the home on the map leaves the clusters around it free to press', async ({ page }) => {
  await browseAs(page, 'member')
  await page.getByRole('button', { name: 'all my communities' }).click()
  const home = map(page).getByRole('button', { name: /where your postcode is/ })
  await expect(home).toBeVisible()
  await expect(clusters(page).first()).toBeVisible()
  // A trial runs Playwright's checks without pressing, and it fails if another element, such as
  // the home, would receive the press.
  for (const cluster of await clusters(page).all()) await cluster.click({ trial: true })
})

test('a visitor signs in on a link with a search, whose failure can be retried', async ({ page }) => {
  await page.route('**/api/microvolunteering?*', (route) => route.fulfill({ json: { ret: 0 } }))
  // In place before the page opens, because the link itself starts the search.
  await page.route('**/api/messages?*searchmess*', crash)
  await signInThroughDialog(page, 'member', '/browse/camping')
  await expect(page.getByText("Sorry, this didn't load.")).toBeVisible()
  await expect(page.getByText("Sorry, we didn't find anything.")).toBeHidden()

  await page.unroute('**/api/messages?*searchmess*')
  const retry = page.getByRole('button', { name: 'Try again' })
  // Another search that fails may still be on its way, since the map has moved.
  await expect(async () => {
    // `isVisible` answers at once without waiting. The short limit on the cards ends a round
    // early, so a button that shows up later is pressed in the next one.
    if (await retry.isVisible()) await retry.click()
    await expect(cards(page)).toHaveText([/Camping set/], { timeout: 3000 })
  }).toPass()
  await expect(page.getByPlaceholder('Search posts')).toHaveValue('camping')
})

test('a member without an area gives their postcode and gets one', async ({ page }) => {
  await browseAs(page, 'moderator')
  await expect(page.getByText("What's your postcode?")).toBeVisible()
  await page.getByPlaceholder('Type postcode').fill('SB1 1AA')
  await expect(homeArea(page)).toBeVisible()
  await expect(card(page, 'Deckchairs')).toBeVisible()
  await expect(page.getByRole('button', { name: /where your postcode is/ })).toBeInViewport()
})

test('a postcode can be chosen again when its area has failed to load', async ({ page }) => {
  await browseAs(page, 'moderator')
  const postcode = page.getByPlaceholder('Type postcode')
  await expect(postcode).toBeVisible()
  // `times: 1` fails one request and lets the next through, so the second attempt can succeed
  // without `unroute`.
  await page.route('**/api/isochrone?*', crash, { times: 1 })
  await postcode.fill('SB1 1AA')
  await expect(page.getByText('Sorry, something went wrong')).toBeVisible()
  // Filling in the same text again would change nothing in the field, so it is emptied first.
  await postcode.clear()
  await postcode.fill('SB1 1AA')
  await expect(homeArea(page)).toBeVisible()
})

test('a member without a position is sent on to explore', async ({ page }) => {
  await browseAs(page, 'newcomer')
  await expect(page).toHaveURL('/explore')
})

test.describe('in a long list', () => {
  test.use({ scale: 10 })

  test('Back returns to the post that was on screen', async ({ page }) => {
    await browseAs(page, 'member')
    // A turn of the wheel moves 1500 pixels at most, so passing 6000 takes at least five of them.
    await expect(async () => {
      await page.mouse.wheel(0, 1500)
      expect(await page.evaluate(() => scrollY)).toBeGreaterThan(6000)
    }).toPass({ intervals: [100] })
    const placeOf = (id: number) =>
      page.locator(`#post-${id}`).evaluate((post) => post.getBoundingClientRect().top)
    const remembered = () => page.evaluate(() => history.state as { msgid: number; cardTop: number })
    // The state may lag behind the scrolling, so this waits until it matches the screen. A
    // precision of -1 allows a difference of less than 5 pixels: 120 against 124 passes, 120
    // against 126 doesn't.
    await expect(async () => {
      const { msgid, cardTop } = await remembered()
      expect(await placeOf(msgid)).toBeCloseTo(cardTop, -1)
    }).toPass({ timeout: 10_000 })

    const { msgid, cardTop } = await remembered()
    const post = page.locator(`#post-${msgid}`)
    // A dispatched event presses the link without scrolling it into view, which a real `click`
    // might do and so alter the position being tested.
    await post
      .getByRole('link', { name: /Trovana/ })
      .first()
      .dispatchEvent('click')
    await expect(page).toHaveURL(/explore/)
    await page.goBack()
    await expect(post).toBeInViewport()
    await expect.poll(() => placeOf(msgid)).toBeCloseTo(cardTop, -1)
    expect(await page.evaluate(() => scrollY)).toBeGreaterThan(4000)
  })
})
