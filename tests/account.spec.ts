/*
 * Drives the settings and profile pages in a browser, signed in as different people. Where the
 * outcome depends on what is under way, a route handler holds back or spoils an answer while the
 * test goes on pressing and typing. Changes from another device are made with `actAs`, past the
 * open page. What was stored is checked after a reload, by a request to the server, or in the
 * requests that the page sends. A route has to be in place before the press whose request it
 * should catch.
 */
import type { Locator, Page } from '@playwright/test'
import { actAs, expect, signIn, signInThroughDialog, test } from './helpers/app'
import { button } from './helpers/buttons'
import { followLink } from './helpers/followLink'
import { crash, endSession, gate, loseAnswer } from './helpers/requests'

const NEWCOMER = 6

/** Answers the next saves of one's own record with a refusal. */
async function refuseSaves(page: Page) {
  // The pattern has no query part, so it does not match reads that carry one. It stays in force
  // until the test calls `unroute`.
  await page.route('**/api/session', async (route) => {
    // A save is told by its override header, because the method of the request itself need not be
    // PATCH.
    const isSave = route.request().headers()['x-http-method-override'] === 'PATCH'
    // The refusal is an ordinary answer with a `ret` other than 0. The server never sees the save,
    // so the stored record keeps its old values.
    if (isSave) await route.fulfill({ json: { ret: 3, status: 'Not today.' } })
    else await route.fallback()
  })
}

