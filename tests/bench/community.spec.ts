/*
 * Measures the noticeboard map and counts the requests for a page of stories. Each test first
 * signs in on the settings page and lets those requests pass, so that they stay out of what is
 * measured next.
 */
import { signIn, test } from '../helpers/app'
import { report, requestsDuring, SCALE, timeToShow } from './measure'
import { slowPhone } from './slowPhone'

test.describe.configure({ timeout: 120_000 })
test.use({ scale: SCALE })

const MARKER = '.leaflet-marker-icon'

test('the map of 2,000 noticeboards', async ({ page }) => {
  await requestsDuring(page, () => signIn(page, 'member', '/settings'))
  await slowPhone(page)
  await page.evaluate(() => performance.clearResourceTimings())
  await timeToShow(page, '/noticeboards', MARKER)
  const sinceAnswer = await page.evaluate(() => {
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    // The latest matching request is taken, as the markers wait for its answer. Subtracting its
    // end leaves the page's own work.
    return performance.now() - requests.findLast(({ name }) => name.includes('/api/noticeboard'))!.responseEnd
  })
  report('usable after the answer', sinceAnswer, 'ms', 1000)
  report('marker elements', await page.locator(MARKER).count(), '', 199)
})

test('a page of stories', async ({ page }) => {
  await requestsDuring(page, () => signIn(page, 'member', '/settings'))
  const paths = await requestsDuring(page, () => timeToShow(page, '/stories/1', 'main article'))
  report('requests for stories', paths.filter((path) => path === '/api/stories').length, '', 1)
})
