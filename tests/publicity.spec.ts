/*
 * Tests the review of publicity, where a moderator shares or hides items for the pages of their
 * communities. A card stays until it has been decided for its pages, so the number of cards is the
 * main measure of progress. Reading and acting use the same API address, so handlers that step in
 * have to let readings through. Held or unanswered requests make it visible whether a second press
 * sends anything.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from './helpers/app'
import { pauseClock } from './helpers/clock'
import { gate } from './helpers/requests'

/**
 * Limited to the main area, so that an article elsewhere on the page would not upset the counts.
 */
const cards = (page: Page) => page.getByRole('main').getByRole('article')
const EMPTY = 'There are no publicity items to review at the moment.'

test('a moderator shares and hides publicity until none is left', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 844 })
  await signIn(page, 'moderator', '/tendrix/publicity')
  const menuEntry = page.getByRole('link', { name: /^Publicity/ })
  await expect(cards(page)).toHaveCount(5)
  await expect(menuEntry).toContainText('5')
  await expect(cards(page).first().locator('iframe').contentFrame().getByText('Ten things')).toBeVisible()

  // The four presses take the cards from 5 to 4, 3, 2 and 1. "Share all" and "Hide all" settle a
  // card at once, and a button for one page does so when no other page is left.
  await cards(page).first().getByRole('button', { name: 'Share all' }).click()
  await expect(cards(page)).toHaveCount(4)
  await page.getByRole('button', { name: 'Hide all' }).click()
  await expect(cards(page)).toHaveCount(3)
  await page.getByRole('button', { name: /^Share on Ashcombe/ }).click()
  await expect(cards(page)).toHaveCount(2)
  await page.getByRole('button', { name: /^Hide for Birchley/ }).click()

  // An array makes the count part of the check: exactly one card, whose post is deleted. It can be
  // hidden but offers no sharing.
  await expect(cards(page)).toHaveText([/This post has been deleted/])
  await expect(cards(page).getByRole('button')).toHaveText([/Hide for Ashcombe/])
  await cards(page).getByRole('button').click()
  await expect(page.getByText(EMPTY)).toBeVisible()
  // At zero the number goes away altogether and is not shown as 0.
  await expect(menuEntry).not.toContainText(/\d/)
  // A fresh load shows that the decisions were stored and not just taken off the screen.
  await page.reload()
  await expect(page.getByText(EMPTY)).toBeVisible()
})

test('a page gets one request at a time, and is offered again after a refusal', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/publicity')
  const card = cards(page).nth(1)
  const target = card.getByRole('button', { name: /^Ashcombe/ })
  await expect(target).toBeVisible()

  const answer = gate()
  let requests = 0
  await page.route('**/api/socialactions', async (route) => {
    // Readings pass, so the count below covers actions alone.
    if (route.request().method() === 'GET') return route.continue()
    requests++
    await answer.opened
    await route.fulfill({ json: { ret: 2, status: 'The page is unlinked.' } })
  })
  // A double click and two more presses make four tries while the first is still unanswered. One
  // request may come of them.
  await target.dblclick()
  await card.getByRole('button', { name: 'Share all' }).click()
  await card.getByRole('button', { name: 'Hide all' }).click()
  answer.open()
  await expect(page.getByText(/^"Facebook post, .* ago": The page is unlinked\.$/)).toBeVisible()
  expect(requests).toBe(1)

  await page.unroute('**/api/socialactions')
  // With the handler gone, the same button works again, and the card leaves: 4 of 5 remain.
  await target.click()
  await expect(cards(page)).toHaveCount(4)
})

test('"Share all" says on which pages it has worked', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/publicity')
  await page.route('**/api/socialactions', (route) =>
    route.request().postDataJSON()?.uid === 3
      ? route.fulfill({ json: { ret: 2, status: 'The page is unlinked.' } })
      : route.continue(),
  )
  await cards(page).first().getByRole('button', { name: 'Share all' }).click()
  await expect(page.getByText('Shared on 1 of 2 pages. The page is unlinked.')).toBeVisible()
})

test("the dashboard's notice about unlinked pages leads to the community's settings", async ({ page }) => {
  await signIn(page)
  await page
    .locator('.notice', { hasText: '1 Facebook page has become unlinked.' })
    .getByRole('button')
    .click()
  // The link has to carry the community whose page is unlinked. The dollar sign keeps 1 from
  // matching 10 or 12.
  await expect(page.getByRole('link', { name: 'Relink' })).toHaveAttribute('href', /type=Page&groupid=1$/)
  await page
    .locator('.notice', { hasText: 'to get extra publicity' })
    .getByRole('link', { name: /Birchley/ })
    .click()
  await expect(page).toHaveURL('/tendrix/settings/2')
  await expect(page.getByText('Social Media').first()).toBeVisible()
})

test.describe('on a touch screen', () => {
  test.use({ hasTouch: true })

  test('a second tap does not share the card that has moved up', async ({ page }) => {
    await page.clock.install()
    await signIn(page, 'moderator', '/tendrix/publicity')
    await expect(cards(page)).toHaveCount(5)
    // With the clock stopped, no time passes for the app between the two taps, however slow the
    // test is.
    await pauseClock(page)
    const shareAll = page.getByRole('button', { name: 'Share all' }).first()
    await shareAll.tap()
    await expect(cards(page)).toHaveCount(4)

    // Requests are left unanswered from here on. A share set off by the second tap would keep its
    // button busy, so "false" means that the tap was ignored.
    await page.route('**/api/socialactions', () => {})
    await shareAll.tap()
    await expect(shareAll).toHaveAttribute('aria-busy', 'false')
  })
})
