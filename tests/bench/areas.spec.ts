/*
 * Measures the map of all areas and the requests that one community's map makes, in a network of
 * the size SCALE. Signing in comes before the phone is slowed down, so that only the map is timed
 * at that speed.
 */
import { expect, signIn, test } from '../helpers/app'
import { map } from '../helpers/browsing'
import { report, requestsDuring, SCALE, timeToShow } from './measure'
import { slowPhone } from './slowPhone'

test.describe.configure({ timeout: 300_000 })
test.use({ scale: SCALE })

test('the areas of 500 communities', async ({ page }) => {
  await requestsDuring(page, () => signIn(page))
  await slowPhone(page)
  // Entries from signing in are dropped, so that find meets the request made for this map.
  await page.evaluate(() => performance.clearResourceTimings())
  await timeToShow(page, '/tendrix/map', '.leaflet-pane canvas')
  const sinceAnswer = await page.evaluate(() => {
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    // Both times count from the same origin, so their difference is the time since the answer
    // arrived.
    return performance.now() - requests.find(({ name }) => name.includes('grouptype='))!.responseEnd
  })
  report('the map after the answer', sinceAnswer, 'ms', 2000)
  await expect(map(page).locator('path')).toHaveCount(0)

  const time = await page.getByLabel('Areas to Review').evaluate(async (box: HTMLElement) => {
    const start = performance.now()
    box.click()
    // The timeout set within a frame runs after that frame's work, so drawing is included in the
    // time.
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    return performance.now() - start
  })
  report('their overlaps', time, 'ms', 500)
})

test("a move of a community's map", async ({ page }) => {
  const count = (paths: string[]) => paths.filter((path) => path === '/api/locations').length
  report(
    'requests for the first view',
    count(await requestsDuring(page, () => signIn(page, 'moderator', '/tendrix/map/1'))),
    '',
    1,
  )
  const zoom = () => page.getByRole('button', { name: 'Zoom in' }).click()
  report('requests for a zoom', count(await requestsDuring(page, zoom)), '', 1)
})
