/*
 * Taps a phone-sized touch page to find out which taps the app takes and which it ignores because
 * the page has just changed under the finger. The tests measure the middle of a control and later
 * tap those bare coordinates, so the finger meets whatever has come to stand there. Where an
 * answer from the server brings the change, a gate holds the request and the test picks the
 * moment. A check that a tap did nothing follows a short wait, as a late effect would otherwise go
 * unseen.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { gate } from './helpers/requests'
import { expectSaved } from './helpers/savedState'

// With fades, as people see them: they decide what is under the second tap.
test.use({
  viewport: { width: 360, height: 640 },
  hasTouch: true,
  contextOptions: { reducedMotion: 'no-preference' },
})

/**
 * The numbers count from the corner of the viewport, as touchscreen.tap expects, so a scroll makes
 * them stale: measure after it. A control that is not visible has no box, and the test then fails
 * here.
 */
const middleOf = async (control: Locator) => {
  const box = (await control.boundingBox())!
  return [box.x + box.width / 2, box.y + box.height / 2] as const
}

/** Two taps on the place where a control stands at the first. */
async function tapTwice(page: Page, control: Locator, gap: number) {
  // Measured once, before the first tap can take the control away. A second tap through the
  // locator would follow the control instead of staying at the place.
  const place = await middleOf(control)
  await page.touchscreen.tap(...place)
  await page.waitForTimeout(gap)
  await page.touchscreen.tap(...place)
}

for (const gap of [200, 320, 440]) {
  test(`the second of two taps ${gap} ms apart does not reach what a dialog covered`, async ({ page }) => {
    await signIn(page, 'moderator', '/tendrix/messages/pending')
    const decisions: string[] = []
    page.on('request', (request) => {
      if (request.method() === 'POST') decisions.push(request.postDataJSON()?.action)
    })
    const card = page.locator('#post-101')
    await card.scrollIntoViewIfNeeded()
    await button(card, 'Reject').tap()
    const dialog = page.getByRole('dialog')
    await expect(button(dialog, 'Cancel')).toBeInViewport({ ratio: 0.98 })
    await page.waitForTimeout(600)
    // Put Approve where Cancel stands.
    const cancel = await middleOf(button(dialog, 'Cancel'))
    const approve = await middleOf(button(card, 'Approve'))
    // With Approve at 500 and Cancel at 420 the page scrolls by 80, which lifts Approve to 420
    // behind the dialog. An instant scroll leaves no motion for the taps to meet.
    await page.evaluate((by) => scrollBy({ top: by, behavior: 'instant' }), approve[1] - cancel[1])
    await tapTwice(page, button(dialog, 'Cancel'), gap)
    await expect(dialog).toBeHidden()
    await page.waitForTimeout(600)
    expect(decisions.filter((action) => ['Approve', 'Reject'].includes(action))).toEqual([])
    await expect(button(card, 'Approve')).toBeVisible()
    // A later one counts.
    await page.touchscreen.tap(...cancel)
    // This also proves the aim: the same point does reach Approve, so the empty list above was not
    // owed to a tap beside the button.
    await expect.poll(() => decisions).toContain('Approve')
  })
}

test.describe('with more events', () => {
  test.use({ scale: 2 })

  test('the first tap on a page counts, also where the link to it stood', async ({ page }) => {
    await page.setViewportSize({ width: 390, height: 844 })
    await signIn(page, 'member', '/communityevents')
    const link = page.getByRole('link', { name: 'Bike workshop' }).last()
    const info = page.getByRole('button', { name: /^More info/ })
    await link.tap()
    await expect(info).toHaveCount(1)
    const [, top] = await middleOf(info)
    await page.goBack()
    await expect(link).toBeVisible()
    // Put the link where the button will stand.
    const [, linkTop] = await middleOf(link)
    // A link at 700 and a button at 300 make a scroll of 400. The link is measured again
    // afterwards, since a page can end before the full distance is scrolled.
    await page.evaluate((by) => scrollBy({ top: by, behavior: 'instant' }), linkTop - top)
    const place = await middleOf(link)
    await page.touchscreen.tap(...place)
    await expect(page).toHaveURL(/communityevent\/\d/)
    const [x, y] = await middleOf(info)
    // Without this the test could pass with two places far apart. An offset of 24 px across and 18
    // px down is a distance of 30 and passes.
    expect(Math.hypot(x - place[0], y - place[1])).toBeLessThan(40)
    await page.waitForTimeout(1000)
    await info.tap()
    await expect(page.getByRole('dialog')).toBeVisible()
  })
})

