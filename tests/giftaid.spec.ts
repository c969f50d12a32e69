/*
 * Checks Gift Aid from both sides: a member makes a declaration, a reviewer corrects and decides
 * it, and donations are recorded by hand or from a bank list. Import tests put a CSV into the
 * page, validate and submit it, and mostly end with a donor search, because that shows what the
 * server holds and not what the page believes. Page routes refuse, drop or hold back answers, so
 * that a list has to be submitted again and any doubling would show. Changes by other people go
 * through actAs while the page under test stays open.
 */
import type { Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { followLink } from './helpers/followLink'
import { mayLeave } from './helpers/mayLeave'
import { readAgain } from './helpers/readAgain'
import { gate, loseAnswer } from './helpers/requests'

/**
 * The sixth name contains a comma and so needs its quotes: split at bare commas, the header would
 * have nine columns instead of eight.
 */
const HEADER =
  'Date,Amt,"Name on Xero",ID / GA from Tendrix,email address if known,"212 Reg, 213 One off",GA?,Ref'
/**
 * Every row names the same donor, so rows differ only in date, amount and reference. Amounts go in
 * as they are, and one with a comma must bring its own quotes, like '"1,250.00"'. The header
 * counts as row 1 in the page's messages, so the first donation is row 2.
 */
const bankList = (...rows: (readonly [date: string, amount: string, reference?: string])[]) =>
  [
    HEADER,
    ...rows.map(
      ([date, amount, reference = 'Gift']) =>
        `${date},${amount},"Green, M",GA 5,member@sandbox.test,213,Y,${reference}`,
    ),
  ].join('\n')

/**
 * Returns the card without waiting for the result. Callers must use an assertion that retries,
 * such as toContainText, or they may read the list of the search before.
 */
async function search(page: Page, text: string) {
  const card = page.getByRole('region', { name: 'Gift Aid search' })
  await card.getByRole('searchbox').fill(text)
  await card.getByRole('searchbox').press('Enter')
  return card
}

/** The search finds only donors who have made a declaration. */
async function openWithDonor(page: Page) {
  const declaration = { period: 'This', fullname: 'Mel Green', homeaddress: '1 Mill Lane' }
  // The declaration goes in before the reviewer signs in, so the page already has it when it first
  // reads its list.
  await actAs(page, 'member', 'POST', '/giftaid', declaration)
  await signIn(page, 'admin', '/tendrix/giftaid')
}

/**
 * Filling replaces the whole text, so nothing of an earlier list remains. The outcome isn't
 * awaited: it may be an error or a button to submit, and the caller checks which.
 */
async function validate(page: Page, csv: string) {
  await page.getByLabel('CSV of donations').fill(csv)
  await button(page, 'Validate CSV').click()
}

for (const width of [390, 1280]) {
  test(`a member declares and a reviewer approves at ${width} pixels`, async ({ page, openAs }) => {
    // The member works in a page of their own, so both people are present at once. The reviewer
    // signs in only after the declaration is saved and therefore finds it in the list.
    const member = await openAs('member', '/giftaid')
    for (const one of [page, member]) await one.setViewportSize({ width, height: 844 })
    await expect(button(member, 'Submit Gift Aid Declaration')).toBeDisabled()
    await member.getByLabel('Your full (real) name').fill('Mel')
    await member.getByRole('button', { name: /Click here to use 1 Church Road/ }).click()
    await button(member, 'Submit Gift Aid Declaration').click()
    await expect(member.getByText('We have saved your Gift Aid Declaration.')).toBeVisible()

    await signIn(page, 'admin', '/tendrix/giftaid')
    const menuEntry = page.locator('a[href="/tendrix/giftaid"]').first()
    // The count in the menu is checked on the wide layout only. It falls from 4 to 3 with the
    // approval, without a reload.
    if (width > 1000) await expect(menuEntry).toHaveText(/Gift Aid\s*4/)
    const card = page.getByRole('article', { name: 'Declaration of Mel' })
    // A name of one word can't be approved. "Mel" keeps the button disabled until the reviewer has
    // completed it to "Melanie Green".
    await expect(button(card, 'Looks Good')).toBeDisabled()
    await card.getByLabel('Full name').fill('Melanie Green')
    await button(card, 'Looks Good').click()
    await expect(card).toBeHidden()
    if (width > 1000) await expect(menuEntry).toHaveText(/Gift Aid\s*3/)

    await expect(await search(page, 'melanie')).toContainText('Gift Aid consent for four years before')
    // An array demands exactly these items in this order. The end anchor in the first pattern also
    // makes sure that no remark about a claim follows a plain PayPal gift.
    await expect((await search(page, 'nair')).getByRole('listitem')).toHaveText([
      /£5 on .* via PayPal\s*$/,
      /£12.50 on .* via PayPalGivingFund \(Gift Aid claimed by them not us\)/,
    ])
  })

  test(`donations are recorded by hand and from a bank list at ${width} pixels`, async ({ page }) => {
    await page.setViewportSize({ width, height: 844 })
    await openWithDonor(page)
    await page.getByLabel('User ID').fill('5')
    await page.getByLabel('Amount').fill('1.50')
    await button(page, 'Record external donation').click()
    await expect(page.getByText('Please choose the date of the donation.')).toBeVisible()
    await page.getByLabel('Date of donation').fill('2024-07-01')
    // The double click must record one donation. The search further down proves it, as it lists
    // £1.50 once.
    await button(page, 'Record external donation').dblclick()
    await expect(page.getByText('Recorded £1.50 from #5 on 1st July, 2024.')).toBeVisible()
    await expect(page.getByLabel('Amount')).toBeEmpty()

    // A plain 5 passes but £5 doesn't. It stands in the second donation, which is row 3 with the
    // header counted.
    await validate(page, bankList(['02/07/2024', '5'], ['03/07/2024', '£5']))
    await expect(page.getByRole('alert')).toHaveText('Invalid amount on row 3')
    await validate(page, bankList(['02/07/2024', '5']))
    await expect(button(page, 'Submit donations')).toBeVisible()
    // Editing the text after a validation takes the submit button away, so a list can't be
    // submitted that differs from the one that was checked.
    await page
      .getByLabel('CSV of donations')
      .fill(bankList(['02/07/2024', '5'], ['03/07/2024', '"1,250.00"']))
    await expect(button(page, 'Submit donations')).toBeHidden()
    await button(page, 'Validate CSV').click()
    await button(page, 'Submit donations').click()
    await expect(button(page, 'Submit donations')).toBeDisabled()
    // Once the import is over, the page no longer holds the reviewer back from leaving.
    await expect.poll(() => mayLeave(page)).toBe(true)

    await expect((await search(page, 'Mel Green')).getByRole('listitem')).toHaveText([
      /£1.50 on Jul 01, 2024/,
      /£5 on Jul 02, 2024/,
      /£1,250 on Jul 03, 2024/,
    ])

    await validate(page, bankList(['04/07/2024', '7']))
    await expect(button(page, 'Submit donations')).toBeDisabled()
    // The reviewer goes to another page and returns, and the list can then be submitted without a
    // second validation.
    await followLink(page, '/about')
    await followLink(page, '/tendrix/giftaid')
    await button(page, 'Submit donations').click()
    await expect(page.getByRole('list', { name: 'Submitted donations' })).toContainText('£7 from #5')
  })
}

test('an import that breaks off records nothing twice', async ({ page }) => {
  await openWithDonor(page)
  let sent = 0
  await page.route('**/api/donations', async (route) => {
    // Counts the requests over all submissions. The first stores row 2, the second is refused for
    // row 3, the third stores row 3, the fourth and fifth store rows 4 and 5 but lose their
    // answers, and the sixth stores row 6. If a stored row were sent again, the numbers would
    // shift and the expected messages would name other rows.
    sent++
    if (sent === 2) return route.fulfill({ json: { ret: 2, status: 'Not just now' } })
    // The request reaches the server before its answer is dropped or replaced by a 500, so these
    // rows are stored although the page can't know it.
    const response = await route.fetch()
    if (sent === 4) return route.abort()
    return route.fulfill(sent === 5 ? { status: 500 } : { response })
  })
  // The same member may give the same amount twice in a day.
  const csv = bankList(
    ['01/07/2024', '1'],
    ['01/07/2024', '1'],
    ['02/07/2024', '2'],
    ['03/07/2024', '3'],
    ['04/07/2024', '4'],
  )
  const results = page.getByRole('list', { name: 'Submitted donations' }).getByRole('listitem')

  await validate(page, csv)
  await button(page, 'Submit donations').click()
  await expect(page.getByRole('alert')).toHaveText('Stopped at row 3. Not just now')
  await expect(results).toHaveText([/recorded/, /failed/, /not sent/, /not sent/, /not sent/])
  await expect(page.getByText('submit the same list again')).toBeVisible()

  // The line break at the end changes the text but not the donations, so the page must still
  // recognise the list and go on at row 3.
  await validate(page, `${csv}\n`)
  for (const row of [4, 5]) {
    await button(page, 'Submit donations').click()
    await expect(page.getByRole('alert')).toContainText(
      `Stopped at row ${row}. The server's answer didn't arrive`,
    )
  }
  await button(page, 'Submit donations').click()
  // Rows whose answers were lost stay unknown and aren't sent again. The last row still goes out,
  // and with nothing left to send, the advice to submit again disappears.
  await expect(results).toHaveText([/recorded/, /recorded/, /unknown/, /unknown/, /recorded/])
  await expect(page.getByText('submit the same list again')).toBeHidden()
  // The space after the amount matters: without it, the pattern for £1 would also accept £1.50 or
  // £12.
  await expect((await search(page, 'Mel Green')).getByRole('listitem')).toHaveText([
    /£1 /,
    /£1 /,
    /£2 /,
    /£3 /,
    /£4 /,
  ])
})

test('an import that broke off records nothing twice after a log-out', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 844 })
  await openWithDonor(page)
  const csv = bankList(['01/07/2024', '1'], ['02/07/2024', '2'])
  let sent = 0
  // Only the second request is refused. The first has stored £1 by then, and everything after the
  // new log-in passes through.
  await page.route('**/api/donations', (route) =>
    ++sent === 2 ? route.fulfill({ json: { ret: 2, status: 'Not just now' } }) : route.continue(),
  )
  await validate(page, csv)
  await button(page, 'Submit donations').click()
  await expect(page.getByRole('alert')).toHaveText('Stopped at row 3. Not just now')

  await page.getByRole('link', { name: 'Logout' }).click()
  await expect(page).toHaveURL('/tendrix')
  // The knowledge that £1 is already recorded has to outlast the log-out. If it didn't, the search
  // at the end would show £1 twice.
  await signIn(page, 'admin')
  await page.locator('a[href="/tendrix/giftaid"]').first().click()
  await validate(page, csv)
  await button(page, 'Submit donations').click()
  await expect(button(page, 'Submit donations')).toBeDisabled()
  await expect((await search(page, 'Mel Green')).getByRole('listitem')).toHaveText([/£1 /, /£2 /])
})

