/*
 * Opens the donation requests from the page of controls and checks their words, their amounts and
 * what is recorded about a choice. The answer of `/abtest` decides which variant a dialog shows,
 * so the tests replace it before they open one. `choiceRecorded` then catches the request that
 * reports the press. Its promise has to be created before the click and awaited after it, or the
 * request could be over before anybody listens.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './helpers/controls'
import { crash } from './helpers/requests'

// The score is that of the last button.
const VARIANTS = [
  ['buttons1', 'please donate £1 to', ['£1'], 1],
  ['link1', 'please donate £1 to', ['£1'], 1],
  ['buttons3', 'please donate £3 to', ['£3'], 3],
  ['link3', 'please donate £3 to', ['£3'], 3],
  ['buttons1510', 'raise £350 for this community.', ['£1', '£5', '£10'], 10],
  ['quote', 'Be like Ruth', ['£1', '£5', '£10'], 10],
  ['paypal1510minutes', 'across the UK for 7 minutes. Can you help?', ['£1', '£5', '£10'], 10],
  ['buttons2510', 'please donate to', ['£2', '£5', '£10'], 10],
  ['buttons51025', 'please donate to', ['£5', '£10', '£25'], 25],
  ['whatyoucanrunning', 'please donate what you can', ['Donate'], 5],
  ['video', 'Click the amount to donate:', ['£2', '£5', '£10'], 10],
  ['buttonsmonthly', 'please set up a monthly donation', ['Donate'], 5],
] as const

/**
 * The address must end in `/abtest`, which leaves out the requests that ask for a variant, as
 * those have a query. Of the rest, only a body with an `action` is a choice. A request without a
 * body gives null and is passed over.
 */
const choiceRecorded = async (page: Page) =>
  (
    await page.waitForRequest(
      (request) => request.url().endsWith('/abtest') && request.postDataJSON()?.action,
    )
  ).postDataJSON()

test('each variant asks in its own way and scores a donation', async ({ page }) => {
  test.slow()
  // The amount typed here is 7, which is the score of no variant. A score taken from the payment
  // rather than from the button would therefore fail.
  page.on('dialog', (payment) => payment.accept('7'))
  const dialog = page.getByRole('dialog', { name: /Please help keep Ashcombe.* running/ })
  const buttons = dialog.getByRole('button', { name: 'Donate to Trovana' })

  for (const [variant, text, labels, score] of VARIANTS) {
    // Playwright asks the route added last first, so each round's variant wins over those of the
    // rounds before.
    await page.route('**/api/abtest?*', (route) => route.fulfill({ json: { ret: 0, variant: { variant } } }))
    await page.getByRole('button', { name: 'Ask for a community', exact: true }).click()
    await expect(dialog).toContainText(text)
    await expect(buttons).toHaveText([...labels])
    const recorded = choiceRecorded(page)
    // With buttons of £1, £5 and £10 this presses £10, and the score has to be 10.
    await buttons.last().click()
    expect(await recorded).toMatchObject({ uid: 'donation', variant, score })
    await dialog.getByRole('button', { name: 'Close' }).last().click()
    // The next round may open its dialog only when this one is gone, as both match the same
    // locator.
    await expect(dialog).toBeHidden()
  }
  // Twelve dialogs were opened, but the provider's script may be added to the page only once.
  await expect(page.locator('script[src*="donate.js"]')).toHaveCount(1)
})

test("past a community's target it shows the network's figures, also without a variant", async ({ page }) => {
  // Without a variant from the server, the dialog must still ask, and it falls back to £1.
  await page.route('**/api/abtest?*', crash)
  await page.getByRole('button', { name: 'Ask for a community past its target' }).click()
  const dialog = page.getByRole('dialog', { name: 'Please help keep Trovana running' })
  await expect(dialog).toContainText('raise £2000 across the UK.')
  await expect(dialog).toContainText('please donate £1')
  await expect(dialog.getByRole('heading', { name: '£1,234 Raised' })).toBeVisible()
  await expect(dialog).not.toContainText('general fund')
})

test('the monthly banner records the choice and then goes to the provider', async ({ page }) => {
  // The body of the form is sent back as the page, so the text at the end shows exactly what the
  // provider would receive.
  await page.route('**/cgi-bin/webscr', (route) => route.fulfill({ body: route.request().postData()! }))
  const recorded = choiceRecorded(page)
  await page.getByRole('button', { name: /donating £1 per month/ }).click()
  // The choice has to be out before the form leaves the page, since a request that has not started
  // by then may be lost.
  expect(await recorded).toMatchObject({ uid: 'donationmonthy', variant: 'gallery' })
  await expect(page.locator('body')).toHaveText(
    'cmd=_s-xclick&hosted_button_id=SANDBOXMONTH1&os0=Supporter1&on0=&currency_code=GBP',
  )
})
