/*
 * Counts requests rather than time. The first test validates a CSV of 200 donations and watches
 * how many user look-ups this causes in all and at once; the second follows the payment provider's
 * script over visits to pages with and without its button. `report` uses soft expectations, so a
 * figure above its limit doesn't stop the later ones.
 */
import { FIRST_GENERATED } from '../../sandbox/data/network'
import { expect, signIn, test } from '../helpers/app'
import { report, requestsDuring, SCALE, timeToShow } from './measure'
import { slowPhone } from './slowPhone'

test.use({ scale: SCALE })

test('validating 200 bank donations from 50 members', async ({ page }) => {
  await signIn(page, 'admin', '/tendrix/giftaid')
  await slowPhone(page)
  let running = 0
  let most = 0
  await page.route('**/api/user?*', async (route) => {
    // A look-up counts as running until the server has answered `route.fetch()`, so `most` ends as
    // the largest number that waited together.
    most = Math.max(most, ++running)
    const response = await route.fetch()
    running--
    await route.fulfill({ response })
  })
  const rows = Array.from({ length: 200 }, (_, n) => {
    // Rows 0, 50, 100 and 150 share one id, so the 200 rows name 50 members, four rows each. The
    // limit of 50 look-ups below therefore allows one per member, not one per row.
    const id = FIRST_GENERATED + (n % 50)
    return `01/07/2024,${n + 1},,GA ${id},person${id}@example.test,,,`
  })
  await page.getByLabel('CSV of donations').fill(['Date,Amt,,ID / GA from Tendrix,,,,', ...rows].join('\n'))

  const requests = await requestsDuring(page, async () => {
    await page.getByRole('button', { name: 'Validate CSV' }).click()
    await expect(page.getByRole('button', { name: 'Submit donations' })).toBeVisible({ timeout: 30_000 })
  })
  report('Look-ups', requests.filter((path) => path === '/api/user').length, '', 50)
  report('Look-ups at a time', most, '', 4)
})

test("the payment provider's script", async ({ page }) => {
  let loads = 0
  page.on('request', (request) => request.url().endsWith('/provider/donate.js') && loads++)
  await page.goto('/donated')
  await page.getByText('Happy trovaning!').waitFor()
  report('Loads without a button', loads, '', 0)

  for (let visit = 0; visit < 2; visit++) {
    // Moves inside the running app without loading a new document, so a script fetched for the
    // first button is still there for the second.
    await timeToShow(page, '/donate', 'img[title$="with PayPal"]')
    await timeToShow(page, '/donated', 'main h1')
  }
  report('Loads for two buttons', loads, '', 1)
})
