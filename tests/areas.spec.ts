/*
 * Drives the map on which moderators edit areas, and checks both what the page shows and what the
 * server keeps. Most tests open a map, zoom until a label appears, select an area by tapping its
 * path and then work on the name and the outline text. Where a colleague interferes, a request is
 * sent through actAs while the page still holds its older copy. A path with the stroke #990000 is
 * taken for the selected area throughout.
 */
import type { Page } from '@playwright/test'
import { actAs, expect, signIn, test, type SignIn } from './helpers/app'
import { map, zoom } from './helpers/browsing'
import { button } from './helpers/buttons'
import { followLink } from './helpers/followLink'
import { readAgain } from './helpers/readAgain'

const details = (page: Page) => page.getByRole('region', { name: 'Area Details' })
const outlineText = (page: Page) => page.getByLabel('Outline as WKT')
const label = (page: Page, name: string) => map(page).getByRole('tooltip', { name, exact: true })
/**
 * Handles with the middle class are left out, so that counts and first() concern the others alone.
 */
const handles = (page: Page) => map(page).locator('.marker-icon:not(.marker-icon-middle)')

async function openMap(page: Page, path: string, who: SignIn = 'moderator') {
  await signIn(page, who, path)
  await button(page, 'Hide Help').click()
  await expect(button(page, 'Zoom in')).toBeVisible()
}

/** Zooms in just far enough for areas to be drawn, however long they take to load, and waits for one's label. */
async function zoomTo(page: Page, name: string) {
  // Either the hint or the label must show before the loop starts. Otherwise isVisible, which does
  // not wait, could be false merely because nothing has loaded, and no zoom would follow.
  const tooFar = page.getByText('Please zoom in further to see locations.')
  const area = label(page, name).first()
  // A phone begins that far in.
  await expect(tooFar.or(area)).toBeVisible()
  while (await tooFar.isVisible()) await zoom(page, 'in')
  await expect(area).toBeVisible()
}

/** Labels let taps through to their area. */
async function tapArea(page: Page, name: string) {
  await label(page, name).scrollIntoViewIfNeeded()
  // Force skips the check that the label itself would receive the click, which fails for an
  // element that lets taps through.
  await label(page, name).click({ force: true })
}

async function dragHandle(page: Page, right: number, down: number) {
  // Hovering scrolls the handle into view and puts the pointer on its middle, so the box must be
  // measured afterwards. As x and y are the box's top left corner, the way dragged differs from
  // right and down by half a handle. The five steps send moves in between, as a real drag does.
  await handles(page).first().hover()
  const { x, y } = (await handles(page).first().boundingBox())!
  await page.mouse.down()
  await page.mouse.move(x + right, y + down, { steps: 5 })
  await page.mouse.up()
}

/** An area as the server has it. */
async function findArea(page: Page, name: string) {
  // The box spans latitudes 40 to 70 and longitudes -20 to 20. An area outside it, or with another
  // name, gives undefined, and callers that destructure the result would then throw.
  const everywhere = { swlat: 40, swlng: -20, nelat: 70, nelng: 20, areas: true }
  const { locations } = await actAs(page, 'backup', 'GET', '/locations', everywhere)
  return locations.find((area: { name: string }) => area.name === name)
}