test('of two equal gifts with different references, each is recorded', async ({ page }) => {
  await openWithDonor(page)
  // The two gifts agree in date, amount and donor, so the reference alone tells them apart.
  const rows = ['First', 'Second'].map((reference) => ['01/07/2024', '5', reference] as const)
  await page.route(
    '**/api/donations',
    async (route) => {
      // The first request goes through, and only then is a route added that refuses the next one.
      // Each route serves once, so the later submission reaches the server.
      await route.continue()
      const json = { ret: 2, status: 'Not just now' }
      await page.route('**/api/donations', (next) => next.fulfill({ json }), { times: 1 })
    },
    { times: 1 },
  )
  await validate(page, bankList(...rows))
  await button(page, 'Submit donations').click()
  await expect(page.getByRole('alert')).toHaveText('Stopped at row 3. Not just now')

  // This list has only the second gift, which was refused. It must not be taken for the first,
  // which is recorded with the same date and amount.
  await validate(page, bankList(rows[1]!))
  await button(page, 'Submit donations').click()
  await expect(button(page, 'Submit donations')).toBeDisabled()
  await expect((await search(page, 'Mel Green')).getByRole('listitem')).toHaveText([/£5 /, /£5 /])
})

for (const [way, leave] of [
  [
    'a link',
    async (page: Page) => {
      const question = page.getByRole('dialog', { name: 'Leave during the import?' })
      // Going back asks first, and Cancel keeps the import running on this page. The link asks
      // again, and this time the reviewer leaves.
      await page.goBack()
      await button(question, 'Cancel').click()
      await expect(question).toBeHidden()
      await page.getByRole('link', { name: 'Logs' }).click()
      await button(question, 'Leave').click()
      await expect(page).toHaveURL('/tendrix/logs')
    },
  ],
  [
    'a reload',
    async (page: Page) => {
      const question = page.waitForEvent('dialog')
      // The reload can't finish before its dialog is accepted, so both are awaited together.
      // Awaiting the reload first would hang.
      await Promise.all([page.reload(), question.then((dialog) => dialog.accept())])
    },
  ],
  [
    'maintenance',
    async (page: Page) => {
      // The answer with ret 111 to any read of Gift Aid sends the whole page to /maintenance. The
      // search serves only to cause such a read while the import is waiting.
      await page.route('**/api/giftaid?*', (route) => route.fulfill({ json: { ret: 111, status: 'Soon' } }))
      await search(page, 'Mel')
      await expect(page).toHaveURL('/maintenance')
    },
  ],
] as const) {
  test(`a list whose import was ended by ${way} is submitted again without doubling`, async ({
    page,
    context,
  }) => {
    // The first gate opens when the server has stored a £2 gift, the second when the page has been
    // left. Between the two, the donation exists but its answer is still out, and that is the
    // moment at which the import must end.
    const stored = gate()
    const held = gate()
    const list = bankList(['01/07/2024', '1'], ['02/07/2024', '2'], ['02/07/2024', '2'])
    await page.setViewportSize({ width: 1280, height: 800 })
    await openWithDonor(page)
    // The visit to the logs puts a page of the site into the history, so that going back during
    // the import has somewhere to lead.
    await page.getByRole('link', { name: 'Logs' }).click()
    await expect(page).toHaveURL('/tendrix/logs')
    await page.getByRole('link', { name: 'Gift Aid' }).click()
    // The £1 gift passes normally. For £2, the server stores the gift, the answer is held until
    // the page is gone, and then it is dropped.
    await page.route('**/api/donations', async (route) => {
      if (route.request().postDataJSON().amount === 1) return route.continue()
      await route.fetch()
      stored.open()
      await held.opened
      await route.abort()
    })
    await validate(page, list)
    await button(page, 'Submit donations').click()
    await expect(page.getByRole('listitem').filter({ hasText: '£1 from #5' })).toContainText(['', 'recorded'])
    await stored.opened
    await leave(page)
    held.open()

    // A new page in the same context shares the browser's storage but not the route above, so its
    // requests reach the server unhindered.
    const later = await context.newPage()
    await later.goto('/tendrix/giftaid')
    await validate(later, list)
    const results = later.getByRole('list', { name: 'Submitted donations' }).getByRole('listitem')
    // The outcome of the first attempt shows before anything is submitted. Of the two equal £2
    // gifts, the first is unknown and the second wasn't sent, so only the second goes out now and
    // the donor ends with £1, £2 and £2.
    await expect(results).toHaveText([/recorded/, /unknown/, /not sent/])
    await button(later, 'Submit donations').click()
    await expect(results).toHaveText([/recorded/, /unknown/, /recorded/])
    await expect((await search(later, 'Mel Green')).getByRole('listitem')).toHaveText([/£1 /, /£2 /, /£2 /])
  })
}

