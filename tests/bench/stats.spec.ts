/*
 * Measures the statistics pages on a slowed page: the table of a report and its number of
 * simultaneous requests, then a heat map of 150,000 points after its answer and after a zoom. The
 * two helpers wait inside the page for a moment that Playwright can't observe directly, so they
 * have to be started before the action that brings it about. Their times and the resource timings
 * share the page's clock and can be subtracted.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from '@playwright/test'
import { expect, test } from '../helpers/app'
import { report, timeToShow } from './measure'
import { slowPhone } from './slowPhone'

test.describe.configure({ timeout: 120_000 })

test('the report on twenty communities', async ({ page }) => {
  let open = 0
  let mostOpen = 0
  await page.route(/\/api\/(dashboard|authority)/, async (route) => {
    mostOpen = Math.max(mostOpen, ++open)
    // An answer takes at least 200 ms, so requests that are sent together overlap and are counted
    // as such.
    const [response] = await Promise.all([route.fetch(), sleep(200)])
    open--
    await route.fulfill({ response })
  })
  await page.goto('/stats/authorities')
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  await slowPhone(page)
  report('report', await timeToShow(page, '/stats/authority/2', 'table'), 'ms', 2500)
  report('requests at a time', mostOpen, '', 4)
})

/** Resolves to the time of the frame after the heat is next drawn. */
const nextDrawing = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        // Kept before the method is replaced, since the replacement still has to draw. A second
        // call wraps the first replacement, whose promise is already settled.
        const { putImageData } = CanvasRenderingContext2D.prototype
        CanvasRenderingContext2D.prototype.putImageData = function (image: ImageData, x: number, y: number) {
          Reflect.apply(putImageData, this, [image, x, y])
          requestAnimationFrame(() => resolve(performance.now()))
        }
      }),
  )

/** Resolves to the time at which the map's next zoom animation ends. */
const endOfZoom = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const pane = document.querySelector('.leaflet-map-pane')!
        new MutationObserver(() => {
          // The class list also changes when the animation begins, so the class has to be absent
          // for the end to count.
          if (!pane.classList.contains('leaflet-zoom-anim')) resolve(performance.now())
        }).observe(pane, { attributeFilter: ['class'] })
      }),
  )

test('150,000 heat points', async ({ page }) => {
  // A grid of 500 latitudes by 300 longitudes: for `n` = 501 the point lies at 50.5125, -4.98 with
  // a count of 17.
  const heatmap = Array.from({ length: 150_000 }, (_, n) => ({
    lat: 50.5 + (n % 500) / 80,
    lng: -5 + Math.floor(n / 500) / 50,
    count: 1 + (n % 97),
  }))
  await page.goto('/stats/authorities')
  await page.route('**/api/dashboard*', (route) => route.fulfill({ json: { ret: 0, heatmap } }))
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  await slowPhone(page)

  const [drawn] = await Promise.all([nextDrawing(page), timeToShow(page, '/stats/heatmap', 'canvas')])
  const answered = await page.evaluate(() => {
    const entries = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    return entries.findLast(({ name }) => name.includes('heatmap=true'))!.responseEnd
  })
  report('heat after the answer', drawn - answered, 'ms', 2000)

  const [redrawn, moved] = await Promise.all([
    nextDrawing(page),
    endOfZoom(page),
    page.getByRole('button', { name: 'Zoom in' }).click(),
  ])
  report('heat after a move', redrawn - moved, 'ms', 300)
})