for (const width of [390, 1280]) {
  test(`a moderator renames, reshapes, draws and deletes areas at ${width} pixels`, async ({ page }) => {
    test.slow()
    await page.setViewportSize({ width, height: 844 })
    await openMap(page, '/tendrix/map/1')
    await zoomTo(page, 'SB1 area')
    await map(page).locator('path.leaflet-interactive').first().click()
    await expect(details(page)).toContainText('Zoom/pan locked')
    await expect(button(page, 'Zoom in')).toBeDisabled()
    // Kept to tell later whether the drag has reached the text field.
    const stored = await outlineText(page).inputValue()

    // The name contains markup on purpose: later steps look for a label with exactly this text,
    // tags included, so it has to be shown as text.
    await page.getByLabel('Area name').fill('<b>Old town</b>')
    // Tapping another area while a draft is open must ask first. Cancelling that question has to
    // leave the typed name in place.
    await map(page).locator('path.leaflet-interactive:not([stroke="#990000"])').last().click({ force: true })
    await button(page.getByRole('dialog', { name: 'Discard your changes?' }), 'Cancel').click()
    await expect(page.getByLabel('Area name')).toHaveValue('<b>Old town</b>')
    await map(page).locator('path[stroke="#990000"]').click()
    await dragHandle(page, -20, 25)
    // This waits for the drag to arrive in the field. The next line reads only once and could
    // otherwise pick up the old outline.
    await expect(outlineText(page)).not.toHaveValue(stored)
    const reshaped = await outlineText(page).inputValue()
    // A tap beside the area keeps the draft.
    await map(page).click({ position: { x: 40, y: 300 } })
    await button(page, 'Save').click()
    await expect(details(page)).toBeHidden()

    // Three corners make a triangle, and the fourth click, on the first corner again, closes it.
    await page.getByTitle('Draw Polygons').click()
    for (const [x, y] of [
      [40, 300],
      [140, 300],
      [90, 380],
      [40, 300],
    ] as const)
      await map(page).click({ position: { x, y } })
    // A closed outline without a name cannot be saved yet.
    await expect(button(page, 'Save')).toBeDisabled()
    await page.getByLabel('Area name').fill('Riverside')
    // Cancelling the question keeps the new drawing, so the Save that follows still has something
    // to store.
    await button(page, 'Cancel').click()
    await button(page.getByRole('dialog', { name: 'Discard your changes?' }), 'Cancel').click()
    await button(page, 'Save').click()
    await expect(label(page, 'Riverside')).toBeVisible()

    // After a reload nothing but the server's copy is left, so the name and outline found now were
    // really stored.
    await page.reload()
    await zoomTo(page, 'Riverside')
    await tapArea(page, '<b>Old town</b>')
    await expect(outlineText(page)).toHaveValue(reshaped)
    await button(page, 'Cancel').click()
    await tapArea(page, 'Riverside')
    await button(page, 'Delete').click()
    await expect(label(page, 'Riverside')).toBeHidden()

    // The second reload shows that the deletion reached the server. Waiting for the other area
    // first matters, as a label also counts as hidden while nothing has loaded.
    await page.reload()
    await zoomTo(page, '<b>Old town</b>')
    await expect(label(page, 'Riverside')).toBeHidden()
  })
}

// Here no name is typed, so the drag alone has to make the draft. The test leaves by a link and
// returns, expects the dragged outline, and then drags once more to see that the handles still
// change the restored draft.
test('an outline that was only dragged outlasts another page', async ({ page }) => {
  await openMap(page, '/tendrix/map/1')
  await zoomTo(page, 'SB1 area')
  await map(page).locator('path.leaflet-interactive').first().click()
  await map(page).locator('path[stroke="#990000"]').click()
  const stored = await outlineText(page).inputValue()
  await dragHandle(page, -20, 25)
  await expect(outlineText(page)).not.toHaveValue(stored)
  const dragged = await outlineText(page).inputValue()
  await followLink(page, '/about')
  await expect(outlineText(page)).toBeHidden()
  await followLink(page, '/tendrix/map/1')
  await expect(outlineText(page)).toHaveValue(dragged)
  await dragHandle(page, 10, 10)
  await expect(outlineText(page)).not.toHaveValue(dragged)
})

// Three bad outlines are tried on two areas: one that crosses itself and an empty one, which both
// disable Save, and a text that can be sent but is refused with an alert. The refused text must
// stay in the field.
test('a crossed, empty or refused outline is not saved, and the draft stays', async ({ page }) => {
  await openMap(page, '/tendrix/map/1')
  await zoomTo(page, 'SB1 area')
  await map(page).locator('path.leaflet-interactive').first().click()
  const selected = map(page).locator('path[stroke="#990000"]')
  await selected.click()
  const { width, height } = (await selected.boundingBox())!
  // The distance follows the area's size on the screen, so that the corner passes beyond the
  // opposite side and edges cross. For a box of 100 by 60 pixels the handle goes 150 to the right
  // and 30 up.
  await dragHandle(page, width * 1.5, -height / 2)
  await expect(details(page)).toContainText('Crosses over itself - not valid')
  await expect(button(page, 'Save')).toBeDisabled()
  await button(page, 'Cancel').click()

  await map(page).locator('path.leaflet-interactive').last().click()
  await outlineText(page).fill('')
  await expect(button(page, 'Save')).toBeDisabled()
  await outlineText(page).fill('oops')
  await button(page, 'Save').click()
  await expect(details(page).getByRole('alert')).toContainText('This is no outline.')
  await expect(outlineText(page)).toHaveValue('oops')
})