test('a refused decision keeps the declaration and its corrections', async ({ page }) => {
  await signIn(page, 'admin', '/tendrix/giftaid')
  const card = page.getByRole('article', { name: 'Declaration of Marsh' })
  // Only one decision is refused. The later Give Up goes to the server and takes the card away.
  await page.route('**/api/giftaid', (route) => route.fulfill({ json: { ret: 2, status: 'Not just now' } }), {
    times: 1,
  })
  await card.getByLabel('Full name').fill('Ann Marsh')
  await button(card, 'Looks Good').click()
  await expect(card.getByRole('alert')).toHaveText('Not just now')
  await expect(card.getByLabel('Full name')).toHaveValue('Ann Marsh')

  await button(card, 'Give Up').click()
  await button(page.getByRole('dialog'), 'Confirm').click()
  await expect(card).toBeHidden()
})

test('a decision takes effect once although its answer is lost', async ({ page }) => {
  await openWithDonor(page)
  const card = page.getByRole('article', { name: 'Declaration of Mel Green' })
  await card.getByLabel('Postcode').fill('SB1 1AA')
  // Only the request that carries the decision loses its answer. Others to the same address go
  // through.
  await page.route('**/api/giftaid', (route) =>
    route.request().postDataJSON().reviewed ? loseAnswer(route) : route.continue(),
  )
  await button(card, 'Looks Good').click()
  await expect(card).toBeHidden()
  await page.reload()
  // Waits until the list has been read after the reload. Without this, the card would count as
  // hidden simply because nothing had loaded yet.
  await expect(page.getByRole('article', { name: /^Declaration of/ }).first()).toBeVisible()
  await expect(card).toBeHidden()
})

