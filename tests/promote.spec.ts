/*
 * Follows members, and in two cases a visitor and a moderator, through the ways of spreading the
 * word: short links, posters on a map, comments and invitations. The member tests run at two
 * widths, while the remaining ones need one size. A poster is saved in two requests, first its
 * place and then its name, and two tests refuse the second to see what becomes of the first.
 * Features of the phone are played by playPhone, which records the calls that the app makes.
 */
import { actAs, expect, signIn, test } from './helpers/app'
import { playPhone } from './helpers/phone'

// The whole group is registered once for a narrow and once for a wide screen, and the width in its
// title keeps the names apart.
for (const width of [390, 1280]) {
  test.describe(`at ${width} pixels`, () => {
    test.use({ viewport: { width, height: 844 } })

    test('a member creates a short link, and reads the chart of another', async ({ page }) => {
      await signIn(page, 'member', '/shortlinks')
      const create = page.getByRole('button', { name: 'Create shortlink' })
      const name = page.getByPlaceholder('Enter your shortlink name')
      // Nothing has been filled in yet, so the missing community is the first complaint. The next
      // tries fail one at a time: a name in use, then a space inside a name.
      await create.click()
      await expect(page.getByText('Please choose a community.')).toBeVisible()

      await page.getByLabel('Community').selectOption('Ashcombe Trovana')
      await name.fill('ashcombe')
      await create.click()
      await expect(page.getByText('Somebody has taken this name already.')).toBeVisible()
      await name.fill('ash market')
      await create.click()
      await expect(page.getByText('Please leave out spaces.')).toBeVisible()
      // A space at the end is forgiven, unlike the one inside "ash market": the link that appears
      // is "ashmarket" without it.
      await name.fill('ashmarket ')
      await create.click()
      await expect(page.getByRole('link', { name: 'https://short.sandbox.test/ashmarket' })).toBeVisible()
      await expect(page.getByText('Somebody has taken this name already.')).toBeHidden()

      // The first row is expected to be the existing "ashcombe", not the link just made.
      await page.getByRole('link', { name: 'View Stats' }).first().click()
      await expect(page.getByRole('heading', { name: 'ashcombe' })).toBeVisible()
      await expect(page.getByRole('img', { name: 'Clicks over time' })).toBeVisible()
    })

    test('a member records a poster once, although saving fails halfway, and finds it on the map', async ({
      page,
    }) => {
      let added = 0
      let refuse = true
      await page.route('**/api/noticeboard', (route) => {
        const body = route.request().postDataJSON()
        // A request with a position creates the poster, so counting these tells how many were
        // made. Requests without a body give null here, hence the question marks.
        if (body?.lat) added++
        // The place is let through and the name refused, which leaves the saving half done.
        return body?.name && refuse
          ? route.fulfill({ json: { ret: 2, status: 'Not now.' } })
          : route.continue()
      })
      await signIn(page, 'member', '/promote')
      await page.getByRole('button', { name: 'Welsh' }).last().click()
      await expect(page.getByRole('link', { name: /Download poster/ })).toHaveCount(3)
      const card = await page.getByRole('link', { name: /Download business card/ }).getAttribute('href')
      expect(card).toContain('/sites/default/files/posters/TrovanaBusinessCardSmallWelsh.jpg')
      // A link can look right and still lead nowhere, so the file itself is fetched.
      await expect(await page.request.get(card!)).toBeOK()

      const open = page.getByRole('button', { name: 'I put up a poster!' })
      const dialog = page.getByRole('dialog')
      const save = dialog.getByRole('button', { name: 'Save details' })
      await open.click()
      // Saving without a description must complain and keep the dialog open.
      await save.click()
      await expect(dialog.getByText('Please say where the poster is.')).toBeVisible()
      await dialog.getByLabel('Where is it?').fill('The pier')
      await dialog.getByRole('button', { name: 'Cancel' }).click()
      await expect(dialog).toBeHidden()

      await open.click()
      // Cancel closes the dialog but keeps what was typed for the next time.
      await expect(dialog.getByLabel('Where is it?')).toHaveValue('The pier')
      await dialog.getByPlaceholder(/location|place/i).fill('SB9 9ZZ')
      // Saving waits until the map has loaded tiles for the place that was entered, so that its
      // position is known.
      await expect(dialog.locator('.leaflet-tile[src*="/tile/1"]').first()).toBeAttached()
      await save.click()
      await expect(dialog.getByText('Not now.')).toBeVisible()
      refuse = false
      // The second try should send just the name, since the place was stored by the first. A count
      // of 2 would mean the same poster had been recorded twice.
      await save.click()
      await expect(dialog).toBeHidden()
      expect(added).toBe(1)

      await page.getByRole('link', { name: 'here', exact: true }).click()
      await expect(page.getByTitle('2001', { exact: true })).toBeAttached()
    })

    test('a member follows an old link to a noticeboard, and comments', async ({ page }) => {
      await signIn(page, 'member', '/poster/1')
      // The old address is replaced by the new one for the same number.
      await expect(page).toHaveURL('/noticeboards/1')
      await page.getByRole('button', { name: 'Save comments' }).click()
      await expect(page.getByText('Please enter a comment.')).toBeVisible()
      await page.getByLabel('Comments').fill('Closed on Mondays.')
      await page.getByRole('button', { name: 'Save comments' }).click()
      // New entries come first, so the comment is looked for in the top row. The poster put up
      // afterwards takes that place in turn.
      await expect(page.getByRole('row').first()).toContainText('"Closed on Mondays." - by ')
      await expect(page.getByLabel('Comments')).toHaveValue('')
      await page.getByRole('button', { name: 'I put up a poster!' }).click()
      await expect(page.getByRole('row').first()).toContainText('Poster put up by ')
    })

    test('a member invites a contact', async ({ page }) => {
      // The phone has to be in place before the app loads, as it may look for it on starting.
      const phone = await playPhone(page)
      await signIn(page, 'member', '/promote')
      const invite = page.getByRole('button', { name: 'Invite your friends!' })
      // At first the address book is closed without a choice.
      await phone.ignoreNext('pickContact')
      await invite.click()
      // The first call must have been made before the button is pressed again. Otherwise the
      // ignored choice might fall on the second press.
      await expect.poll(() => phone.calls('Contacts.pickContact')).toHaveLength(1)
      await invite.click()
      await page.getByLabel('Personalise your invitation message:').fill('Try it!')
      await page.getByRole('link', { name: 'Sam Reed mobile' }).first().click()
      // The message is encoded for an address: the space becomes %20, while the exclamation mark
      // may stay. Comparing the whole list also shows that it was opened once.
      await expect
        .poll(() => phone.calls('AppLauncher.openUrl'))
        .toEqual([{ url: 'whatsapp://send?phone=+441632960001&text=Try%20it!' }])
    })
  })
}

