/*
 * Follows a moderator's work on approved members: settings, chats, search, bans, adding, merging
 * and export. Much of it concerns timing and failure, so requests are held by gates, answered with
 * errors or crashed while the page is in use. What was stored is often read back from the server
 * through actAs, because a page can show a value that was never saved. The member list is
 * addressed by community and search term, which lets a test open directly on one person.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import Papa from 'papaparse'
import { actAs, expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { crash, gate } from './helpers/requests'

const ASHCOMBE = '/tendrix/members/approved/1'

const cardOf = (page: Page, name: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name }) })
/**
 * Reads the account as support, whoever is signed in on the page, so checks built on it see the
 * stored state.
 */
const userOf = async (page: Page, id: number) => (await actAs(page, 'support', 'GET', '/user', { id })).user

async function search(page: Page, term: string) {
  await page.getByRole('searchbox').fill(term)
  await page.getByRole('searchbox').press('Enter')
}

// The same steps run at both widths. At 390 px some parts of a card are folded away, so the test
// has to open them first; at 1280 px they are open already.
for (const width of [390, 1280]) {
  test(`a moderator goes from a post to its poster and looks after them, at ${width} px`, async ({
    page,
  }) => {
    await page.setViewportSize({ width, height: 844 })
    await signIn(page, 'moderator', '/tendrix/messages/pending')
    const post = page.getByRole('article').filter({ hasText: 'OFFER: Oak bookcase' })
    if (width === 390) await post.getByRole('button', { name: 'Priya Nair' }).click()
    await post.getByRole('link', { name: /Posted by/ }).click()

    // She is in two of the moderator's communities.
    const card = cardOf(page, 'Priya Nair')
    // Two memberships have to make one card. Two cards would also make the later lookups
    // ambiguous.
    await expect(card).toHaveCount(1)
    await page.getByLabel('Community', { exact: true }).selectOption({ label: 'Ashcombe Trovana' })
    await expect(card).toContainText('on Ashcombe')

    if (width === 390) await button(card, 'Settings').click()
    await card.getByLabel('OFFER and WANTED posts:').selectOption({ label: 'Never' })
    await card.getByLabel('Role').selectOption('Moderator')
    // The two selects save by themselves, without a button, so the server is asked until both have
    // arrived. "Never" is stored as the frequency 0.
    await expect
      .poll(async () => (await userOf(page, 9)).memberof[0])
      .toMatchObject({ id: 1, emailfrequency: 0, role: 'Moderator' })

    if (width === 390) await button(card, 'More').click()
    await card.getByText('Allow autosend').click()
    await card.locator('.action-bar .quiet-buttons .btn-primary').first().click()
    const dialog = page.getByRole('dialog', { name: 'Message to Priya Nair' })
    // Begins listening before the press, and picks the mail out from other requests by its action.
    const sent = page.waitForRequest((request) => !!request.postData()?.includes('Leave Approved Member'))
    await button(dialog, 'Send and Leave').click()
    expect((await sent).postDataJSON()).toMatchObject({ userid: 9, groupid: 1, stdmsgid: expect.any(Number) })
    await expect(dialog).toBeHidden()
  })
}

test('two mail toggles pressed in a row both count, and keep what the member has changed meanwhile', async ({
  page,
}) => {
  // The address ends in the community and the term: community 1, and 8 as the search.
  await signIn(page, 'moderator', '/tendrix/members/approved/search/1/8')
  await button(page, 'Settings').click()
  await expect(page.getByRole('switch', { name: 'Autorepost' })).toBeDisabled()
  // The member changes a setting after the page has read the account. A save that sent the page's
  // whole copy back would lose it.
  await actAs(page, 'support', 'PATCH', '/user', { id: 8, settings: { simple: true } })

  const answer = gate()
  // Holds only the first save, so that the second toggle is pressed while the first is still on
  // its way.
  await page.route('**/api/user', answer.hold, { times: 1 })
  await page.getByText('Chat On', { exact: true }).click()
  await page.getByText('Own Chats Off').click()
  answer.open()
  await expect
    .poll(async () => (await userOf(page, 8)).settings)
    .toMatchObject({ simple: true, notifications: { email: false, emailmine: true, push: true } })
})

