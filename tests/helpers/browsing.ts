import type { Page } from '@playwright/test'
import { expect, signIn, type SignIn } from './app'
import { expectSaved } from './savedState'

export const cards = (page: Page) => page.getByRole('main').getByRole('article')
export const card = (page: Page, item: string) => cards(page).filter({ hasText: item })
export const map = (page: Page) => page.getByRole('group', { name: 'Map', exact: true })
export const clusters = (page: Page) => map(page).getByRole('button', { name: /^\d+ ?posts?$/ })

export const browseAs = (page: Page, who: SignIn, path = '/browse') => signIn(page, who, path)

/** Collects the queries for the posts on a map. */
export function recordMapQueries(page: Page) {
  const queries: Record<string, string>[] = []
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname === '/api/messages' && searchParams.has('subaction'))
      queries.push(Object.fromEntries(searchParams))
  })
  return queries
}

export async function searchPosts(page: Page, term: string) {
  await page.getByPlaceholder('Search posts').fill(term)
  await page.getByPlaceholder('Search posts').press('Enter')
}

export async function searchPlace(page: Page, name: string) {
  await page.getByPlaceholder(/Search for a place|Unlock map/).fill(name.slice(0, -1))
  await page.getByRole('option', { name, exact: true }).click()
}

/** Zooms by one level and waits for the records of the new view. A press during the move would be ignored. */
export async function zoom(page: Page, direction: 'in' | 'out') {
  const fetched = page.waitForRequest(/\/api\/.*swlat=/)
  await page.getByRole('button', { name: `Zoom ${direction}` }).click()
  await (await (await fetched).response())?.finished()
}

/** Drags the map to the right with the mouse. */
export async function pan(page: Page, pixels: number) {
  await map(page).evaluate((element) => element.scrollIntoView({ block: 'center' }))
  const { x, y, height } = (await map(page).boundingBox())!
  await page.mouse.move(x + 10, y + height - 30)
  await page.mouse.down()
  await page.mouse.move(x + 10 + pixels, y + height - 30, { steps: 4 })
  await expect(page.locator('.leaflet-dragging')).toBeAttached()
  await page.mouse.up()
}

/** Restarts the app once it has saved the lock, and expects to find the map locked. */
export async function restartWithLockedMap(page: Page) {
  await expectSaved(page, 'postmaparea')
  await page.reload()
  await expect(page.getByRole('button', { name: 'Unlock the map area' })).toBeVisible()
}