test('a newcomer sets a postcode, a picture and an introduction, pauses mails, and leaves', async ({
  page,
}) => {
  // Triples the time limit. The upload below may take 30 s by itself, which is as long as
  // Playwright allows a whole test by default.
  test.slow()
  // Two memberships, so that the end of the test can show that leaving one community keeps the
  // other.
  for (const groupid of [1, 4]) {
    await actAs(page, 'newcomer', 'PUT', '/memberships', { userid: NEWCOMER, groupid })
  }
  await signIn(page, 'newcomer', '/settings')

  const postcode = page.getByRole('combobox', { name: 'Your postcode:' })
  await postcode.pressSequentially('sb1')
  await page.getByRole('option', { name: 'SB1 1AA' }).click()
  await page.getByRole('button', { name: 'Save your postcode' }).click()
  await expect(page.getByRole('img', { name: 'Saved' })).toBeVisible()

  const picture = page.getByRole('img', { name: 'Your picture' })
  await page.getByRole('button', { name: 'Upload photo' }).click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  await expect(picture).toHaveAttribute('src', /\/pictures\/upload\//, { timeout: 30_000 })
  const before = await picture.getAttribute('src')
  await page.getByRole('button', { name: 'Rotate left' }).click()
  // A turned picture gets a new address, so a changed `src` is the sign that the turn has come
  // through.
  await expect(picture).not.toHaveAttribute('src', before!)

  await page.getByRole('button', { name: 'Introduce yourself' }).click()
  await page.getByLabel('About you').fill('I mend bicycles 🚲')
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('"I mend bicycles 🚲"')).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()

  const mails = page.getByRole('switch', { name: 'Regular emails' })
  await mails.press('Space')
  // The first ten characters of an ISO time are its date, in the form a date input takes. The day
  // is counted in UTC.
  const tomorrow = new Date(Date.now() + 24 * 60 * 60 * 1000).toISOString().slice(0, 10)
  await page.getByLabel('until').fill(tomorrow)
  const saveDay = page.getByRole('button', { name: 'Save the day' })
  await saveDay.click()
  // Looks for the tick inside this button, so that the tick of an earlier save can't satisfy the
  // check.
  await expect(saveDay.getByRole('img', { name: 'Saved' })).toBeVisible()

  await page.getByRole('button', { name: 'Show advanced settings' }).click()
  const community = page.locator('section section', { hasText: 'Dunmere' })
  await community.getByRole('button', { name: 'Leave' }).click()
  await expect(community).toBeHidden()

  // The reload drops what the page held in memory, so the values checked below must have been
  // stored.
  await page.reload()
  await expect(postcode).toHaveValue('SB1 1AA')
  await expect(picture).toHaveAttribute('src', /\/pictures\/upload\//)
  await expect(page.getByText('"I mend bicycles 🚲"')).toBeVisible()
  await expect(page.getByLabel('until')).toHaveValue(tomorrow)
  await page.getByRole('button', { name: 'Show advanced settings' }).click()
  await expect(page.locator('section section', { hasText: 'Ashcombe' })).toBeVisible()
  await expect(community).toBeHidden()
})

test('a picture shows as the server has it when the answer to its upload or its turn is lost', async ({
  page,
}) => {
  await signIn(page, 'member', '/settings')
  const picture = page.getByRole('img', { name: 'Your picture' })
  // Stays for the whole test, so it meets both the upload and the turn. Each reaches the server,
  // but the page does not learn how it went.
  await page.route('**/api/image', loseAnswer)
  await page.getByRole('button', { name: 'Upload photo' }).click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  await expect(page.getByText('We could not reach the server.')).toBeVisible({ timeout: 30_000 })
  await expect(picture).toHaveAttribute('src', /\/pictures\/upload\//)
  const before = await picture.getAttribute('src')
  await page.getByRole('button', { name: 'Rotate left' }).click()
  await expect(page.getByText('this may have gone through')).toBeVisible()
  await expect(picture).not.toHaveAttribute('src', before!)
})

test('a picture that was uploaded after the sign-in had ended is asked for again', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  await page.getByRole('button', { name: 'Upload photo' }).click()
  // The button is pressed while the session is still good, and the file is chosen after it has
  // ended, so it is the upload that meets the missing sign-in.
  await endSession(page)
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  await signInThroughDialog(page, 'member', '/settings')
  await expect(page.getByRole('alert')).toHaveText(/this was not done/)
})

test('a refused choice is reverted, and typed text stays with the error', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  await refuseSaves(page)

  const mails = page.getByRole('switch', { name: 'Mail me Chat messages' })
  await mails.press('Space')
  await expect(page.getByRole('alert')).toHaveText('Not today.')
  // The switch was on, the press turned it off, and the refusal has to turn it on again.
  await expect(mails).toBeChecked()

  const name = page.getByRole('textbox', { name: 'Your name' })
  await name.fill('Melody')
  await name.press('Enter')
  // One message is for the switch and one for the name, so the second refusal must not replace the
  // first.
  await expect(page.getByText('Not today.')).toHaveCount(2)
  await expect(name).toHaveValue('Melody')

  await page.unroute('**/api/session')
  // Saves a third field once saving works again. This must not carry the refused values along:
  // after the reload the first switch is still on, and the name is "Mel Green" and not "Melody".
  await page.getByRole('switch', { name: 'a copy of your own Chat messages' }).press('Space')
  await expect(page.getByRole('img', { name: 'Saved' })).toBeVisible()
  await page.reload()
  await expect(mails).toBeChecked()
  await expect(page.getByRole('switch', { name: 'a copy of your own Chat messages' })).toBeChecked()
  await expect(name).toHaveValue('Mel Green')
})

test('one choice for all communities, until one of them differs', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  const frequency = page.getByLabel('OFFER and WANTED posts:')
  await frequency.selectOption('Never')
  await expect(page.getByRole('img', { name: 'Saved' })).toBeVisible()

  await page.getByRole('button', { name: 'Show advanced settings' }).click()
  // The one choice has given way to one for each of the two communities. They bear the same label,
  // so the same locator now finds both.
  await expect(frequency).toHaveCount(2)
  // The tick of the first choice may still show.
  await expect(page.getByRole('img', { name: 'Saved' })).toBeHidden()
  await frequency.first().selectOption('Immediately')
  await expect(page.getByRole('img', { name: 'Saved' })).toBeVisible()

  await page.reload()
  // The advanced settings are not opened again here: two differing choices have to show as two by
  // themselves.
  await expect(frequency).toHaveCount(2)
  // -1 is the value of "Immediately". The other community still has 0, the "Never" that was chosen
  // for both at first.
  await expect(frequency.first()).toHaveValue('-1')
  await expect(frequency.last()).toHaveValue('0')
})