test('on a phone, the chat that was asked for last opens', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signIn(page, 'moderator', '/tendrix/members/approved/1')
  const chats = page.getByRole('article').getByRole('button', { name: 'Chat', exact: true })
  await expect(chats.nth(1)).toBeVisible()
  // Read now, because the list is no longer on the page once the chat has opened.
  const name = await page.getByRole('article').nth(1).getByRole('heading').innerText()
  const [first, second] = [gate(), gate()]
  const gates = [first, second]
  await page.route('**/api/chat/rooms', (route) => {
    const opens = route.request().postData()?.includes('userid')
    // The first request that names a user gets the first gate and the next one the second. When
    // the gates are used up, or the request opens no chat, it goes on as usual.
    return (opens && gates.shift()?.hold(route)) || route.continue()
  })
  await chats.nth(0).click()
  await chats.nth(1).click()
  first.open()
  // The first answer has been dealt with when its button is no longer busy. The page must not have
  // gone to that chat, as the second was asked for later.
  await expect(chats.first()).not.toHaveAttribute('aria-busy', 'true')
  second.open()
  await expect(page).toHaveURL(/\/chats\/\d+/)
  await expect(page.getByRole('heading', { name })).toBeVisible()
})

test('an answer that comes late puts no old value back on a card', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/approved/search/1/8')
  await button(page, 'Settings').click()
  const toggle = (name: string) => page.getByRole('switch', { name })
  await expect(toggle('Suggestions')).toBeChecked()
  // read opens when the server has answered, late when the page may have that answer. Between the
  // two lies the moment in which the page is ahead of the answer.
  const [read, late] = [gate(), gate()]
  await page.route(
    /api\/user\?id=8/,
    async (route) => {
      // Fetched before the second toggle is pressed, so the answer still says that the newsletters
      // are on.
      const response = await route.fetch()
      read.open()
      await late.opened
      await route.fulfill({ response })
    },
    { times: 1 },
  )
  await page.getByText('Suggestions On').click()
  // Without this wait the account might be read only after the second change, and the answer
  // wouldn't be old.
  await read.opened
  await page.getByText('Newsletters On').click()
  await expect(toggle('Newsletters')).not.toBeChecked()
  // Waiting has to begin before the gate opens, or the end of the request could be missed.
  const answer = page.waitForEvent('requestfinished', (request) => request.method() === 'GET')
  late.open()
  await answer
  // Gives the page time to take the answer in. An expectation that the toggle is off would hold at
  // once, before the old value could come back.
  await page.waitForTimeout(200)
  expect(await toggle('Newsletters').isChecked()).toBe(false)
})

test('the search follows its address, whatever the term holds', async ({ page }) => {
  await signIn(page, 'moderator', ASHCOMBE)
  await search(page, ' oscar ')
  // The spaces around the term are dropped before it goes into the address.
  await expect(page).toHaveURL(/search\/1\/oscar$/)
  await expect(page.getByRole('article')).toHaveText([/Oscar Finch/])

  await expect(page.locator('.entry.current')).toHaveText('Approved')

  // Deleting the term to type another keeps the box and the keyboard.
  await page.getByRole('searchbox').clear()
  // The keyboard types into whatever has the focus. If clearing the box had rebuilt it or taken
  // the focus away, the letters would be lost.
  await page.keyboard.type('a/b?c#d', { delay: 50 })
  await page.keyboard.press('Enter')
  await expect(page.getByText('There are no members at the moment.')).toBeVisible()
  // The characters /, ? and # have a meaning in an address, so the term comes back whole only if
  // it is encoded on the way.
  await expect(page.getByRole('searchbox')).toHaveValue('a/b?c#d')

  // One step back has to reach the search for oscar, so neither clearing the box nor typing may
  // have left a step of its own.
  await page.goBack()
  await expect(page.getByRole('article')).toHaveText([/Oscar Finch/])
  await expect(page.getByRole('searchbox')).toHaveValue('oscar')
})

