/*
 * Checks the app's shared controls, from their size and accessibility to how questions, switches
 * and form errors behave. The imported `test` opens the page of controls before each test, so the
 * tests start to act without going anywhere first. `built` is the test of the ordinary app, used
 * at the end to show that this page is absent there.
 */
import { accessibilityFaults } from './helpers/accessibilityFaults'
import { test as built } from './helpers/app'
import { pauseClock } from './helpers/clock'
import { expect, test } from './helpers/controls'

// The two widths lie on either side of 768 pixels, where the page changes from its small to its
// large layout.
for (const width of [390, 1280]) {
  test(`everybody can use the controls, ${width} pixels wide`, async ({ page }) => {
    await page.setViewportSize({ width, height: 844 })
    await expect(page.getByText(/^Seen on/)).toHaveText(
      `Seen on ${width < 768 ? 'small' : 'large'} screens only.`,
    )
    expect(await accessibilityFaults(page)).toEqual([])
    expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(width)

    await page.getByRole('button', { name: 'Own question' }).click()
    await expect(page.getByRole('dialog')).toBeVisible()
    // Checked again, because the open dialog brings controls that were not there the first time.
    expect(await accessibilityFaults(page)).toEqual([])
  })
}

test('everything to press is large enough for a thumb', async ({ page }) => {
  const controls = page.locator('.btn:visible, .form-control:visible, .form-select:visible, .toggle:visible')
  // Some controls reach their size only after a transition.
  await expect
    .poll(() =>
      controls.evaluateAll((all) =>
        all.filter((control) => control.getBoundingClientRect().height < 44).map((small) => small.outerHTML),
      ),
    )
    .toEqual([])
})

test('a question is answered by its buttons and keys, and the focus returns', async ({ page }) => {
  const ask = page.getByRole('button', { name: 'Own question' })
  const dialog = page.getByRole('dialog')
  // Each way to answer is paired with the word that the page must show afterwards. The order
  // alternates, so that an answer left over from the round before cannot pass for the new one.
  const answers: [string, () => Promise<unknown>][] = [
    ['Confirmed', () => dialog.getByRole('button', { name: 'Confirm' }).click()],
    ['Cancelled', () => dialog.getByRole('button', { name: 'Cancel' }).click()],
    ['Confirmed', () => dialog.getByRole('button', { name: 'Confirm' }).press('Enter')],
    ['Cancelled', () => page.keyboard.press('Escape')],
  ]
  for (const [answer, give] of answers) {
    await ask.click()
    // The tags must appear as plain text. If the name were taken as markup, they would be missing
    // from the text content.
    await expect(dialog).toContainText('Remove Ashcombe <b>Reuse</b>')
    await expect(dialog).toBeFocused()
    await give()
    await expect(dialog).toBeHidden()
    await expect(page.getByText(answer, { exact: true })).toBeVisible()
    await expect(ask).toBeFocused()
  }
})

test('a switch goes back when its state could not be saved', async ({ page }) => {
  const failing = page.getByRole('switch', { name: 'Failing' })
  // With the clock stopped, a save stays under way until `runFor` moves the time, so the state in
  // between can be checked without a race.
  await pauseClock(page)
  await failing.press('Space')
  await expect(failing).toBeChecked()
  await page.clock.runFor(1000)
  await expect(failing).not.toBeChecked()

  const saved = page.getByRole('switch', { name: 'Saved' })
  await saved.press('Space')
  await expect(saved).toHaveAttribute('aria-busy', 'true')
  await page.clock.runFor(1000)
  await expect(saved).not.toHaveAttribute('aria-busy', 'true')
  await expect(saved).toBeChecked()

  // Of two presses, the second waits for the first to be saved.
  await saved.press('Space')
  // Pressed while the first save is still running. The switch goes from on to off and on again, so
  // it ends checked. The second save begins only after the first, which is why the time is moved
  // twice.
  await saved.press('Space')
  await page.clock.runFor(1000)
  await page.clock.runFor(1000)
  await expect(saved).not.toHaveAttribute('aria-busy', 'true')
  await expect(saved).toBeChecked()
})

test('an error line waits for the end of a press, and the first invalid field gets the focus', async ({
  page,
}) => {
  await page.getByLabel('Contact address:').fill('jo@')
  const save = page.getByRole('button', { name: 'Save event' })
  await save.hover()
  const before = await save.boundingBox()
  // Pressing takes the focus from the address, which makes it invalid. If its error line appeared
  // now, the button would move away from under the pointer, and the release would no longer count
  // as a click on it.
  await page.mouse.down()
  await expect(page.getByLabel('Contact address:')).toHaveAttribute('aria-invalid', 'true')
  expect(await save.boundingBox()).toEqual(before)
  await page.mouse.up()
  // The empty title comes before the address in the form, so it gets the focus although the
  // address was found invalid earlier.
  await expect(page.getByLabel('Title:')).toBeFocused()
  await expect(page.getByLabel('Contact address:')).toHaveAccessibleDescription(/valid email address/)
})

built('the page of controls is not in the built app', async ({ page }) => {
  await page.goto('/controls')
  await expect(page.getByText("doesn't seem to exist")).toBeVisible()
})
