/*
 * Fills six forms, then types in the last and checks that the other five neither change nor cause
 * requests. The observers start only after the filling, which would otherwise count as changes.
 */
import { expect, signIn, test } from '../helpers/app'
import { keystrokeTime, report, requestsDuring } from './measure'
import { slowPhone } from './slowPhone'

test.describe.configure({ timeout: 120_000 })

test('typing in one of six forms leaves the others alone', async ({ page }) => {
  // The header fetches its logo a few seconds after the start.
  const logo = page.waitForResponse('**/api/logo*')
  await signIn(page, 'member', '/give')
  const names = page.getByLabel('What is it?')
  await requestsDuring(page, async () => {
    for (let n = 0; n < 6; n++) {
      // The first form is already there, so five clicks make six.
      if (n) await page.getByRole('button', { name: 'Add another item' }).click()
      await names.nth(n).fill(`Kettle ${n}`)
      await page.getByLabel('Please give a few details:').nth(n).fill('Works well.')
    }
  })
  // Waiting here keeps the logo out of the requests that must be none below.
  await logo
  await slowPhone(page)

  const others = await page.evaluateHandle(() => {
    const seen = { changes: 0 }
    // The last section is left out because it is the one typed in.
    for (const form of [...document.querySelectorAll('main section')].slice(0, -1)) {
      const options = { childList: true, subtree: true, characterData: true, attributes: true }
      new MutationObserver(({ length }) => (seen.changes += length)).observe(form, options)
    }
    return seen
  })
  const requests = await requestsDuring(page, async () => {
    report('a keystroke with six forms open', await keystrokeTime(names.last(), ' with a lid'), 'ms', 50)
  })
  expect(requests).toEqual([])
  report('changes in the other forms', await others.evaluate(({ changes }) => changes), '', 0)
})