// The colleague redraws the area twice. The first time the page saves only a new name, which must
// not put its older outline back. The second time the page deletes, which must be held up until
// the changed outline has been shown and read again.
test("a new name keeps a colleague's new outline, and a redrawn area is shown before it goes", async ({
  page,
}) => {
  await openMap(page, '/tendrix/map/1')
  await zoomTo(page, 'SB1 area')
  const tapFirst = () => map(page).locator('path.leaflet-interactive').first().click()
  await tapFirst()
  const name = await page.getByLabel('Area name').inputValue()
  const stored = await outlineText(page).inputValue()
  const { id } = await findArea(page, name)
  // WKT puts longitude before latitude. From 'POLYGON((-2.5 53.5,' the match gives the pair and
  // its two parts; the empty first place skips the whole pair, which Number turns into NaN, and
  // leaves lng -2.5 and lat 53.5.
  const [, lng, lat] = stored.match(/([-\d.]+) ([-\d.]+)/)!.map(Number)
  // The square grows east and north from the outline's first point: with size 0.01, -2.5 53.5
  // reaches to -2.49 53.51. The first corner is repeated at the end because a WKT ring has to be
  // closed.
  const square = (size: number) => {
    const [east, north] = [lng! + size, lat! + size]
    return `POLYGON((${lng} ${lat},${east} ${lat},${east} ${north},${lng} ${north},${lng} ${lat}))`
  }
  const redraw = (called: string, polygon: string) =>
    actAs(page, 'backup', 'PATCH', '/locations', { id, name: called, polygon, remap: false })

  // This happens after the page has read the area, so its own outline is out of date when it
  // saves.
  await redraw(name, square(0.01))
  await page.getByLabel('Area name').fill('Old town')
  await button(page, 'Save').click()
  await expect(details(page)).toBeHidden()
  await tapArea(page, 'Old town')
  await expect(outlineText(page)).toHaveValue(square(0.01))

  // Another size makes this outline differ from the one just shown. With 0.01 again there would be
  // no change to notice.
  await redraw('Old town', square(0.012))
  await button(page, 'Delete').click()
  await expect(details(page)).toContainText('The outline has changed meanwhile. Please read this area again.')
  await expect(outlineText(page)).toHaveValue(square(0.012))
  await readAgain(page)
  await button(page, 'Delete').click()
  await expect(label(page, 'Old town')).toBeHidden()
})

test('a community without a readable area is fetched, again after a failure', async ({ page }) => {
  // The answer reports success but holds no locations, which should bring up the button to try
  // again.
  await page.route('**/api/locations?*', (route) => route.fulfill({ json: { ret: 0 } }))
  await openMap(page, '/tendrix/map/8', 'support')
  await expect(button(page, 'Try again')).toBeVisible()
  await page.unroute('**/api/locations?*')
  // The wait begins before the click, so that a quick request is not missed. The pattern makes
  // sure that areas are asked for.
  const request = page.waitForRequest(/locations\?.*areas=true/)
  await button(page, 'Try again').click()
  await request
  await expect(button(page, 'Try again')).toBeHidden()
})

test('a moderator zooms in on the changed postcodes and jumps to one', async ({ page }) => {
  await openMap(page, '/tendrix/map/1')
  await page.getByLabel('Areas to Review').check()
  const changes = page.getByRole('region', { name: 'Mapping Changes' })
  await expect(changes).toContainText('Too many changes to show; zoom in.')
  await button(page, 'Details').click()
  await expect(page.getByRole('dialog')).toContainText('The occasional dot is OK.')
  await button(page, 'Close').last().click()

  for (let level = 0; level < 4; level++) await zoom(page, 'in')
  await expect(changes).toContainText('=> Round the common')
  // Set up before the click as well, since the jump itself should cause this request.
  const request = page.waitForRequest(/locations\?.*dodgy=true/)
  await changes.getByRole('button', { name: /=>/ }).first().click()
  await request
  await expect(changes.locator('[aria-current=true]')).toHaveCount(1)
})

test('the map of all communities shows overlaps in red', async ({ page }) => {
  await openMap(page, '/tendrix/map/all')
  const reddest = () =>
    map(page)
      .locator('canvas')
      .evaluate((canvas: HTMLCanvasElement) => {
        const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
        // Pixels come as four bytes each, red first, so only indexes divisible by 4 count. The
        // bytes 10, 200, 0, 255, 90, 0, 0, 255 are two pixels and give 90.
        return data.reduce((most, value, index) => (index % 4 ? most : Math.max(most, value)), 0)
      })
  // With no red at all beforehand, whatever appears after ticking the box comes from the overlaps.
  expect(await reddest()).toBe(0)
  await page.getByLabel('Areas to Review').check()
  // Polling reads the canvas repeatedly, as it may be repainted some time after the box is ticked.
  await expect.poll(reddest).toBeGreaterThan(200)
})

