/*
 * Reads the statistics pages as a visitor does: charts, reports on an authority with their map and
 * tables, and the heat map. Charts and the heat map are canvases without text, so their pixels are
 * read instead, while areas on a map are found by the fill colour of their outlines. One test
 * works out a report's figures from the API and compares them with the page. Others hold back or
 * replace answers of the dashboard request to see a report while it loads or after it has failed.
 */
import type { Page, Route } from '@playwright/test'
import { expect, test } from './helpers/app'
import { mayLeave } from './helpers/mayLeave'

const impact = (page: Page) => page.getByRole('region', { name: 'Impact' })
const outlines = (page: Page, colour: string) => page.locator(`.leaflet-overlay-pane path[fill="${colour}"]`)

test('a visitor reads the statistics of the network and of communities', async ({ page }) => {
  await page.goto('/stats')
  await expect(impact(page)).toContainText('totals over the last 12 months')
  await expect(page.locator('canvas')).toHaveCount(6)
  // Kept for comparison, so that a community's page cannot pass by showing the network's figures.
  const network = await impact(page).innerText()

  await page.goto('/stats/ashcombe')
  await expect(page).toHaveTitle('Statistics for ashcombe')
  await expect(page.locator('canvas')).toHaveCount(6)
  expect(await impact(page).innerText()).not.toBe(network)

  await page.goto('/stats/Farrow')
  await expect(page.getByText('There are no figures for this time.')).toHaveCount(6)

  await page.goto('/stats/Atlantis')
  await expect(page.getByText('there is no such community')).toBeVisible()
})

test('a chart can be read on a darkened page, as it has a white ground of its own', async ({ page }) => {
  await page.goto('/stats')
  // Returns red, green, blue and opacity of the top left pixel. A canvas without a ground gives
  // [0, 0, 0, 0] there, so the last 255 matters as much as the others.
  const corner = () =>
    page
      .locator('canvas')
      .first()
      .evaluate((canvas: HTMLCanvasElement) => [...canvas.getContext('2d')!.getImageData(0, 0, 1, 1).data])
  await expect.poll(corner).toEqual([255, 255, 255, 255])
})

test("finds the county's report, changes its period and switches views", async ({ page }) => {
  await page.goto('/stats/authorities')
  await page.getByLabel('Council or local authority').fill('Mid')
  await page.getByRole('option', { name: /Midshire/ }).click()
  // Each separate part of a path starts with M, so two of them mean that the area is drawn in more
  // than one part.
  await expect(outlines(page, 'blue')).toHaveAttribute('d', /M.+M/)

  const month = await page.getByLabel('Last month').inputValue()
  const year = await impact(page).innerText()
  // A first month far after the last one must be refused, and the figures must stay as they were.
  await page.getByLabel('First month').fill('2999-01')
  await page.getByRole('button', { name: 'Update' }).click()
  await expect(page.getByRole('alert')).toContainText("can't be before the first")
  expect(await impact(page).innerText()).toBe(year)

  await page.getByLabel('First month').fill(month)
  await page.getByRole('button', { name: 'Update' }).click()
  // With both ends set to the same month, the \1 asks for the same text twice, as in "Mar 24 - Mar
  // 24".
  await expect(impact(page)).toContainText(/(\w{3} \d\d) - \1/)
  expect(await mayLeave(page)).toBe(true)

  const get = async (path: string) => (await page.request.get(`/api${path}`)).json()
  // Adds up the weight of the chosen month, counting each community by its overlap: 200 kilograms
  // at an overlap of 0.5 add 100. The request runs on to 2999, so entries of other months are left
  // out by their date.
  let kilograms = 0
  for (const { id, overlap } of (await get('/authority?id=2')).authority.groups) {
    const { dashboard } = await get(
      `/dashboard?components[0]=Weight&group=${id}&start=${month}-01&end=2999-01-01`,
    )
    for (const { date, count } of dashboard.Weight) if (date.startsWith(month)) kilograms += count * overlap
  }
  // Rounds to a tenth of a tonne: 1234 kilograms become 12 and then 1.2. The table below shows
  // whole kilograms instead, as 1,234.
  await expect(page.getByText(`${Math.round(kilograms / 100) / 10} TONNES REUSED`)).toBeVisible()

  await page.getByRole('button', { name: 'Show tables' }).click()
  await expect(page.getByRole('row', { name: /^Kilograms reused -/ })).toContainText(
    Math.round(kilograms).toLocaleString('en'),
  )
  await page.getByRole('button', { name: 'Switch between map and tables' }).click()
  await expect(outlines(page, 'blue')).toHaveAttribute('d', /M.+M/)
  await expect(outlines(page, 'grey').first()).toBeAttached()

  await page.emulateMedia({ media: 'print' })
  // A search by role skips hidden elements, so buttons that are merely hidden on paper count as
  // gone. The search for canvases counts hidden ones too.
  await expect(page.getByRole('button', { name: /Back|Update/ })).toHaveCount(0)
  await expect(page.locator('canvas')).toHaveCount(2)
})

