/*
 * Checks that the user search leaves the other tools' files and group lists unloaded, and times
 * the group grid on a slowed page. Presses and the first showing of the grid are timed by code
 * inside the page, which keeps Playwright's own round trips out of the numbers.
 */
import type { Locator } from '@playwright/test'
import { signIn, test } from '../helpers/app'
import { keystrokeTime, report, requestsDuring } from './measure'
import { slowPhone } from './slowPhone'

/** Presses a button; resolves to the milliseconds until the next paint. */
const pressTime = (button: Locator) =>
  button.evaluate(async (element: HTMLElement) => {
    const start = performance.now()
    element.click()
    // A frame callback runs before the paint and a timeout set in it runs after, so the time
    // includes the script, style and layout of that frame.
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    return performance.now() - start
  })

test('Find User loads none of the other tools', async ({ page }) => {
  const heavyFiles: string[] = []
  // Listening starts before the sign-in, so files of the very first load count too.
  page.on('request', (request) => {
    if (/ListGroups|createEditor|ChartDrawing/.test(request.url())) heavyFiles.push(request.url())
  })

  const paths = await requestsDuring(page, async () => {
    await signIn(page, 'support', '/tendrix/support/14')
    await page.getByRole('region', { name: 'Chats' }).waitFor()
  })
  report('lists of groups fetched', paths.filter((path) => path === '/api/groups').length, '', 0)
  report('grid, editor and chart files loaded', heavyFiles.length, '', 0)
})

test('the grid of 500 groups', async ({ page }) => {
  await signIn(page, 'support', '/tendrix/support')
  await page.getByRole('tab', { name: 'List Groups' }).click()
  const fetchGroups = page.getByRole('button', { name: 'Fetch Groups' })
  await fetchGroups.waitFor()
  await slowPhone(page)

  const shown = await fetchGroups.evaluate(async (button: HTMLElement) => {
    // Emptied so that `find` below meets the request of this click and not an earlier one.
    performance.clearResourceTimings()
    button.click()
    do await new Promise(requestAnimationFrame)
    while (!document.querySelector('[role=cell]'))
    await new Promise((resolve) => setTimeout(resolve))
    const answer = performance.getEntriesByType('resource').find(({ name }) => name.includes('/api/groups'))
    return performance.now() - (answer as PerformanceResourceTiming).responseEnd
  })
  report('grid shown after the answer', shown, 'ms', 1000)

  for (const name of ['Region', 'Founded', 'Lat']) {
    // Without `exact`, 'Lat' would match every button whose name contains these letters.
    report(`sorting by ${name}`, await pressTime(page.getByRole('button', { name, exact: true })), 'ms', 200)
  }

  await page.getByRole('button', { name: 'Filter Short Name' }).click()
  report('filtering', await keystrokeTime(page.getByLabel('Value'), 'thornb'), 'ms', 200)
})