test('a moderator reactivates a bouncing member, and bans and unbans somebody', async ({ page }) => {
  await signIn(page, 'moderator', ASHCOMBE)
  const dialog = page.getByRole('dialog')
  await page.getByLabel('Member type').selectOption('Bouncing')
  await button(cardOf(page, 'Frank Moss'), 'Reactivate').click()
  // The card stays after the press and carries the message, though the member is no longer
  // bouncing.
  await expect(cardOf(page, 'Frank Moss')).toContainText("We'll try sending them mail again")

  // Nia has not joined.
  await page.getByLabel('Member type').selectOption('Banned')
  await button(page, 'Ban').click()
  await dialog.getByLabel('User id').fill('6')
  await button(dialog, 'Ban').click()
  const card = cardOf(page, 'Nia New')
  await expect(card).toContainText('This trovanar is banned from this group.')

  await button(card, 'Unban').click()
  await button(dialog, 'Confirm').click()
  await expect(card).not.toContainText(/banned/i)
})

test('a moderator adds a member, who is told why even when the first mail fails', async ({ page }) => {
  await signIn(page, 'moderator', ASHCOMBE)
  const dialog = page.getByRole('dialog')
  const count = page.getByText(/This group has/)
  // match gives an array with one string, which Number turns into the first number of the
  // sentence.
  const before = Number((await count.innerText()).match(/\d+/))

  const mails: string[] = []
  await page.route('**/api/memberships*', (route) => {
    // Reads have no body to parse, hence the empty object as a fallback. Only a mail has a body
    // field, so adding itself passes through.
    const { body } = route.request().postDataJSON() ?? {}
    // push returns the new length of the list, which is 1 for the first mail alone. A request
    // without a body isn't counted.
    const isFirstMail = body && mails.push(body) === 1
    return isFirstMail
      ? route.fulfill({ json: { ret: 3, status: 'The mail server is busy' } })
      : route.fallback()
  })
  await button(page, 'Add').click()
  await dialog.getByLabel('Email address').fill('zara@example.test')
  // An address alone isn't enough: a reason has to be given as well.
  await expect(button(dialog, 'Add')).toBeDisabled()
  await dialog.getByPlaceholder('Why have you added them?').fill('You asked at the fair.')
  await button(dialog, 'Add').click()
  await expect(dialog).toContainText('The mail server is busy')
  await expect(dialog).toContainText("We've added them.")

  await button(dialog, 'Send reason').click()
  await expect(button(dialog, 'Send reason')).toBeHidden()
  // The reason is sent again word for word, so the dialog must keep it after the failure.
  expect(mails).toEqual(['You asked at the fair.', 'You asked at the fair.'])
  await button(dialog, 'Close').last().click()
  await expect(cardOf(page, 'zara')).toBeVisible()
  // Exactly one more than before, so sending the mail again hasn't added the person twice.
  await expect(count).toContainText(`${before + 1} members`)

  await button(cardOf(page, 'zara'), 'More').click()
  await button(cardOf(page, 'zara'), 'Remove').click()
  await button(dialog, 'Confirm').click()
  await expect(count).toContainText(`${before} members`)

  await button(page, 'Add').click()
  // The dialog has to open empty and not with the address of the person added last.
  await expect(dialog.getByLabel('Email address')).toHaveValue('')
})

test('a mail that fails after somebody was added keeps nobody else from being added', async ({ page }) => {
  await signIn(page, 'moderator', ASHCOMBE)
  const dialog = page.getByRole('dialog')
  // Here no mail gets through, while a request without a body reaches the server: the person is
  // added but never told.
  await page.route('**/api/memberships', (route) =>
    route.request().postDataJSON()?.body ? crash(route) : route.fallback(),
  )
  await button(page, 'Add').click()
  await dialog.getByLabel('Email address').fill('zara@example.test')
  await dialog.getByPlaceholder('Why have you added them?').fill('You asked at the fair.')
  await button(dialog, 'Add').click()
  await expect(dialog).toContainText("We've added them.")
  await button(dialog, "Don't send it").click()
  // Giving up the mail has to close the dialog, or the next person couldn't be added.
  await expect(dialog).toHaveCount(0)

  await button(page, 'Add').click()
  await expect(dialog.getByLabel('Email address')).toHaveValue('')
})

