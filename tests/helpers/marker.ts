import type { Locator, Page } from '@playwright/test'

/** Drags a map's marker to the right, and holds it there. */
export async function dragMarker(page: Page, marker: Locator, distance = 20) {
  await marker.hover()
  const { x, y, width, height } = (await marker.boundingBox())!
  // While a dialog opens, Playwright scrolls the map to hover, and the map scrolls back.
  await page.mouse.move(x + width / 2, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + width / 2 + distance, y + height / 2, { steps: 5 })
}

export async function moveMarker(page: Page, marker: Locator, distance?: number) {
  await dragMarker(page, marker, distance)
  await page.mouse.up()
}
