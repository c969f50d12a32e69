/*
 * Counts requests for two tasks that involve many members: exporting a community, and marking 200
 * items of feedback as seen. In the second, a route supplies the items and answers the marks
 * itself, so none of them reaches the server.
 */
import { expect, signIn, test } from '../helpers/app'
import { report, SCALE } from './measure'

test.describe.configure({ timeout: 300_000 })
test.use({ scale: SCALE })

test('the export of a large community', async ({ page }) => {
  await signIn(page, 'admin', '/tendrix/members/approved/1')
  await page.getByRole('article').first().waitFor()
  let requests = 0
  page.on('request', (request) => request.url().includes('/api/memberships') && requests++)
  // The wait begins before the click, as a download that started earlier than the wait would be
  // missed.
  const saved = page.waitForEvent('download', { timeout: 240_000 })
  await page.getByRole('button', { name: 'Export' }).click()
  await saved
  report('requests for the export', requests, '', 55)
})

test('marking 200 items of feedback as seen', async ({ page }) => {
  let [marked, underWay, most] = [0, 0, 0]
  await page.route('**/api/memberships*', async (route) => {
    if (route.request().postDataJSON()?.happinessid) {
      most = Math.max(most, ++underWay)
      // Holds each mark for 50 ms so that marks sent together overlap here. If ten arrive at once,
      // `underWay` climbs to 10 before the first is let go, and `most` keeps that number.
      await new Promise((resolve) => setTimeout(resolve, 50))
      underWay--
      marked++
      return route.fulfill({ json: { ret: 0 } })
    }
    const answer = await (await route.fetch()).json()
    // Copies the first member of the real answer under ids 1 to 200.
    const members = Array.from({ length: 200 }, (_, n) => ({ ...answer.members[0], id: n + 1 }))
    return route.fulfill({ json: { ...answer, members } })
  })
  await signIn(page, 'moderator', '/tendrix/members/feedback')
  await page.getByRole('button', { name: 'Mark all as seen' }).click()
  await expect.poll(() => marked, { timeout: 60_000 }).toBeGreaterThanOrEqual(200)
  report('marks under way at once', most, '', 10)
})
