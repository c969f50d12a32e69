/*
 * Follows visitors and members who give money or time, from the donate button to the month's
 * figures and the badge of supporters. The answers of the provider and of the API are replaced at
 * the network where a test needs a failure, a delay or certain amounts. Such routes are set before
 * the page is opened, because the page asks while it loads.
 */
import type { Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { gate } from './helpers/requests'

const donateButton = (page: Page) => page.getByRole('button', { name: 'Donate to Trovana with PayPal' })

for (const width of [390, 1280]) {
  test(`a visitor donates and sees the month's figures at ${width} pixels`, async ({ page }) => {
    await page.setViewportSize({ width, height: 844 })
    const payments: string[] = []
    // Once there is a listener, Playwright no longer dismisses dialogs by itself, so each one has
    // to be accepted here or the page would stand still.
    page.on('dialog', (payment) => {
      payments.push(payment.message())
      void payment.accept('3')
    })
    await page.goto('/donate')
    await expect(page.getByText('Our sort code is 00-00-00')).toBeVisible()

    await donateButton(page).getByText('Donate').click()
    await donateButton(page).getByAltText('Donate Donate with PayPal').click()
    // The text and the picture inside the button were each clicked once, so two payments are
    // expected and not one or three.
    await expect.poll(() => payments).toEqual(Array(2).fill(expect.stringContaining('SANDBOX002510')))

    await page.goto('/donations-this-month')
    await expect(
      page.getByRole('img', { name: "£1,234 raised of this month's target of £2,000" }),
    ).toBeVisible()
    await expect(page.getByRole('heading', { name: '£1,234 Raised' })).toBeVisible()
  })
}

for (const trouble of ['fails', 'hangs']) {
  test(`when the provider's script ${trouble} the button opens the fundraising page`, async ({
    page,
    context,
  }) => {
    // In the case 'hangs' the handler returns without an answer, so the request stays open for as
    // long as the page does.
    await page.route('**/provider/donate.js', (route) => trouble === 'fails' && route.abort())
    // The fundraising page opens in a new tab, which only a route on the context reaches.
    await context.route('https://donate.sandbox.test/', (route) => route.fulfill({ body: 'Fundraising' }))
    // A script that never arrives can hold back the load event, and waiting for that would end in
    // a timeout.
    await page.goto('/donate', { waitUntil: 'commit' })
    const opened = context.waitForEvent('page')
    await donateButton(page).click()
    await expect(await opened).toHaveURL('https://donate.sandbox.test/')
  })
}

test('a month without donations shows an empty thermometer', async ({ page }) => {
  await page.route('**/api/donations*', (route) =>
    route.fulfill({ json: { ret: 0, donations: { target: '350.75', raised: null } } }),
  )
  await page.goto('/donations-this-month')
  await expect(page.getByRole('img', { name: "£0 raised of this month's target of £350" })).toBeVisible()
})

test('the advert moves nothing when it arrives', async ({ page }) => {
  const answer = gate()
  // The answer waits for `open` below, so the page can be measured while the advert is still
  // missing.
  await page.route(/api\/messages\?.*limit=15/, (route) => answer.opened.then(() => route.fallback()))
  await signIn(page, 'member', '/myposts')
  const advert = page.locator('aside[aria-label=Advertisement]')
  // The height of the place before anything is in it. The same number afterwards means that the
  // content below did not move.
  const reserved = await advert.evaluate((place) => place.clientHeight)
  await expect(advert).toBeHidden()

  answer.open()
  await expect(advert.getByTitle('Item picture')).toBeVisible()
  expect(await advert.evaluate((place) => place.clientHeight)).toBe(reserved)
})

for (const path of ['/settings', '/chats']) {
  test(`a member who declined before donates time from a badge on ${path}`, async ({ page }) => {
    // Changed before the sign-in, so that the page loads the member with the earlier refusal.
    await actAs(page, 'member', 'PATCH', '/user', { id: 5, trustlevel: 'Declined' })
    await signIn(page, 'member', path)
    await page.getByRole('button', { name: 'Supporter', exact: true }).click()
    await page.getByRole('button', { name: 'Donate time' }).click()
    // The disabled button also keeps the offer from being made twice.
    await expect(page.getByRole('button', { name: 'Donating time. Thanks!' })).toBeDisabled()
  })
}

test('a visitor who wants to donate time is asked to sign in', async ({ page }) => {
  await page.goto('/message/171')
  await page.getByRole('button', { name: 'Supporter', exact: true }).click()
  await page.getByRole('button', { name: 'Donate time' }).click()
  const login = page.getByRole('dialog', { name: "Let's get trovaning!" })
  await login.getByRole('button', { name: 'Close' }).click()
  await expect(login).toBeHidden()
})
