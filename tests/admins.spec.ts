import { actAs, expect, signIn, test } from './helpers/app'
import { readAgain } from './helpers/readAgain'
import { gate, loseAnswer } from './helpers/requests'

test('a mail to all members is written, checked, and sent once', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/admins')
  await page.getByRole('tab', { name: 'Create' }).click()
  const create = page.getByRole('tabpanel', { name: 'Create' })
  await create.getByRole('combobox').selectOption({ label: 'Ashcombe Trovana' })

  const requests: string[] = []
  page.on('request', (request) => {
    // Reading the list adds a query to the address, so it is not counted.
    if (request.method() === 'POST' && request.url().endsWith('/api/admin')) requests.push(request.url())
  })
  const send = create.getByRole('button', { name: 'Send to Pending ADMINs' })
  await create.getByLabel('Subject of ADMIN:').fill('ADMIN: Swap day')
  await create.getByLabel('Call To Action link:').fill('the hall')
  await send.click()
  await expect(create.getByText('Please leave the word ADMIN out')).toBeVisible()
  await expect(create.getByText('Please add the message')).toBeVisible()
  await expect(create.getByText('Please enter a web address')).toBeVisible()
  expect(requests).toHaveLength(0)

  // "Badminton" contains the letters of "admin" but not the word, so this subject has to be
  // accepted.
  await create.getByLabel('Subject of ADMIN:').fill('Badminton and Spring fair')
  await create.getByLabel('Body of ADMIN:').fill('Come along on Saturday.')
  await create.getByLabel('Call To Action text:').fill('See the map')
  await create.getByLabel('Call To Action link:').fill('example.org/hall')
  // The list is opened while the mail is still on its way.
  const sending = gate()
  await page.route('**/api/admin', sending.hold, { times: 1 })
  // Presses twice while the first request is held. The count below must still be 1.
  await send.dblclick()
  await create.getByRole('combobox').selectOption({ label: 'Birchley Trovana' })
  const listed = page.waitForResponse('**/api/admin?*')
  await page.getByRole('tab', { name: /Pending/ }).click()
  // This list was answered while the mail was held, so it can't contain the mail. The card has to
  // appear through something that happens after the sending.
  await listed
  sending.open()
  const card = page.getByRole('button', { name: /Spring fair/ })
  await expect(card).toHaveCount(1)
  expect(requests).toHaveLength(1)

  await card.click()
  await page.getByRole('button', { name: 'Approve and Send' }).click()
  await expect(card).toHaveCount(0)
  await page.getByRole('tab', { name: 'Previous' }).click()
  const sent = page.getByRole('button', { name: /Spring fair.*Queued for send/ })
  await sent.click()
  await expect(page.getByText('See the map: https://example.org/hall')).toBeVisible()

  await page.getByRole('tab', { name: 'Create' }).click()
  // The message names the community the mail went to, although another was chosen while it was on
  // its way. That later choice has to stay as well.
  await expect(create).toContainText('Your ADMIN for Ashcombe Trovana now waits')
  await expect(create.getByRole('combobox').locator('option:checked')).toHaveText('Birchley Trovana')
})

test('a suggested mail is not sent empty, and keeps what was written while others are read', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/admins')
  await page.getByRole('button', { name: /school uniforms/ }).click()
  const pending = page.getByRole('tabpanel', { name: /Pending/ })
  // The panel can hold the fields of several mails, so this takes the one on show. It is looked up
  // anew at each use.
  const text = pending.getByLabel('Body of ADMIN:').locator('visible=true')
  const approve = pending.getByRole('button', { name: 'Approve and Send' }).locator('visible=true')

  await text.fill('')
  await approve.click()
  await expect(pending.getByText('Please add the message')).toBeVisible()
  await text.fill('Uniforms are at the library.')
  await page.getByRole('tab', { name: 'Previous' }).click()
  await expect(page.getByRole('button', { name: /garden tools/ })).toBeVisible()
  await page.getByRole('tab', { name: /Pending/ }).click()
  await expect(text).toHaveValue('Uniforms are at the library.')

  await approve.click()
  await expect(approve).toHaveCount(0)
  await page.getByRole('tab', { name: 'Previous' }).click()
  await page.getByRole('button', { name: /school uniforms/ }).click()
  await expect(page.getByText('Uniforms are at the library.')).toBeVisible()
})

test('a list that was read before an approval does not undo it', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/admins')
  const mail = page.getByRole('button', { name: /Swap day/ })
  await mail.click()

  // Two pairs: `approving` and `reading` open when a request has got to a certain point,
  // `approval` and `answer` when it may go on.
  const [approving, approval, reading, answer] = [gate(), gate(), gate(), gate()]
  await page.route('**/api/admin', async (route) => {
    if (route.request().postDataJSON()?.pending === 0) {
      approving.open()
      await approval.opened
    }
    await route.continue()
  })
  await page.getByRole('button', { name: 'Approve and Send' }).click()
  await approving.opened

  await page.route('**/api/admin?*', async (route) => {
    // Fetched while the approval is still held, so this answer lists the mail as pending. It is
    // delivered after the approval has shown on the page.
    const response = await route.fetch()
    const json = await response.json()
    // A change to another mail shows when this answer has been taken in.
    for (const admin of json.admins) admin.subject = admin.subject.replace('garden tools', 'lawnmowers')
    reading.open()
    await answer.opened
    await route.fulfill({ response, json })
  })
  await page.getByRole('tab', { name: 'Previous' }).click()
  await reading.opened
  approval.open()
  await expect(mail).toContainText('Queued for send')
  answer.open()
  await expect(page.getByRole('button', { name: /lawnmowers/ })).toBeVisible()
  // The outdated answer has been taken in by now, and the mail must not go back to pending.
  await expect(mail).toContainText('Queued for send')
})

