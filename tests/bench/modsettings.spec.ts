/*
 * Times how soon the map shows a grown area after the slider moves, for an outline with 2,000
 * corners. The outline is saved before the settings page opens, and each distance starts from the
 * area that the one before it drew.
 */
import { actAs, signIn, test } from '../helpers/app'
import { report } from './measure'
import { slowPhone } from './slowPhone'

const CORNERS = 2000

/** A ragged outline round Ashcombe, about 20 km across. */
function outline() {
  const corners = Array.from({ length: CORNERS }, (_, n) => {
    const angle = (2 * Math.PI * n) / CORNERS
    const radius = 0.1 + 0.01 * Math.sin(9 * angle) + 0.002 * Math.sin(71 * angle) + 0.0002 * Math.sin(n * n)
    // At latitude 52.5 a degree of longitude is only about 0.61 as long as one of latitude, so the
    // factor 1.6 keeps the outline roughly round.
    return `${-1.5 + 1.6 * radius * Math.cos(angle)} ${52.5 + radius * Math.sin(angle)}`
  })
  // A polygon's ring has to end where it began, so 2,000 corners give 2,001 points.
  return `POLYGON((${[...corners, corners[0]].join()}))`
}

test('the visible area follows the slider', async ({ page }) => {
  await actAs(page, 'moderator', 'PATCH', '/group', { id: 1, poly: outline() })
  await signIn(page, 'moderator', '/tendrix/settings/1')
  await page.getByText('Hide map').click()
  await page.locator('path[fill=lightblue]').waitFor({ state: 'attached' })
  await slowPhone(page)

  for (const metres of [5000, 100, 800, 30_000]) {
    const time = await page.getByRole('slider').evaluate(async (slider: HTMLInputElement, value) => {
      const drawn = () => document.querySelector('path[fill=lightblue]')
      const before = drawn()
      const start = performance.now()
      // Setting the value in a script fires no event, so the next line sends the one that a drag
      // would.
      slider.valueAsNumber = value
      slider.dispatchEvent(new Event('input'))
      // Relies on the map replacing the path element: one that was changed in place would keep
      // this loop waiting.
      do await new Promise(requestAnimationFrame)
      while (drawn() === before)
      return performance.now() - start
    }, metres)
    report(`growing ${CORNERS} corners by ${metres} m`, time, 'ms', 300)
  }
})