test('a decision leaves a refusal that came meanwhile, and the corrections stay until they are discarded', async ({
  page,
}) => {
  await openWithDonor(page)
  const card = page.getByRole('article', { name: 'Declaration of Mel Green' })
  await card.getByLabel('Full name').fill('Melanie Green')
  await card.getByLabel('Postcode').fill('SB1 1AA')
  const refusal = { period: 'Declined', fullname: 'Mel Green', homeaddress: '1 Mill Lane' }
  // The member declines while the reviewer's card still shows the earlier declaration. The
  // approval must then fail, and the search at the end must still find the refusal.
  await actAs(page, 'member', 'POST', '/giftaid', refusal)
  await button(card, 'Looks Good').click()
  await expect(card.getByRole('alert')).toHaveText("This declaration isn't there any more.")
  await expect(card.getByLabel('Full name')).toHaveValue('Melanie Green')
  await button(card, 'Discard my changes').click()
  await expect(card).toBeHidden()
  await expect(await search(page, 'Mel Green')).toContainText('Gift Aid declined')
})

test('a declaration that may be lost is not sent again by itself', async ({ page }) => {
  await signIn(page, 'member', '/giftaid')
  await page.getByLabel('Your full (real) name').fill('Mel Green')
  await page.getByLabel('Your home address').fill('1 Mill Lane')
  // Only the first request is dropped. If the page repeated it by itself, the second would succeed
  // and the alert wouldn't be there.
  await page.route('**/api/giftaid', (route) => route.abort(), { times: 1 })
  await button(page, 'Submit Gift Aid Declaration').click()
  await expect(page.getByRole('alert')).toContainText('this may have gone through')
})

