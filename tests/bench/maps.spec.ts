/*
 * Measures how the map copes with thousands of posts and with all communities. The posts stay
 * where the sample network has them, or `pileUp` moves them to 80 spots or to one, which changes
 * the work of clustering them. For a zoom, `timeToCluster` watches the markers inside the page
 * while `requestsDuring` counts the requests outside it. The last test opens two pages of
 * communities and counts how often their list is fetched.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../helpers/app'
import { clusters, map, pan } from '../helpers/browsing'
import { report, requestsDuring, SCALE, timeToShow } from './measure'
import { slowPhone } from './slowPhone'

test.describe.configure({ timeout: 300_000 })
test.use({ scale: SCALE })

const MARKER = '.leaflet-marker-icon'

/** Resolves to the milliseconds from the next answer with posts until the frame after the markers changed. */
function timeToCluster(page: Page) {
  return map(page).evaluate(
    (element) =>
      new Promise<number>((resolve) => {
        // Only an answer whose request began after this moment ends the wait, so markers that
        // still change because of an earlier one are ignored.
        const start = performance.now()
        new MutationObserver(() => {
          const answer = (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).findLast(
            ({ name, startTime }) => name.includes('subaction=inbounds') && startTime > start,
          )
          if (answer) requestAnimationFrame(() => resolve(performance.now() - answer.responseEnd))
        }).observe(element.querySelector('.leaflet-marker-pane')!, {
          childList: true,
          characterData: true,
          subtree: true,
        })
        // A browser stops recording resources once its buffer is full, so this makes room for the
        // awaited answer.
        performance.clearResourceTimings()
      }),
  )
}

/** Puts the posts on a few spots around SB1 1AA, as when many of them give the same postcode. */
async function pileUp(page: Page, spots: number) {
  const all = await page.request.get('/api/messages?subaction=inbounds&swlat=52&swlng=-2&nelat=53&nelng=-1')
  const posts = ((await all.json()).messages as { id: number }[]).map((post) => {
    // Spreads the spots over offsets from -0.040 to 0.039 degrees. With 80 spots, id 83 leaves 3,
    // and a step of 37 gives (111 + 40) % 80 = 71, less 40 is 31, so 0.031 degrees. With one spot
    // the remainder is 0, and so is each offset.
    const offset = (step: number) => ((((post.id % spots) * step + 40) % 80) - 40) / 1000
    return { ...post, lat: 52.5 + offset(37), lng: -1.5 + offset(53) }
  })
  expect(posts.length).toBeGreaterThanOrEqual(5000)
  await page.route('**/api/messages?*inbounds*', (route) => {
    // One post goes each time, since an answer like the last one changes no marker.
    posts.pop()
    const edge = (name: string) => Number(new URL(route.request().url()).searchParams.get(name))
    const [south, west, north, east] = [edge('swlat'), edge('swlng'), edge('nelat'), edge('nelng')]
    // Answers by the requested box as the server would be asked to, edges included, so the map
    // gets only the posts within its view.
    const messages = posts.filter(
      ({ lat, lng }) => lat >= south && lat <= north && lng >= west && lng <= east,
    )
    return route.fulfill({ json: { ret: 0, messages } })
  })
}

for (const [where, spots] of Object.entries({ 'spread out': 0, 'on 80 spots': 80, 'on one spot': 1 })) {
  test(`a move of the map among 5,000 posts ${where}`, async ({ page }) => {
    // With 0 spots the server's own answers are used. The route has to be in place before the page
    // opens, or the first list would hold the posts at their old positions.
    if (spots) await pileUp(page, spots)
    await requestsDuring(page, () => page.goto('/explore/location/SB1%201AA'))
    await expect(clusters(page).first()).toBeAttached()
    await slowPhone(page)

    // Not awaited here, since it resolves only after the click that follows. The quiet seconds
    // that `requestsDuring` waits don't enter the figure, because it is taken in the page.
    const time = timeToCluster(page)
    const paths = await requestsDuring(page, () => page.getByRole('button', { name: 'Zoom out' }).click())
    report('clusters after the answer', await time, 'ms', 300)
    report('lists fetched for a zoom', paths.filter((path) => path === '/api/messages').length, '', 1)
    report('marker elements', await page.locator(MARKER).count(), '', 199)

    const panned = await requestsDuring(page, () => pan(page, 120))
    report('lists fetched for a pan', panned.filter((path) => path === '/api/messages').length, '', 1)
  })
}

test('the map of all communities', async ({ page }) => {
  // The paths aren't used. The call lets the requests of signing in run out before the phone is
  // slowed and the counting starts.
  await requestsDuring(page, () => signIn(page, 'member', '/settings'))
  await slowPhone(page)
  const paths = await requestsDuring(page, async () => {
    report('communities on the map', await timeToShow(page, '/explore', MARKER), 'ms', 2000)
    expect(await page.locator(MARKER).count()).toBeGreaterThan(490)
    // Belongs to the same count as the first map, so the limit of one list holds only if this page
    // uses the list that was already fetched.
    await timeToShow(page, '/explore/region/Wales', 'main article')
  })
  report('lists of communities fetched', paths.filter((path) => path === '/api/groups').length, '', 1)
})