// The same tap selects the area for both roles, but only support gets handles to reshape it.
for (const [who, corners] of [
  ['moderator', 0],
  ['support', 4],
] as const) {
  test(`${who} selects a core area and gets ${corners} handles`, async ({ page }) => {
    await openMap(page, '/tendrix/map/2', who)
    // The canvas has to exist first, or the click on the map could come before there is an area to
    // hit.
    await expect(map(page).locator('canvas')).toBeAttached()
    const { width, height } = (await map(page).boundingBox())!
    await map(page).click({ position: { x: width / 2 + 20, y: height / 2 } })
    await expect(page.getByLabel('Area name')).toHaveValue(/ CGA$/)
    await expect(handles(page)).toHaveCount(corners)
    await expect(details(page)).not.toContainText('Zoom/pan locked')
    await expect(button(page, 'Delete')).toBeHidden()
  })
}

test('a postcode area can be selected inside a core area that support has selected', async ({ page }) => {
  await openMap(page, '/tendrix/map/1', 'support')
  await zoomTo(page, 'SB1 area')
  const { width, height } = (await map(page).boundingBox())!
  await map(page).click({ position: { x: width / 2 - 30, y: height / 2 + 100 } })
  await expect(page.getByLabel('Area name')).toHaveValue(/ CGA$/)
  await expect(handles(page).first()).toBeAttached()
  // The core area is selected and has handles, yet no path bears the selected stroke. The tap that
  // follows must still reach the smaller area inside it.
  await expect(map(page).locator('path[stroke="#990000"]')).toHaveCount(0)
  await label(page, 'SB1 area').first().click({ force: true })
  await expect(page.getByLabel('Area name')).toHaveValue('SB1 area')
})

test('an area that a colleague has redrawn beyond the view is still there', async ({ page }) => {
  await openMap(page, '/tendrix/map/1')
  await zoomTo(page, 'SB1 area')
  await map(page).locator('path.leaflet-interactive').first().click()
  const name = await page.getByLabel('Area name').inputValue()
  const stored = await outlineText(page).inputValue()
  const area = await findArea(page, name)
  const [, lng, lat] = stored.match(/([-\d.]+) ([-\d.]+)/)!.map(Number)
  // One degree further north and east lies outside the view at this zoom. From -2.5 53.5 the
  // triangle starts at -1.5 54.5.
  const [west, south] = [lng! + 1, lat! + 1]
  const polygon = `POLYGON((${west} ${south},${west + 0.1} ${south},${west} ${south + 0.1},${west} ${south}))`
  await actAs(page, 'backup', 'PATCH', '/locations', { id: area.id, name, polygon, remap: false })

  await page.getByLabel('Area name').fill('Old town')
  await button(page, 'Save').click()
  // The details close once the save is done, so the server is asked only after that.
  await expect(details(page)).toBeHidden()
  expect(await findArea(page, 'Old town')).toMatchObject({ id: area.id, polygon })
})

test("a colleague's new name for an area is no edit of one's own", async ({ page }) => {
  await openMap(page, '/tendrix/map/1')
  await zoomTo(page, 'SB1 area')
  await map(page).locator('path.leaflet-interactive').first().click()
  const name = await page.getByLabel('Area name').inputValue()
  const { id, polygon } = await findArea(page, name)
  // The polygon goes back as it came, so the name is the only difference the page can find.
  await actAs(page, 'backup', 'PATCH', '/locations', { id, name: 'Old town', polygon, remap: false })

  // The refused deletion puts the colleague's name into the field. If that counted as an edit, the
  // tap on another area below would ask about discarding changes.
  await button(page, 'Delete').click()
  await expect(details(page)).toContainText('The name has changed meanwhile. Please read this area again.')
  await expect(page.getByLabel('Area name')).toHaveValue('Old town')
  // Nothing but the community's own area lies in the map's corner.
  await map(page).click({ position: { x: 40, y: 400 } })
  await expect(page.getByLabel('Area name')).toHaveValue(/ CGA$/)
  await expect(page.getByRole('dialog')).toBeHidden()
})