test('a noticeboard that got no name is gone after a cancel', async ({ page }) => {
  // Counts what the server has, as the page would not tell whether a half-saved poster remains.
  const boards = async () => (await actAs(page, 'member', 'GET', '/noticeboard')).noticeboards.length
  const before = await boards()
  await signIn(page, 'member', '/noticeboards')
  await page.getByRole('button', { name: 'I put up a poster!' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Where is it?').fill('The pier')
  await page.route('**/api/noticeboard', (route) =>
    route.request().postDataJSON().name
      ? route.fulfill({ json: { ret: 2, status: 'Not now.' } })
      : route.continue(),
  )
  await dialog.getByRole('button', { name: 'Save details' }).click()
  await expect(dialog.getByText('Not now.')).toBeVisible()
  // The poster exists without a name at this point: one more than before. Without this check, the
  // count after the cancel could be right simply because nothing was ever made.
  expect(await boards()).toBe(before + 1)
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  // The removal takes a request of its own after the press, so the count is asked for until it is
  // back.
  await expect.poll(boards).toBe(before)
})

test('a visitor is asked to sign in at a noticeboard', async ({ page }) => {
  // No sign-in comes first, so the page is seen as a visitor would see it.
  await page.goto('/noticeboards/1')
  await expect(page.getByLabel('Comments')).toBeDisabled()
  await page.getByRole('button', { name: 'I put up a poster!' }).click()
  await expect(page.getByLabel('Email address')).toBeVisible()
})

test('a short link that opens the app goes to the browser, and leaves the app at home', async ({ page }) => {
  const phone = await playPhone(page)
  await signIn(page, 'moderator', '/shortlink/ashcombe')
  // The app itself ends up on its start page. The short link is handed to the browser, once and
  // with its full address.
  await expect(page).toHaveURL('/tendrix')
  await expect
    .poll(() => phone.calls('AppLauncher.openUrl'))
    .toEqual([{ url: 'https://short.sandbox.test/ashcombe' }])
})
