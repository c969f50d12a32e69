/*
 * Drives real maps in a browser with mouse, keyboard and touch, and reads the result from text
 * that the page prints about them. In the Maps section that text counts the views and gives zoom
 * and centre, so a test can tell whether a gesture moved the map at all. Gestures begin at a spot
 * from freeSpot, which scrolls the map into view before it measures, because mouse and touch work
 * in viewport coordinates. The Places section is read by pressing a button that prints the current
 * spot.
 */
import type { Locator, Page } from '@playwright/test'
import { pauseClock } from './helpers/clock'
import { expect, test } from './helpers/controls'

// One build is enough for all of them.
test.describe.configure({ mode: 'default' })

/** A free spot near the bottom left corner of the section's map. */
async function freeSpot(section: Locator) {
  const map = section.getByRole('group', { name: 'Map' })
  // A first tile shows that Leaflet has set the map up; a gesture made earlier could be lost.
  await expect(map.locator('.leaflet-tile').first()).toBeAttached()
  // The scroll has to be instant: with a smooth one the box below would be measured while the page
  // is still moving.
  await map.evaluate((element) => element.scrollIntoView({ block: 'center', behavior: 'instant' }))
  const { x, y, height } = (await map.boundingBox())!
  // A map at 100, 200 that is 400 px high gives 120, 575.
  return { x: x + 20, y: y + height - 25 }
}

async function drag(page: Page, { x, y }: { x: number; y: number }) {
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x + 120, y, { steps: 4 })
  await page.mouse.up()
}

test('a map splits clusters, finds places, shows names as text and can be locked', async ({
  page,
  section,
}) => {
  const maps = section('Maps')
  const view = maps.getByText(/View \d/)
  await expect(view).toContainText('View 1: zoom 10')

  await maps.getByRole('button', { name: 'Birchley' }).hover()
  // The tags have to appear as characters. If the name were inserted as HTML, they would be
  // missing from the text.
  await expect(maps.getByRole('tooltip')).toHaveText('Birchley <b>& District</b>')
  await maps.getByRole('button', { name: 'Pin' }).click()
  await expect(maps.getByText('Dropped at 52.42, -1.32')).toBeVisible()

  const clusters = maps.getByRole('button', { name: /posts/ })
  const before = await clusters.count()
  await clusters.first().press('Enter')
  await expect(view).toContainText('zoom 11')
  // Polled, because the new clusters may be drawn later than the zoom is printed.
  await expect.poll(() => clusters.count()).toBeGreaterThan(before)

  await maps.getByRole('combobox').fill('Dunm')
  await maps.getByRole('option', { name: 'Dunmere' }).click()
  await expect(view).toContainText('at 52.90, -1.20')
  await expect(maps.getByRole('combobox')).toHaveValue('')
  await expect(clusters).toHaveCount(0)

  await maps.getByLabel('Locked').check()
  await expect(maps.getByRole('button', { name: 'Zoom in' })).toBeHidden()
  // match gives an array with one string, which Number reads as that number: "View 5: zoom 14"
  // gives 5.
  const moves = Number((await view.innerText()).match(/\d+/))
  await drag(page, await freeSpot(maps))
  await maps.getByLabel('Locked').uncheck()
  await maps.getByRole('button', { name: 'Zoom out' }).click()
  // Only the zoom may count as a new view. With 5 views before, a drag that got through the lock
  // would lead to View 7 and another longitude.
  await expect(view).toHaveText(new RegExp(`View ${moves + 1}: zoom 13 at 52.90, -1.20`))
})

test.describe('on a touch screen', () => {
  test.use({ hasTouch: true })

  test('one finger scrolls the page over a map, and two move the map', async ({ page, section }) => {
    const maps = section('Maps')
    // Playwright's own touchscreen can only tap, so the swipes are sent through the DevTools
    // protocol, which needs Chromium.
    const screen = await page.context().newCDPSession(page)
    async function swipe(fingers: number, right: number, up: number) {
      const { x, y } = await freeSpot(maps)
      // The fingers stand 60 px apart, one above the other, and move together. With right = 1 and
      // up = 0, the second one ends at x + 90, y - 60.
      const at = (moved: number) =>
        Array.from({ length: fingers }, (_, id) => ({
          id,
          x: x + moved * right,
          y: y - id * 60 - moved * up,
        }))
      await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) })
      for (const moved of [30, 60, 90])
        await screen.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(moved) })
      await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    }

    await expect(maps.getByText(/View 1/)).toBeVisible()
    // The hint shows only for a moment.
    await pauseClock(page)
    // Scrolls the map into place before the position is read. Otherwise the scrolling that swipe
    // does through freeSpot could pass for the finger's work.
    await freeSpot(maps)
    const scrolled = await page.evaluate(() => scrollY)
    await swipe(1, 0, 1)
    expect(await page.evaluate(() => scrollY)).toBeGreaterThan(scrolled)
    await expect(maps.getByText('Use two fingers to move the map')).toBeVisible()
    await page.clock.resume()
    await expect(maps.getByText('View 1: zoom 10 at 52.53, -1.50')).toBeVisible()
    await swipe(2, 1, 0)
    // The world is 256 * 1024 = 262144 px wide at zoom 10, so 90 px are about 0.12 degrees.
    // Dragging to the right moves the centre west, from -1.50 to about -1.62.
    await expect(maps.getByText(/View 2: zoom 10 at 52.5\d, -1.6/)).toBeVisible()
  })
})

test('a spot is chosen by name, by the device and by dragging', async ({ page, context, section }) => {
  const places = section('Places')
  // Waiting starts before the typing, or a quick request could be missed.
  const request = page.waitForRequest(/geocoder/)
  await places.getByLabel("See what's near you").fill('Dunm')
  expect(new URL((await request).url()).searchParams.get('bbox')).toMatch(/^-7\.57\d+,49/)
  await places.getByRole('option', { name: 'Dunmere' }).click()
  await expect(places.getByText('Place: Dunmere at 52.9, -1.2')).toBeVisible()

  // Presses the button anew at each call, so polling it reads the current spot and not an old
  // output.
  async function spot() {
    await places.getByRole('button', { name: 'Read the spot' }).click()
    return places.locator('output').innerText()
  }
  // The map may still be loading, and other controls may move it until they have loaded.
  await expect.poll(spot).toMatch(/^53\.9\d, -2\.52$/)
  // Drags again until the longitude has changed, since a single drag may be undone while the page
  // loads. The drag is horizontal, so the longitude is what tells.
  await expect(async () => {
    await drag(page, await freeSpot(places))
    expect(await spot()).not.toContain('-2.52')
  }).toPass()

  // Permission and position have to be in place before the button asks the browser for them.
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ latitude: 51.5, longitude: -0.12 })
  await places.getByRole('button', { name: 'Find my location' }).click()
  await expect.poll(spot).toBe('51.50, -0.12')
  await expect(places.locator('img[src*="/tile/16/"]').first()).toBeVisible()
})