test('a report says what is missing or has failed', async ({ page }) => {
  await page.goto('/stats/authority/99')
  await expect(page.getByText('there is no such authority')).toBeVisible()
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(page).toHaveURL('/stats/authorities')

  await page.goto('/stats/authority/3')
  await expect(page.getByText('0 TONNES REUSED')).toBeVisible()

  // One answer comes without its figures; the next request reaches the server, so trying again can
  // work.
  await page.route('**/api/dashboard*', (route) => route.fulfill({ json: { ret: 0 } }), { times: 1 })
  await page.goto('/stats/authority/4')
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect(outlines(page, 'grey')).toHaveCount(1)
  await expect(outlines(page, 'blue')).toHaveCount(0)
})

test('a report shows its area while it loads, and stops when another is opened', async ({ page }) => {
  const held: Route[] = []
  // Routes are collected and left unanswered, which keeps the report in its loading state for as
  // long as the test needs.
  await page.route('**/api/dashboard*', (route) => void held.push(route))
  await page.goto('/stats/authority/2')
  await expect(page.getByText('0 of 20 communities')).toBeVisible()
  await expect(outlines(page, 'blue')).toHaveAttribute('d', /M.+M/)
  await expect.poll(() => held.length).toBe(4)

  // Changes the page without a reload, which would end the old requests by itself. As pushState
  // fires no event, popstate is sent by hand for the app to notice.
  await page.evaluate(() => {
    history.pushState(null, '', '/stats/authority/99')
    dispatchEvent(new PopStateEvent('popstate'))
  })
  await expect(page.getByText('there is no such authority')).toBeVisible()
  // Taking the routes out empties the list, so whatever is in it at the end was requested after
  // the report was left. A request that was broken off may have no response, hence the question
  // mark.
  for (const route of held.splice(0)) {
    await route.continue()
    await (await route.request().response())?.finished()
  }
  // A request that the answers caused would leave before this one.
  await page.evaluate(async () => void (await fetch('/api/authority?id=3')))
  expect(held).toHaveLength(0)
})

test('a map drawn on a phone keeps its size on paper', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await page.goto('/stats/authority/1')
  await expect(impact(page)).toBeVisible()
  const map = page.getByRole('group', { name: 'Map' })
  const { width, height } = (await map.boundingBox())!
  await page.emulateMedia({ media: 'print' })
  await page.setViewportSize({ width: 794, height: 1123 })
  // Compares width and height alone, as the map may move on the paper.
  expect(await map.boundingBox()).toMatchObject({ width, height })
})

test('the heat map is redrawn on zooming in', async ({ page }) => {
  const redPixels = () =>
    page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
      // The data holds four numbers per pixel, so every fourth index is a red value and the next
      // one its green. A pixel of 255, 0, 0 at index 8 counts, since 8 % 4 is 0, 255 is above 240
      // and data[9] is below 40.
      return data.filter((red, at) => at % 4 === 0 && red > 240 && data[at + 1]! < 40).length
    })
  await page.goto('/stats/heatmap')
  // Waits for the first drawing. Counting earlier could give 0, and then the map would pass
  // without being redrawn after the zoom.
  await expect.poll(redPixels).toBeGreaterThan(0)
  const before = await redPixels()
  await page.getByRole('button', { name: 'Zoom in' }).click()
  await expect.poll(redPixels).toBeGreaterThan(before)
})