test('a moderator without the permission is told so, and nothing is sent', async ({ page }) => {
  const requests: string[] = []
  // Listening starts before the sign-in, so a request made while the page opens would be caught as
  // well.
  page.on('request', (request) => request.url().includes('/api/giftaid') && requests.push(request.url()))
  await signIn(page, 'moderator', '/tendrix/giftaid')
  await expect(page.getByText("You don't have permission to review Gift Aid.")).toBeVisible()
  expect(requests).toEqual([])
})

test('a donation by hand whose answer was lost is sent again only after a warning', async ({ page }) => {
  await openWithDonor(page)
  await page.route('**/api/donations', loseAnswer)
  await page.getByLabel('User ID').fill('5')
  await page.getByLabel('Amount').fill('20')
  await page.getByLabel('Date of donation').fill('2024-07-01')
  await button(page, 'Record external donation').click()
  await expect(page.getByRole('alert')).toContainText('this may have gone through')

  // The second click asks instead of sending. The first donation did reach the server, so after
  // Cancel the search finds £20 exactly once.
  await button(page, 'Record external donation').click()
  const warning = page.getByRole('dialog', { name: 'Record this donation again?' })
  await button(warning, 'Cancel').click()
  await expect(warning).toBeHidden()
  await expect((await search(page, 'Mel Green')).getByRole('listitem')).toHaveText([/£20 on Jul 01, 2024/])
})

test("a double tap doesn't approve the declaration that moves up", async ({ page }) => {
  await signIn(page, 'admin', '/tendrix/giftaid')
  const next = page.getByRole('article', { name: 'Declaration of Marsh' })
  // The next card needs a complete name so that its button can be pressed. With a disabled button,
  // the second tap would do nothing in any case and the test would prove nothing.
  await next.getByLabel('Full name').fill('Ann Marsh')
  const edits: unknown[] = []
  page.on(
    'request',
    (request) => request.method() !== 'GET' && request.url().endsWith('/giftaid') && edits.push(request),
  )

  const first = page.getByRole('article', { name: 'Declaration of Priya Nair' })
  await first.scrollIntoViewIfNeeded()
  await button(first, 'Looks Good').hover()
  // The two taps are made by hand at one spot, with a wait between them. The first takes its card
  // away, the next card moves up, and its button lies under the resting pointer when the second
  // tap comes.
  for (const clickCount of [1, 2]) {
    await page.mouse.down({ clickCount })
    await page.mouse.up({ clickCount })
    await expect(first).toBeHidden()
    await expect(page.locator('.btn:hover')).toHaveText('Looks Good')
  }
  // The search also gives a mistaken second edit time to go out before the edits are counted.
  await expect(await search(page, 'nair')).toContainText('Priya Nair')
  await expect(next).toBeVisible()
  expect(edits).toHaveLength(1)
})