test('an introduction that was changed on another device is only replaced after a question', async ({
  page,
}) => {
  await signIn(page, 'member', '/settings')
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  const about = page.getByLabel('About you')
  await about.fill('I mend bicycles')
  // The change comes after the dialog was opened and filled, so the page still takes the old
  // introduction for the current one.
  await actAs(page, 'member', 'PATCH', '/session', { aboutme: 'I bake bread' })
  const question = page.getByRole('dialog', { name: 'Somebody else has changed this introduction' })
  // "Cancel" comes first, as it has to leave the dialog open with its text, ready for a second
  // Save. That Save must ask again, and "Confirm" then replaces the other text.
  for (const answer of ['Cancel', 'Confirm']) {
    // The question is a dialog too, so the one to save from is picked by the field it holds.
    await page.getByRole('dialog').filter({ has: about }).getByRole('button', { name: 'Save' }).click()
    await expect(question).toContainText('I bake bread')
    await question.getByRole('button', { name: answer }).click()
    if (answer === 'Cancel') await expect(about).toHaveValue('I mend bicycles')
  }
  await expect(page.getByText('"I mend bicycles"')).toBeVisible()
})

test('a thumbs down needs a reason and a few words, and can be taken back', async ({ page }) => {
  await signIn(page, 'moderator', '/settings')
  await page.goto('/profile/5')
  const down = page.getByRole('button', { name: 'thumbs down' })
  // Later counts are compared with this one, so the test does not depend on how many thumbs the
  // profile starts with.
  const count = Number(await down.innerText())
  await down.click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Submit' }).click()
  await expect(dialog.getByRole('alert')).toHaveText('Please select a reason and add some detail. Thanks.')

  await dialog.getByLabel('Stopped replying').check()
  await dialog.getByLabel('a bit of detail').fill('I waited for two weeks.')
  await dialog.getByRole('button', { name: 'Submit' }).click()
  await expect(dialog).toBeHidden()
  await expect(down).toHaveText(String(count + 1))

  // Pressing a thumb that is already given takes it back at once, without asking for a reason.
  await down.click()
  await expect(down).toHaveText(String(count))
})

test('a thumbs down that is given while a thumbs up is on its way replaces it', async ({ page }) => {
  await signIn(page, 'moderator', '/profile/5')
  const up = page.getByRole('button', { name: 'thumbs up' })
  const down = page.getByRole('button', { name: 'thumbs down' })
  const count = Number(await down.innerText())
  const answer = gate()
  // Holds back a single request, that of the thumbs up. Those that follow it are let through.
  await page.route('**/api/user', answer.hold, { times: 1 })
  await up.click()
  await down.click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Unpleasant behaviour').check()
  await dialog.getByLabel('a bit of detail').fill('He shouted at me.')
  await dialog.getByRole('button', { name: 'Submit' }).click()
  // Let go after the thumbs down was submitted, so that both are under way together. Opened any
  // earlier, the test would show two ratings given one after the other.
  answer.open()
  await expect(dialog).toBeHidden()
  await expect(down).toHaveText(String(count + 1))
  await expect(down).toHaveAttribute('aria-pressed', 'true')
  await expect(up).toHaveAttribute('aria-pressed', 'false')
})

test("a member's own profile lists the same posts as it does for others", async ({ page, openAs }) => {
  const offers = (one: Page) => one.getByRole('heading', { name: /active OFFER/ })
  const visitor = await openAs('visitor', '/profile/5')
  await signIn(page, 'member', '/profile/5')
  // The expected text is read from the visitor's page, so no number of posts is fixed here.
  await expect(offers(page)).toHaveText(await offers(visitor).innerText())
})

