/*
 * Drives the page of a single post as a browser would, from reading its photos to replying,
 * sharing and reporting. Tests sign in with a role and a starting address, then find elements by
 * role, label or text. Where timing matters, a listener or a held request is set up before the
 * press that triggers it. Each test gets a page of its own, so their order does not matter.
 */
import { expect, signIn, test } from './helpers/app'
import { followLink } from './helpers/followLink'
import { crash, gate } from './helpers/requests'

test.use({ viewport: { width: 390, height: 800 } })

test('a member opens a card on its photos, pages through them and reads the post', async ({ page }) => {
  await signIn(page, 'member', '/profile/35')
  const card = page.getByRole('article').filter({ hasText: 'Camping set' })
  await card.getByRole('button', { name: /1 \/ 3/ }).click()

  const dialog = page.getByRole('dialog', { name: /Camping set/ })
  // The dialog opens on photo 0 of three, so three presses show 1, 2 and then 0 again. The last
  // step proves that the row wraps round.
  for (const number of [1, 2, 0]) {
    await dialog.getByRole('button', { name: 'Next photo' }).click()
    await expect(dialog.getByAltText(`Message photo ${number}`)).toBeVisible()
  }
  await dialog.getByRole('button', { name: /to zoom/ }).click()
  // This matrix is a scale of 2 both ways without any shift, so one press doubles the photo in
  // place.
  await expect(dialog.getByAltText('Message photo 0')).toHaveCSS('transform', 'matrix(2, 0, 0, 2, 0, 0)')

  await dialog.getByRole('button', { name: 'View description' }).click()
  await expect(dialog.getByText('Posted by Sam Okoro')).toBeVisible()
  // The unfinished reply has to survive going to the photo and back.
  await dialog.getByLabel('Your reply:').fill('Half a')
  await dialog.getByRole('button', { name: /View larger image/ }).click()
  await dialog.getByRole('button', { name: 'View description' }).click()
  await expect(dialog.getByLabel('Your reply:')).toHaveValue('Half a')

  await dialog.getByRole('link', { name: 'Ashcombe Trovana' }).click()
  await expect(page).toHaveURL('/explore/Ashcombe')
  await expect(dialog).toBeHidden()
})

test('a member shares a post and reports it', async ({ page }) => {
  // An init script runs before the page's own scripts, so the app finds this replacement whenever
  // it looks. It keeps what was shared on window, where the test can read it.
  await page.addInitScript(() => {
    navigator.share = async (shared) => void Object.assign(window, { shared })
  })
  await signIn(page, 'member', '/message/145')
  await page.getByRole('button', { name: 'Share' }).click()
  await page.getByRole('button', { name: 'Share now' }).click()
  await expect
    .poll(() => page.evaluate('window.shared'))
    .toMatchObject({ title: 'Sharing OFFER: Bag of wool (Ashcombe SB1)', text: 'Mostly blue.\n\n' })
  await page.keyboard.press('Escape')

  await page.getByRole('button', { name: 'Report this post' }).click()
  const submit = page.getByRole('button', { name: 'Submit Report' })
  // The dialog takes the focus itself once it has opened.
  await expect(async () => {
    // Submitting without a comment should put the focus in the field. The short timeout leaves
    // time to press again if the dialog took it back.
    await submit.click()
    await expect(page.getByLabel('Your comments')).toBeFocused({ timeout: 1000 })
  }).toPass()
  await page.getByLabel('Your comments').fill('It is for sale')
  // Waiting starts before the press, as a quick request would otherwise be missed.
  const sending = page.waitForRequest('**/api/chatmessages')
  await submit.click()
  expect((await sending).postDataJSON()).toMatchObject({
    refmsgid: 145,
    message: expect.stringMatching(
      /^I'm reporting http.*\/message\/145 to you as inappropriate\.\r\n\r\n"It is for sale"$/,
    ),
  })
  await expect(page).toHaveURL(/\/chats\/\d+$/)
})

test('a report that is slow to go out opens no chat over another page', async ({ page }) => {
  await signIn(page, 'member', '/message/145')
  const sending = gate()
  await page.route('**/api/chatmessages', sending.hold)
  await page.getByRole('button', { name: 'Report this post' }).click()
  await page.getByLabel('Your comments').fill('It is for sale')
  await page.getByRole('button', { name: 'Submit Report' }).click()
  await followLink(page, '/about')
  // The report has been held until here, so its answer comes when another page is showing.
  sending.open()
  // Seeing the notice first means the answer has been handled. Checked sooner, the address would
  // prove nothing.
  await expect(page.getByText("We've sent your message.")).toBeVisible()
  await expect(page).toHaveURL('/about')
})

test('the page of a post says what has become of it', async ({ page }) => {
  await signIn(page, 'moderator', '/message')
  const gone = page.getByText("Sorry, that message isn't around any more.")
  await expect(gone).toBeVisible()
  await page.goto('/message/99999')
  await expect(gone).toBeVisible()
  await page.goto('/message/149')
  await expect(page.getByText('no longer available')).toBeVisible()
  await page.goto('/message/101')
  await expect(page.getByText('waiting for approval')).toBeVisible()

  // It is rejected on one community and live on another.
  await page.route('**/api/message?*', crash, { times: 1 })
  await page.goto('/message/152')
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect(page.getByLabel('Your reply:')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Close' })).toBeHidden()
})
