/*
 * Tests how dialogs behave on a phone's small screen: what survives a stray tap or a refused
 * request, where the focus and the scroll position end up, and what Back does. Most of the
 * moderator's tests start from `openActions`, which hands back the card they go on with. Requests
 * are counted or held up at the network, because the page alone would not show a note sent twice
 * or let a dialog open late. The tests of Back depend on the exact order of the pages visited
 * before.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from './helpers/app'
import { followLink } from './helpers/followLink'
import { bottomOf, openKeyboard } from './helpers/keyboard'
import { gate } from './helpers/requests'

const PENDING = '/tendrix/messages/pending'

async function openActions(page: Page) {
  await signIn(page, 'moderator', PENDING)
  // Everything after this is looked up within this one card, as other posts on the page can have
  // buttons with the same names.
  const card = page.getByRole('article').filter({ hasText: 'OFFER: Oak bookcase' })
  await card.getByRole('button', { name: 'Priya Nair' }).click()
  await card.getByRole('button', { name: 'Show actions' }).click()
  return card
}

test.use({ viewport: { width: 360, height: 640 } })

test('a note survives a tap beside its dialog and a refusal, and a double tap sends it once', async ({
  page,
}) => {
  const card = await openActions(page)
  // Two quick presses may open just one dialog. With two, the locators below would match twice,
  // and Playwright refuses to act on an ambiguous match.
  await card.getByRole('button', { name: 'Add note' }).dblclick()
  const dialog = page.getByRole('dialog')
  const line = dialog.getByLabel('Line 1', { exact: true })
  const add = dialog.getByRole('button', { name: 'Add', exact: true })
  // Slightly less than the whole button, which leaves room for fractions of a pixel.
  await expect(add).toBeInViewport({ ratio: 0.98 })

  // Spaces alone count as an empty note.
  await line.fill('  ')
  await expect(add).toBeDisabled()
  await line.fill('Collects late')
  // This point is at the very edge of the screen, beside the dialog. The text typed above must
  // still be there later.
  await page.mouse.click(2, 300)

  let sent = 0
  // The first request is refused in the body of an ordinary answer, and later ones go on to the
  // server. So the refusal is number 1 and the double tap may add only number 2.
  await page.route('**/api/comment', (route) =>
    ++sent === 1 ? route.fulfill({ json: { ret: 2, status: 'Permission denied' } }) : route.continue(),
  )
  await line.press('Enter')
  // Enter leads to the next line and does not send. If it sent the note, the refusal would be used
  // up here and the count at the end would be wrong.
  await expect(dialog.getByLabel('Line 2', { exact: true })).toBeFocused()
  await add.click()
  await expect(dialog.getByRole('alert')).toHaveText('Permission denied')
  await expect(line).toHaveValue('Collects late')

  await add.dblclick()
  await expect(dialog).toBeHidden()
  await expect(card).toContainText('Collects late')
  expect(sent).toBe(2)
})

test("a dialog's field and buttons stay above a phone's keyboard", async ({ page }) => {
  const card = await openActions(page)
  await card.getByRole('button', { name: 'Add note' }).click()
  const dialog = page.getByRole('dialog')
  const field = dialog.getByLabel('Line 2', { exact: true })
  const add = dialog.getByRole('button', { name: 'Add', exact: true })
  // It takes the focus when it has opened.
  await expect(dialog).toBeFocused()
  await field.focus()
  await openKeyboard(page, 300)
  await expect.poll(() => bottomOf(add)).toBeLessThan(300)
  // The buttons take the lowest 70 pixels.
  await expect.poll(() => bottomOf(field)).toBeLessThan(230)
})