test('a tap on a button that has only just changed its label does nothing', async ({ page }) => {
  await signIn(page, 'admin', '/tendrix/members/approved/search/1/kurt@')
  const sent: string[] = []
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().includes('/spammers')) sent.push(request.postData()!)
  })
  const confirm = button(page, 'Confirm add to spammer list')
  await confirm.scrollIntoViewIfNeeded()
  const place = await middleOf(confirm)
  const { hold, open } = gate()
  await page.route('**/api/spammers', hold)
  await page.touchscreen.tap(...place)
  // With a second between the taps, what counts for the later one is how lately the label changed,
  // not how close the taps are.
  await page.waitForTimeout(1000)
  open()
  await expect(button(page, 'Remove from spammer list')).toBeVisible()
  await page.touchscreen.tap(...place)
  await page.waitForTimeout(600)
  expect(sent).toHaveLength(1)
})

test('a tap on a card that has only just moved up does nothing', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  let approvals = 0
  page.on('request', (request) => (approvals += Number(!!request.postData()?.includes('"Approve"'))))
  const { hold, open } = gate()
  await page.route('**/api/message', hold)
  const card = page.locator('#post-101')
  await button(card, 'Approve').scrollIntoViewIfNeeded()
  const place = await middleOf(button(card, 'Approve'))
  await page.touchscreen.tap(...place)
  await page.waitForTimeout(1000)
  open()
  await expect(card).toBeHidden()
  await page.touchscreen.tap(...place)
  await page.waitForTimeout(600)
  expect(approvals).toBe(1)
})

test('a tap on a note that has only just moved up does nothing', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/chats/review')
  const notes = button(page.locator('.member', { hasText: 'Dana Crook' }).first(), 'Delete')
  const dialog = page.getByRole('dialog')
  await notes.first().tap()
  // "Confirm" comes under the finger, where a double tap must not reach it.
  await expect(dialog).toBeVisible()
  await page.waitForTimeout(600)
  const { hold, open } = gate()
  await page.route('**/api/comment', hold)
  await button(dialog, 'Confirm').tap()
  await expect(dialog).toBeHidden()
  await page.waitForTimeout(1000)
  const count = await notes.count()
  // Needs at least three notes. Once the first is deleted the rest move up and another button
  // comes to this point, so the place is measured while the deletion is still held.
  const place = await middleOf(notes.nth(2))
  open()
  await expect(notes).toHaveCount(count - 1)
  await page.touchscreen.tap(...place)
  await page.waitForTimeout(600)
  await expect(dialog).toBeHidden()
  // The same point now opens the dialog, so the earlier tap was ignored for its moment and not for
  // its place.
  await page.touchscreen.tap(...place)
  await expect(dialog).toBeVisible()
})

test('taps that were meant for the page do not answer a question that has opened by itself', async ({
  page,
}) => {
  // On a device that has not asked yet.
  await page.goto('/help?u=1&k=sandbox')
  await expectSaved(page, 'Morwenna')
  await page.goto('/tendrix/messages/pending')
  const dialog = page.getByRole('dialog', { name: /confirm affiliation/ })
  const answer = dialog.getByRole('button', { name: /^Yes/ })
  // Measuring waits until the button exists, so the taps follow close upon its arrival: one at
  // once, one some 200 ms later.
  const place = await middleOf(answer)
  for (const wait of [0, 200]) {
    await page.waitForTimeout(wait)
    await page.touchscreen.tap(...place)
  }
  await page.waitForTimeout(1000)
  await expect(dialog).toBeVisible()
  await answer.tap()
  await expect(dialog).toBeHidden()
})

test('a stepper counts quick taps', async ({ page }) => {
  await signIn(page, 'member', '/give')
  const more = button(page, 'More')
  await expect(more).toBeVisible()
  const count = page.getByRole('spinbutton')
  await tapTwice(page, more, 150)
  await expect(count).toHaveAttribute('aria-valuenow', '3')
})

for (const [what, path, open, field, control] of [
  ['a map over the field', '/tendrix/map/1', 'Hide Help', '[placeholder="Type postcode"]', 'Zoom in'],
  ['the form of an editor', '/tendrix/settings/1', 'Edit description', 'iframe', 'Save Description'],
] as const) {
  test(`the first tap counts in ${what}, although a phone still composes the last word`, async ({ page }) => {
    await signIn(page, 'moderator', path)
    await button(page, open).tap()
    await page.locator(field).tap()
    const keyboard = await page.context().newCDPSession(page)
    // Leaves SB1 as a word still in composition, with the caret after its third character. The
    // DevTools protocol ties this test to Chromium.
    await keyboard.send('Input.imeSetComposition', { text: 'SB1', selectionStart: 3, selectionEnd: 3 })

    // The field is out of view by then.
    const tapped = button(page, control)
    await tapped.evaluate((element) => element.scrollIntoView({ block: 'start', behavior: 'instant' }))
    await page.evaluate(() => scrollBy({ top: -100, behavior: 'instant' }))
    await page.waitForTimeout(500)
    await tapped.evaluate((element) =>
      element.addEventListener('click', () => (document.body.dataset.tapped = 'yes')),
    )
    await page.touchscreen.tap(...(await middleOf(tapped)))
    await expect(page.locator('body')).toHaveAttribute('data-tapped', 'yes')
  })
}