test("a member's new name keeps the address that a reviewer has corrected meanwhile", async ({ page }) => {
  const declaration = { period: 'This', fullname: 'Mel Green', homeaddress: '1 Mill Lane' }
  await actAs(page, 'member', 'POST', '/giftaid', declaration)
  const stored = async () => (await actAs(page, 'member', 'GET', '/giftaid')).giftaid
  const { id } = await stored()
  const correct = (homeaddress: string) => actAs(page, 'admin', 'PATCH', '/giftaid', { id, homeaddress })
  await signIn(page, 'member', '/giftaid')
  const name = page.getByLabel('Your full (real) name')
  const address = page.getByLabel('Your home address')
  const submit = button(page, 'Submit Gift Aid Declaration')

  // The member changes only the name and the reviewer only the address, so both changes are kept,
  // although the member's form still held the old address when it was sent.
  await name.fill('Melanie Green')
  await correct('1 Mill Lane, SB1 1AA')
  await submit.click()
  await expect(page.getByText('We have saved')).toBeVisible()
  await expect(address).toHaveValue('1 Mill Lane, SB1 1AA')
  expect(await stored()).toMatchObject({ fullname: 'Melanie Green', homeaddress: '1 Mill Lane, SB1 1AA' })

  // The name isn't submitted this time. On return, the form shows the reviewer's new address next
  // to the member's unsent name.
  await name.fill('Melanie Brown')
  await followLink(page, '/about')
  await correct('2 Mill Lane, SB1 1AA')
  await page.goBack()
  await expect(address).toHaveValue('2 Mill Lane, SB1 1AA')
  await expect(name).toHaveValue('Melanie Brown')

  // Now both have changed the same field, 3 Mill Lane against 4 Mill Lane, so the page has to ask.
  // Cancel sends nothing: the server keeps the reviewer's address and the name from the first
  // submission.
  await address.fill('3 Mill Lane')
  await correct('4 Mill Lane')
  await submit.click()
  const question = page.getByRole('dialog', { name: 'Somebody else has changed this declaration' })
  await expect(question).toContainText('“4 Mill Lane”')
  await button(question, 'Cancel').click()
  expect(await stored()).toMatchObject({ fullname: 'Melanie Green', homeaddress: '4 Mill Lane' })
})

test('a declaration shows what a colleague has corrected when a reviewer comes back to it', async ({
  page,
}) => {
  await signIn(page, 'admin', '/tendrix/giftaid')
  const card = page.getByRole('article', { name: 'Declaration of Priya Nair' })
  await card.getByLabel('Full name').fill('Priya K. Nair')
  await followLink(page, '/about')
  // The colleague corrects the address without deciding, so the declaration stays in the list. The
  // reviewer's own change to the name must survive beside it.
  await actAs(page, 'admin', 'PATCH', '/giftaid', { id: 2, homeaddress: '15 Mill Lane', reviewed: false })
  await page.goBack()
  await expect(card.getByLabel('Home address')).toHaveValue('15 Mill Lane')
  await expect(card.getByLabel('Full name')).toHaveValue('Priya K. Nair')
  await expect(card).toContainText('The home address has changed meanwhile.')
  await readAgain(page)
  await button(card, 'Looks Good').click()
  await expect(card).toBeHidden()
})

test('two reviewers who import the same list at the same time stop after its first donation', async ({
  page,
  openAs,
}) => {
  await openWithDonor(page)
  const recorded = async () =>
    (await actAs(page, 'admin', 'GET', '/giftaid', { search: 'Mel Green' })).giftaids[0].donations
  // The first gate holds both imports until each has sent its first donation, and the second holds
  // both answers until the server has stored the two. Neither page can thus notice the other too
  // early.
  const [begun, answers] = [gate(), gate()]
  let requests = 0
  const reviewers = [page, await openAs('admin', '/tendrix/giftaid')]
  for (const one of reviewers) {
    await one.route('**/api/donations', async (route) => {
      // Each has seen that nothing is recorded yet.
      if (++requests === reviewers.length) begun.open()
      await begun.opened
      const response = await route.fetch()
      await answers.opened
      await route.fulfill({ response })
    })
    await validate(one, bankList(['01/07/2024', '1'], ['02/07/2024', '2'], ['03/07/2024', '3']))
    await expect(button(one, 'Submit donations')).toBeVisible()
  }
  await Promise.all(reviewers.map((one) => button(one, 'Submit donations').click()))
  await expect.poll(recorded).toHaveLength(2)
  answers.open()
  for (const one of reviewers)
    await expect(one.getByRole('alert')).toContainText('Somebody else is importing')
  // Two donations are stored, one from each reviewer. Had both gone on to the end, there would be
  // six.
  expect(await recorded()).toHaveLength(2)
})