test('two accounts are merged, but none of a partner network', async ({ page }) => {
  await signIn(page, 'admin', '/tendrix/members/approved/search/green')
  const dialog = page.getByRole('dialog')
  await expect(page.getByRole('article')).toHaveCount(2)
  await button(page, 'Merge').click()
  // The capitals are deliberate input: the partner's domain has to be recognised whatever the
  // case.
  await dialog.getByLabel('First email').fill('lou-g1@PARTNER.example.test')
  await dialog.getByLabel('Second email').fill('member@sandbox.test')
  await dialog.getByLabel('Reason').fill('One person')
  await expect(dialog).toContainText("You can't merge TrashNothing members.")
  await expect(button(dialog, 'Merge')).toBeDisabled()

  await dialog.getByLabel('First email').fill('mel.green@example.test')
  await dialog.getByText('Merge by email').click()
  await expect(button(dialog, 'Merge')).toBeDisabled()
  await dialog.getByText('Merge by user id').click()
  // click waits until the button is enabled, so switching back to user ids has to make the form
  // usable again without new entries.
  await button(dialog, 'Merge').click()
  await expect(dialog).toContainText("We've merged them.")
  await button(dialog, 'Close').last().click()
  await expect(page.getByRole('article')).toHaveText([/Mel Green/])
})

test.describe('in a large community', () => {
  test.use({ scale: 20 })

  test('an administrator exports every member, and the list stays as it is', async ({ page }) => {
    await signIn(page, 'admin', ASHCOMBE)
    await expect(cardOf(page, 'Rosa Lind')).toBeVisible()
    // The limit is far above the export's batches of 100, so this one request gives the list to
    // compare the file with.
    const query = { collection: 'Approved', groupid: 1, limit: 1000 }
    const { members } = await actAs(page, 'admin', 'GET', '/memberships', query)

    // The second batch fails once.
    let batches = 0
    // The word boundary keeps limit=1000 from matching limit=100, so only the export's batches are
    // counted.
    await page.route(/api\/memberships.*limit=100\b/, (route) =>
      ++batches === 2 ? route.fulfill({ json: { ret: 3, status: 'Too busy' } }) : route.fallback(),
    )
    await button(page, 'Export').click()
    const dialog = page.getByRole('dialog')
    // The first batch of 100 members arrives and the second fails, so the bar stands at 100 out of
    // all members: 25 for a list of 400.
    const progress = String(Math.round((100 * 100) / members.length))
    await expect(dialog.getByRole('progressbar')).toHaveAttribute('aria-valuenow', progress)

    // The file may come right after the press, so the wait for it starts together with the click.
    const [file] = await Promise.all([page.waitForEvent('download'), button(dialog, 'Try again').click()])
    expect(file.suggestedFilename()).toBe('members.csv')
    const text = await readFile(await file.path(), 'utf8')
    // The byte order mark tells spreadsheets that the file is UTF-8.
    expect(text).toMatch(/^\uFEFF/)
    const { data } = Papa.parse<Record<string, string>>(text, { header: true, skipEmptyLines: true })
    // Compares the ids in order, so a batch that was skipped, repeated or put in the wrong place
    // by the second try would show.
    expect(data.map(({ Id }) => Number(Id))).toEqual(members.map(({ userid }: { userid: number }) => userid))
    // A spreadsheet would run a cell that begins with = as a formula, so an apostrophe goes in
    // front. The quotes and the comma have to come through the CSV unharmed.
    expect(data.find(({ Id }) => Id === '17')?.Name).toBe(`'=1+1, "x"`)
    await expect(dialog).toBeHidden()
    await expect(cardOf(page, 'Rosa Lind')).toBeVisible()
  })
})

test('"Go to membership" shows the person first, also when the id is a part of others\' addresses', async ({
  page,
}) => {
  // Gives member 9 an address with an 8 in it, so that a search for 8 finds both this member and
  // the one with the id 8.
  await actAs(page, 'support', 'POST', '/user', { id: 9, action: 'AddEmail', email: 'flat8@example.test' })
  await signIn(page, 'moderator', '/tendrix/members/approved/search/1/8')
  // The order counts: the member with the id 8 comes before the one who only has it in an address.
  await expect(page.getByRole('article')).toHaveText([/Oscar Finch/, /Priya Nair/])
})