test('a ban is sent once, and the card says so from then on', async ({ page }) => {
  const card = await openActions(page)
  let bans = 0
  // A request whose body has a "ban" field adds 1, any other adds 0. One without a body is tested
  // as an empty text.
  page.on('request', (request) => (bans += Number(/"ban":/.test(request.postData() ?? ''))))
  await card.getByRole('button', { name: 'Ban' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Ban' }).dblclick()
  await expect(card).toContainText('You have banned this member')

  await card.getByRole('button', { name: 'Hide actions' }).click()
  await card.getByRole('button', { name: 'Show actions' }).click()
  // This button shows that the actions are open again, so the missing Ban below is not just a list
  // that has yet to appear.
  await expect(card.getByRole('button', { name: 'Add note' })).toBeVisible()
  await expect(card.getByRole('button', { name: 'Ban' })).toBeHidden()
  expect(bans).toBe(1)
})

test('Back and Escape close a dialog and stay on the page', async ({ page }) => {
  await signIn(page, 'member', '/unsubscribe')
  // Following a link gives the tab two entries, so that Back has a page to go to once no dialog is
  // open.
  await page.getByRole('main').getByRole('link', { name: 'Settings' }).click()
  const opener = page.getByRole('button', { name: 'View Your Profile' })
  const dialog = page.getByRole('dialog')

  await opener.click()
  await expect(dialog).toBeVisible()
  await page.goBack()
  await expect(dialog).toBeHidden()
  await expect(page).toHaveURL('/settings')

  await opener.click()
  await dialog.getByRole('button', { name: 'Close' }).last().press('Escape')
  await expect(dialog).toBeHidden()
  await expect(opener).toBeFocused()
  // The page behind must be able to scroll again after the dialog has closed.
  await expect(page.locator('body')).not.toHaveCSS('overflow', 'hidden')

  // One step back has to be enough. An entry left behind by the dialog that Escape closed would
  // keep the tab on the settings.
  await page.goBack()
  await expect(page).toHaveURL('/unsubscribe')
})

test('a dialog that opens late leaves the page where somebody has scrolled to', async ({ page }) => {
  await signIn(page, 'moderator', PENDING)
  const { hold, open } = gate()
  // The code of the dialog is held back, so that the scrolling surely happens between the press
  // and the opening.
  await page.route('**/ModStdMessageModal*', hold)
  await page.locator('#post-101').getByRole('button', { name: 'Reject' }).click()
  await page.evaluate(() => scrollBy(0, 900))
  // Read back rather than taken as 900, since a short page stops earlier.
  const scrolled = await page.evaluate(() => scrollY)
  open()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeFocused()
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(page.locator('#post-101').getByRole('button', { name: 'Reject' })).toBeFocused()
  // The focus returns to a button that may be out of view by now. Focusing normally scrolls to the
  // element, and that must not happen here.
  expect(await page.evaluate(() => scrollY)).toBe(scrolled)
})

test("on a tab's first page, Back closes what is open there, and then leaves", async ({ page }) => {
  // An entry from outside the app, so that there is somewhere to leave to.
  await page.goto('data:text/html,<h1>Elsewhere</h1>')
  await page.goto('/message/146')
  await page.getByLabel('Your reply:').fill('We would love it')
  await page.getByLabel('Your email address:').fill('somebody.new@sandbox.test')
  await page.getByRole('button', { name: /^Send/ }).click()
  const welcome = page.getByRole('dialog', { name: 'Welcome to Trovana!' })
  await expect(welcome).toBeVisible()
  await page.goBack()
  await expect(welcome).toBeHidden()
  await expect(page).toHaveURL(/chats/)

  await page.goto('/about')
  await page.getByRole('button', { name: 'Menu' }).click()
  // The second press closes the menu again. It may not leave an entry behind, or Back would stay
  // on this page.
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.goBack()
  await expect(page).not.toHaveURL('/about')
})

test("on a tab's first page, Back closes one dialog after the other, and Forward still leads on", async ({
  page,
}) => {
  await signIn(page, 'member', '/browse')
  const post = page.getByRole('article').first()
  const dialog = page.getByRole('dialog')
  // The second round starts with a history that was already walked back once, which is where
  // leftover entries would show.
  for (let round = 0; round < 2; round++) {
    await post.getByRole('button', { name: 'See details and reply' }).click()
    await dialog.getByRole('button', { name: /^Report/ }).click()
    await expect(dialog).toHaveCount(2)
    await page.goBack()
    await expect(dialog).toHaveCount(1)
    // Each step back closes only the topmost dialog: from 2 to 1, then to 0, with the page still
    // in place.
    await page.goBack()
    await expect(dialog).toHaveCount(0)
    await followLink(page, '/about')
    await page.goBack()
    await expect(page).toHaveURL('/browse')
  }
  // Going back from the last round's link must leave that page ahead in the history.
  await page.goForward()
  await expect(page).toHaveURL('/about')
})