test('a mail that a colleague has corrected is shown again before it goes', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/admins')
  // Found by its number, because the subject is about to change and a locator is evaluated again
  // at each use.
  const card = page.locator('.card').filter({ hasText: '#1 ' })
  await card.getByRole('button', { name: /Swap day/ }).click()
  await card.getByLabel('Subject of ADMIN:').fill('Badminton rackets')
  // The colleague changes both fields, but the moderator has typed in the subject alone. So the
  // new body is taken over, while the two subjects conflict and need a decision.
  await actAs(page, 'backup', 'PATCH', '/admin', { id: 1, subject: 'Swap Sunday', text: 'It is on Sunday.' })

  await card.getByRole('button', { name: 'Approve and Send' }).click()
  await expect(card.getByRole('status')).toContainText('The subject and the body have changed meanwhile.')
  await expect(card.getByLabel('Body of ADMIN:')).toHaveValue('It is on Sunday.')

  await readAgain(page)
  await card.getByRole('button', { name: 'Approve and Send' }).click()
  const question = page.getByRole('dialog', { name: 'Somebody else has changed this ADMIN' })
  await expect(question).toContainText('They changed the subject too.“Swap Sunday”')
  await question.getByRole('button', { name: 'Confirm' }).click()
  await expect(card.getByRole('button', { name: 'Approve and Send' })).toHaveCount(0)
  const { admins } = await actAs(page, 'backup', 'GET', '/admin', { groupid: 1 })
  // The stored mail joins both: the moderator's confirmed subject and the colleague's body.
  expect(admins).toContainEqual(
    expect.objectContaining({
      id: 1,
      subject: 'Badminton rackets',
      text: 'It is on Sunday.',
      pending: false,
    }),
  )
})

// The same steps run for both ways a mail can stop being pending. The method is what the colleague
// sends, and the reason is what the card then has to say.
for (const [what, method, reason] of [
  ['approved', 'PATCH', 'This ADMIN has been approved meanwhile.'],
  ['deleted', 'DELETE', "This ADMIN isn't there any more."],
] as const) {
  test(`a correction stays when a colleague has ${what} its mail, with the reason`, async ({ page }) => {
    await signIn(page, 'moderator', '/tendrix/admins')
    await page.getByRole('button', { name: /Swap day/ }).click()
    const card = page
      .getByRole('tabpanel', { name: /Pending/ })
      .locator('.card')
      .filter({ hasText: '#1 ' })
    const text = card.getByLabel('Body of ADMIN:')
    await text.fill('Bring a bag.')
    // Choosing another community changes the list, which shows by a different mail going away. The
    // card with unsaved text has to stay, since the next steps still use it.
    await page.getByLabel('Community', { exact: true }).first().selectOption('2')
    await expect(page.getByRole('button', { name: /New collection point/ })).toBeHidden()

    await actAs(page, 'backup', method, '/admin', { id: 1, pending: 0 })
    await card.getByRole('button', { name: 'Save changes' }).click()
    await expect(card.getByRole('status')).toContainText(`${reason} Your changes can't be saved any more.`)
    await expect(text).toHaveValue('Bring a bag.')
    await card.getByRole('button', { name: 'Discard my changes' }).click()
    await expect(card).toHaveCount(0)
  })
}

test('pressing the open tab brings new mails, and takes away those that a colleague has deleted', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/admins')
  // Waits for the first list, which could otherwise be read after the colleague's changes and show
  // them without the press.
  await expect(page.getByRole('button', { name: /Swap day/ })).toBeVisible()
  await actAs(page, 'backup', 'POST', '/admin', { groupid: 1, subject: 'Repair café', text: 'On Friday.' })
  await actAs(page, 'backup', 'DELETE', '/admin', { id: 1 })
  await page.getByRole('tab', { name: /Pending/ }).click()
  await expect(page.getByRole('button', { name: /Repair café/ })).toBeVisible()
  await expect(page.getByRole('button', { name: /Swap day/ })).toHaveCount(0)
})

test('a mail that may have gone to all communities goes out again only after a question', async ({
  page,
}) => {
  await signIn(page, 'support', '/tendrix/admins')
  await page.getByRole('tab', { name: 'Create' }).click()
  const create = page.getByRole('tabpanel', { name: 'Create' })
  await create.getByRole('combobox').selectOption({ label: '-- Systemwide --' })
  await create.getByLabel('Subject of ADMIN:').fill('Spring fair')
  await create.getByLabel('Body of ADMIN:').fill('Come along on Saturday.')
  const send = create.getByRole('button', { name: 'Send to all communities' })
  let sent = 0
  // Counts every attempt and loses its answer, so the page can't know whether the mail went out.
  await page.route('**/api/admin', (route) => (sent++, loseAnswer(route)))
  await send.click()
  await expect(create.getByRole('alert')).toBeVisible()

  await send.click()
  const question = page.getByRole('dialog', { name: 'Suggest an ADMIN to all communities again?' })
  await question.getByRole('button', { name: 'Cancel' }).click()
  // Counted once the question has gone: the second press has asked, but sent nothing.
  await expect(question).toBeHidden()
  expect(sent).toBe(1)
})