test('a profile opens without a sign-in, and an unknown one says so', async ({ page }) => {
  await page.goto('/profile/5')
  await expect(page.getByRole('heading', { name: 'Mel Green' })).toBeVisible()
  await expect(page.getByRole('button', { name: 'thumbs up' })).toBeDisabled()
  await page.goto('/profile/nobody')
  await expect(page.getByText('There is no profile for that user')).toBeVisible()
})

test('a new address needs confirming, a taken one is refused, and a new password works', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  const address = page.getByRole('textbox', { name: 'Your email address:' })
  await address.fill('moderator@sandbox.test')
  await address.press('Enter')
  await expect(page.getByText('Somebody else uses this email address.')).toBeVisible()
  // A refused address must not look saved: neither the tick nor the mark of a valid field may
  // show.
  await expect(page.getByRole('img', { name: 'Saved' })).toBeHidden()
  await expect(address).not.toHaveClass(/is-valid/)
  await address.fill('mel@sandbox.test')
  // Typing alone takes the error away, before anything is sent again.
  await expect(page.getByText('Somebody else uses this email address.')).toBeHidden()
  await address.press('Enter')
  const dialog = page.getByRole('dialog', { name: 'Please check your mailbox' })
  await dialog.getByRole('button', { name: 'Close' }).last().click()

  const password = page.getByRole('textbox', { name: 'Choose password' })
  const save = page.getByRole('button', { name: 'Save password' })
  await save.click()
  await expect(page.getByText('Please enter a password.')).toBeVisible()
  await expect(password).toBeFocused()
  await password.fill('a new secret')
  await password.press('Enter')
  await expect(save.getByRole('img', { name: 'Saved' })).toBeVisible()
  // Signs in with the old address, since the new one has not been confirmed. The answer has `ret`
  // 0 if the new password was stored.
  const data = { email: 'member@sandbox.test', password: 'a new secret' }
  const answer = await page.request.post('/api/session', { data })
  expect(await answer.json()).toMatchObject({ ret: 0 })
})

test('a corrected mobile number is saved by the first tap, and never deleted unseen', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  const phone = page.getByPlaceholder('Your mobile')
  const save = page.getByRole('button', { name: 'Save your mobile number' })
  await phone.fill('01632 960123')
  await save.click()
  await expect(page.getByText('Please enter a mobile number.')).toBeVisible()
  await phone.fill('07700 900123')
  await save.click()
  await expect(save.getByRole('img', { name: 'Saved' })).toBeVisible()

  // This pattern asks for a query, so it spoils the reading of the record and leaves the saves
  // alone.
  await page.route('**/api/session?*', crash)
  await page.reload()
  const retry = page.getByRole('button', { name: 'Try again' })
  await expect(retry).toBeVisible()
  // Without the record, the field would be empty, and saving it could delete a number that nobody
  // has seen. So there must be no Save until the retry has brought the number back.
  await expect(save).toBeHidden()
  await page.unroute('**/api/session?*')
  await retry.click()
  await expect(phone).toHaveValue('07700 900123')
})

test('the settings show a postcode that was changed on another device', async ({ page }) => {
  const read = async () =>
    (await actAs(page, 'member', 'GET', '/session', { components: ['me'] })).me.settings
  await signIn(page, 'member', '/settings')
  const postcode = page.getByRole('combobox', { name: 'Your postcode:' })
  await expect(postcode).toHaveValue('SB1 1AA')
  await followLink(page, '/about')
  const { locations } = await actAs(page, 'member', 'GET', '/locations', { typeahead: 'SB5 5EE' })
  // Spreads the current settings, so that the PATCH carries them all with just `mylocation`
  // replaced.
  const settings = { ...(await read()), mylocation: locations[0] }
  await actAs(page, 'member', 'PATCH', '/session', { settings })
  const lookUp = gate()
  await page.route('**/api/locations?*', lookUp.hold)
  // The look-ups are held before the page is opened again. The postcode therefore has to show from
  // the record alone, while Save still asks for a choice until the look-up is answered.
  await page.goBack()
  await expect(postcode).toHaveValue('SB5 5EE')
  const save = page.getByRole('button', { name: 'Save your postcode' })
  await save.click()
  await expect(page.getByText('Please choose a postcode.')).toBeVisible()
  lookUp.open()
  await expect(page.getByText('Please choose a postcode.')).toBeHidden()
  await save.click()
  await expect(save.getByRole('img', { name: 'Saved' })).toBeVisible()
  expect((await read()).mylocation.name).toBe('SB5 5EE')
})

