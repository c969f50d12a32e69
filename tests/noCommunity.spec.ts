/*
 * Follows people who lack a community, or a login, through features that need one. They must be
 * told what is missing and led to it instead of getting a form they cannot send. The first test
 * goes on to add an event and confirms through the API that it reached the moderators' queue.
 */
import { actAs, askNothing, expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { followLink } from './helpers/followLink'

test.use({ viewport: { width: 390, height: 844 } })

test('somebody who registers to add an opportunity is led to a community, and adds an event to one', async ({
  page,
}) => {
  await askNothing(page)
  await page.goto('/volunteerings')
  await button(page, 'Add an opportunity').click()
  await page.getByLabel('First name').fill('Cara')
  await page.getByLabel('Last name').fill('Dodd')
  await page.getByLabel('Email address').fill('cara@sandbox.test')
  await page.getByRole('textbox', { name: 'password' }).fill('a secret of mine')
  await button(page, 'Register on Trovana').click()

  const dialog = page.getByRole('dialog', { name: 'Add Volunteer Opportunity' })
  await expect(dialog).toContainText('please join one first')
  // No field may appear while there is no community to send the opportunity to.
  await expect(dialog.getByRole('textbox')).toHaveCount(0)
  await dialog.getByRole('link', { name: 'Find a community to join' }).click()
  await expect(page).toHaveURL('/explore')
  // The dialog has to close as its link is followed, or it would cover the page it leads to.
  await expect(dialog).toBeHidden()

  await followLink(page, '/communityevents/2')
  await button(page, 'Add an event').click()
  const form = page.getByRole('dialog', { name: 'Add Event' })
  // The community whose events are being viewed is already chosen in the form.
  await expect(form.getByLabel('For which community?')).toHaveValue('2')
  await form.getByLabel("What's the event's name?").fill('Open day')
  await form.getByLabel('What is it?').fill('Come and see us.')
  await form.getByLabel('Where is it?').fill('The hall')
  // A date far ahead, so that the event does not become a past one as time goes by.
  await form.getByLabel('Starts at:', { exact: true }).fill('2099-01-03')
  await form.getByLabel('Ends at:', { exact: true }).fill('2099-01-03')
  await button(form, 'Add Event').click()
  await expect(page.getByRole('heading', { name: 'Your event has been added' })).toBeVisible()
  // A new event waits for approval, so it is looked for among the pending ones of community 2, as
  // a moderator.
  const waiting = await actAs(page, 'moderator', 'GET', '/communityevent', { pending: true, groupid: 2 })
  expect(waiting.communityevents).toContainEqual(expect.objectContaining({ title: 'Open day' }))
})

test('whoever closes the login gets no form when they sign in later', async ({ page }) => {
  await askNothing(page)
  await page.goto('/communityevents')
  await button(page, 'Add an event').click()
  // Closing the login also has to drop the wish to add an event; otherwise the form would open
  // after the sign-in below.
  await button(page.getByRole('dialog'), 'Close').click()
  await button(page, 'Log in or Register').click()
  await signIn(page, 'member', '/communityevents')
  // Waits until the signed-in page is there. A check for a hidden dialog passes at once on a page
  // that is still empty.
  await expect(page.getByLabel('Community', { exact: true })).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('somebody without a community reads why they cannot report a chat', async ({ page }) => {
  // The chat is created through the API, which returns the id that the address below needs.
  const { id } = await actAs(page, 'newcomer', 'PUT', '/chat/rooms', { chattype: 'User2User', userid: 5 })
  await signIn(page, 'newcomer', `/chats/${id}`)
  await button(page, 'Report').click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('Reports go to the volunteers of one of your communities')
  await expect(dialog.getByRole('link', { name: 'Find a community to join' })).toBeVisible()
  // Also holds when the button does not exist at all, which suits a dialog that only explains.
  await expect(button(dialog, 'Send Report')).toBeHidden()
})
