/*
 * Works through the moderators' queues for events and volunteer opportunities, from the cards on
 * the page to the server and back. The tests sign in as a moderator directly on a queue and find a
 * card by its region, named by label and id. What other people do meanwhile goes through actAs,
 * which calls the API under another role while the page stays open, so the page has to notice the
 * change itself.
 */
import { actAs, expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { installClock } from './helpers/clock'
import { loseAnswer } from './helpers/requests'

/**
 * Each queue gets one width, so the narrow layout is tried on events and the wide one on
 * opportunities.
 */
const QUEUES = [
  { path: 'communityevents', label: 'Event', menu: 'Events', width: 390 },
  { path: 'volunteering', label: 'Opportunity', menu: 'Volunteering', width: 1280 },
]

for (const { path, label, menu, width } of QUEUES) {
  test(`a moderator empties the ${menu} queue`, async ({ page }) => {
    await page.setViewportSize({ width, height: 844 })
    await signIn(page, 'moderator', `/tendrix/${path}`)
    const review = (id: number) => page.getByRole('region', { name: `${label} ${id}` })
    const entry = page.locator(`a[href="/tendrix/${path}"]`).first()

    // The poster of number 13 has left.
    await expect(button(review(13), 'Approve')).toBeVisible()
    await expect(button(review(13), 'Chat')).toBeHidden()
    await expect(button(review(12), 'Chat')).toBeVisible()

    await button(review(13), 'Edit').click()
    const dialog = page.getByRole('dialog', { name: /^Edit/ })
    await dialog.getByLabel('Where is it?').fill('The green')
    await button(dialog, 'Save Changes').click()
    await expect(dialog).toBeHidden()
    await expect(review(13)).toContainText('The green')

    // Every card must be gone before the next is pressed. The empty-queue text afterwards shows
    // that nothing but these three was waiting.
    for (const [id, action] of [
      [13, 'Approve'],
      [12, 'Delete'],
      [11, 'Approve'],
    ] as const) {
      await button(review(id), action).click()
      await expect(review(id)).toBeHidden()
    }
    await expect(page.getByText('to review at the moment.')).toBeVisible()
    // A string has to match the whole text, so a count left beside the menu's name would fail
    // here.
    if (width > 1000) await expect(entry).toHaveText(menu)
  })
}

test('new work leaves an open editor alone, and a failed approval leaves its card', async ({ page }) => {
  const clock = await installClock(page)
  await signIn(page, 'moderator', '/tendrix/communityevents')
  const review = page.getByRole('region', { name: 'Event 13' })
  await button(review, 'Edit').click()
  const place = page.getByLabel('Where is it?')
  await place.fill('Half typed')

  const { id } = await actAs(page, 'member', 'POST', '/communityevent', { title: 'Apple day' })
  await actAs(page, 'member', 'PATCH', '/communityevent', { id, action: 'AddGroup', groupid: 1 })
  // Moves the page's clock on by 31 seconds instead of waiting for them.
  await clock.skip(31_000)
  const showNew = page.getByText('Show 1 new event')
  await expect(showNew).toBeAttached()
  await expect(place).toHaveValue('Half typed')
  await button(page.getByRole('dialog'), 'Cancel').click()
  await showNew.click()
  await expect(page.getByRole('link', { name: 'Apple day' })).toBeVisible()

  // The HTTP answer succeeds and only ret tells of the failure, so the card must not leave on the
  // status code alone.
  await page.route('**/api/communityevent', (route) => route.fulfill({ json: { ret: 2, status: 'No luck' } }))
  await button(review, 'Approve').click()
  await expect(page.getByText('No luck')).toBeVisible()
  await expect(review).toBeVisible()
})

test('a card leaves when a colleague has deleted its event, or the answer to Delete is lost', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/communityevents')
  const review = (id: number) => page.getByRole('region', { name: `Event ${id}` })
  await expect(review(13)).toBeVisible()
  await actAs(page, 'support', 'DELETE', '/communityevent', { id: 13 })
  await button(review(13), 'Approve').click()
  await expect(review(13)).toBeHidden()

  // Only one request loses its answer. The card has to go although the page never hears that the
  // deletion worked.
  await page.route('**/api/communityevent', loseAnswer, { times: 1 })
  await button(review(12), 'Delete').click()
  await expect(review(12)).toBeHidden()
})