/** Saves a text, and its correction while the first is still on its way. */
async function saveAndCorrect(field: Locator, save: string, texts: [slip: string, correction: string]) {
  const page = field.page()
  const saving = gate()
  // Holds the first save and no other. It is opened after the second press, so the correction is
  // always made while the first text is unanswered.
  await page.route('**/api/session', saving.hold, { times: 1 })
  for (const text of texts) {
    await field.fill(text)
    await button(page, save).click()
  }
  saving.open()
}

test('a new password that is corrected while the first is saved is saved as well', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  await saveAndCorrect(page.getByPlaceholder('Choose password'), 'Save password', ['typpo', 'typo'])
  const logIn = async (password: string) =>
    (await page.request.post('/api/session', { data: { email: 'member@sandbox.test', password } })).json()
  // Polls, because nothing on the page tells when the second save is through. "typo" is accepted
  // once it has replaced "typpo".
  await expect.poll(async () => (await logIn('typo')).ret).toBe(0)
})

test('an address that is corrected while the first is saved is saved as well', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  const sent: string[] = []
  // Collects the addresses from the requests themselves, as an address that waits for its
  // confirmation is not yet the one to sign in with. Requests without a body add nothing.
  page.on('request', (request) => sent.push(...(request.postData()?.match(/\w+@mine\.test/g) ?? [])))
  const email = page.getByLabel('Your email address:')
  await saveAndCorrect(email, 'Save your email address', ['typpo@mine.test', 'typo@mine.test'])
  // Compares the whole list, so a wrong order or an address sent twice fails as well.
  await expect.poll(() => sent).toEqual(['typpo@mine.test', 'typo@mine.test'])
})

/** Presses Save while a typed postcode is still looked up. */
async function saveDuringLookup(page: Page, code: string) {
  const postcode = page.getByRole('combobox', { name: 'Your postcode:' })
  // Waits for the stored postcode first, or its late arrival could overwrite what is typed next.
  await expect(postcode).toHaveValue('SB1 1AA')
  const lookup = gate()
  await page.route('**/api/locations?*', lookup.hold)
  await postcode.fill(code)
  await button(page, 'Save your postcode').click()
  // The look-up is still held here. The caller has to open it, or the save never gets its
  // postcode.
  return { postcode, lookup }
}

test('Save waits for a postcode that is still looked up, and again for its correction', async ({ page }) => {
  const read = async () =>
    (await actAs(page, 'member', 'GET', '/session', { components: ['me'] })).me.settings.mylocation.name
  await signIn(page, 'member', '/settings')
  const { postcode, lookup } = await saveDuringLookup(page, 'SB5 5EE')
  lookup.open()
  await expect.poll(read).toBe('SB5 5EE')

  await saveAndCorrect(postcode, 'Save your postcode', ['SB1 1AA', 'SB5 5EE'])
  // The server had "SB5 5EE" before these two saves as well, so the poll below could pass too
  // early. Waiting until nothing is busy makes it read the result of the correction.
  await expect(page.locator('[aria-busy=true]')).toHaveCount(0)
  await expect.poll(read).toBe('SB5 5EE')
})

test('a postcode is saved also when its page is left while it is looked up', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  const { lookup } = await saveDuringLookup(page, 'SB1 2BB')
  await followLink(page, '/about')
  // Starts to listen before the look-up is let go, and is awaited after it, so the request can't
  // slip by in between.
  const saved = page.waitForRequest((request) => !!request.postData()?.includes('SB1 2BB'))
  lookup.open()
  await saved
})
