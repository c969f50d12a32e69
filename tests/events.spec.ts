/*
 * Takes visitors, members, support and moderators through the lists, details and forms of
 * community events and volunteer opportunities. Small helpers find a card by its text, open its
 * details as a dialog and read the dates shown there. When a second person is needed, a test calls
 * the API through actAs or opens another signed-in page with openAs, and the first page keeps its
 * state. Faked, lost or failing answers are set up with page.route before the action whose request
 * they should catch.
 */
import type { Locator, Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { button, confirmDialog } from './helpers/buttons'
import { followLink } from './helpers/followLink'
import { crash, loseAnswer } from './helpers/requests'

/**
 * Matches any part of the card's text, so "Apple day" also finds "Apple day 🍎".
 */
const card = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title })
/**
 * Gives a day as YYYY-MM-DD, the form that date inputs accept. The day is counted in UTC: at 22:00
 * UTC on 3 January, inDays(3) gives 6 January.
 */
const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10)
/**
 * Reads the description beside "When" and splits it at its rendered line breaks, so the length of
 * the result is the number of dates shown, provided that each stands on its own line.
 */
const shownDates = async (dialog: Locator) =>
  (await dialog.locator('dt:text("When") + dd').innerText()).split('\n')

/** Fills fields in by their labels. */
async function fillIn(form: Locator, texts: Record<string, string>) {
  // Exact labels matter here: "Starts at:" would otherwise also match the time field, whose label
  // goes on after the same words. The fields are filled one after the other, in the order of the
  // object.
  for (const [label, text] of Object.entries(texts)) await form.getByLabel(label, { exact: true }).fill(text)
}

/**
 * The returned locator is not bound to one element. It looks for a dialog anew at each use, so it
 * also finds the edit form that takes the place of the details.
 */
async function openDetails(page: Page, title: string) {
  await page.getByRole('button', { name: `More info about ${title}` }).click()
  return page.getByRole('dialog')
}

/**
 * Presses the form's own button and expects success, so it suits only a form that is completely
 * filled in. It waits for the heading before closing, because closing earlier could hide a failed
 * save, and then for the dialog to go, so that later checks see the page itself.
 */
async function addAndClose(dialog: Locator, label: string) {
  await button(dialog, label).click()
  await expect(dialog.getByRole('heading', { name: /has been added/ })).toBeVisible()
  await button(dialog, 'Close').last().click()
  await expect(dialog).toBeHidden()
}

for (const width of [390, 1280]) {
  test.describe(`at ${width} pixels`, () => {
    // Set as an option and not inside the test, so the page has this size before anything is
    // loaded.
    test.use({ viewport: { width, height: 844 } })

    test('a visitor reads an event, and is asked to sign in to add one', async ({ page }) => {
      await page.goto('/communityevents')
      // The next one comes first.
      await expect(page.getByRole('article').nth(0)).toContainText('Litter pick')
      await expect(page.getByRole('article').nth(1)).toContainText('Clothes swap')
      await expect(page.getByRole('article').nth(2)).toContainText('Repair café')
      const dialog = await openDetails(page, 'Repair café')
      expect(await shownDates(dialog)).toHaveLength(4)
      await expect(dialog.getByRole('link', { name: '0117 496 0000' })).toHaveAttribute('href', /^tel:/)
      await expect(button(dialog, 'Delete')).toBeHidden()
      await button(dialog, 'Close').last().click()

      // The button is there for visitors too; pressing it leads to the sign-in and not to the
      // form.
      await button(page, 'Add an event').click()
      await expect(page.getByLabel('Email address')).toBeVisible()
    })

    test('a member adds an event, which is listed once a moderator approves it', async ({ page, openAs }) => {
      await signIn(page, 'member', '/communityevents')
      await button(page, 'Add an event').click()
      const form = page.getByRole('dialog')
      // Five lines of 24 pixels make 120, and the box must be higher than that. The height is
      // polled because it may still change after the dialog has appeared.
      const fiveLines = 5 * 24
      await expect
        .poll(() => form.getByLabel('What is it?').evaluate((box) => box.clientHeight))
        .toBeGreaterThan(fiveLines)
      // Pressed while the form is empty: the focus has to go to the community field, and five
      // messages have to name what is missing.
      await button(form, 'Add Event').click()
      await expect(form.getByLabel('For which community?')).toBeFocused()
      await expect(form.getByText(/^Please (select|add) a/)).toHaveCount(5)

      await form.getByLabel('For which community?').selectOption('Ashcombe Trovana')
      await form.getByLabel("What's the event's name?").fill('Apple day 🍎')
      await form.getByLabel('What is it?').fill('Bring your apples.')
      await form.getByLabel('Where is it?').fill('The orchard')
      await button(form, 'Upload photo').click()
      await form.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
      await button(form, 'Rotate left').click()

      // Both locators are resolved at each use. They match one field now and two after "Add
      // another date", which is why the later calls need last().
      const starts = form.getByLabel('Starts at:', { exact: true })
      const ends = form.getByLabel('Ends at:', { exact: true })
      await starts.fill(inDays(3))
      await ends.fill(inDays(3))
      await button(form, 'Add another date').click()
      await starts.last().fill(inDays(10))
      // The second date has a start but no end at this point, so the form must refuse it. The end
      // that follows makes it a date of two days, from day 10 to day 11.
      await button(form, 'Add Event').click()
      await expect(form.getByText('Please give both a start and an end.')).toBeVisible()
      await ends.last().fill(inDays(11))
      await addAndClose(form, 'Add Event')
      // The member's own list must not show the event before its approval.
      await expect(card(page, 'Apple day')).toBeHidden()

      const { work } = await actAs(page, 'moderator', 'GET', '/session', { components: ['work'] })
      // The runs at both widths expect the same number, so an event added in one must not be left
      // over for the other.
      expect(work.pendingevents).toBe(4)
      const moderator = await openAs('moderator', '/tendrix/communityevents')
      await button(
        moderator.getByRole('region', { name: /^Event/ }).filter({ hasText: 'Apple day' }),
        'Approve',
      ).click()
      await expect(card(moderator, 'Apple day')).toBeHidden()

      // The member's page was loaded before the approval, so it has to ask the server again.
      await page.reload()
      await expect(card(page, 'Apple day 🍎').getByTitle('Event photo')).toBeVisible()
      // Two lines for the two dates that were entered: day 3, and days 10 to 11.
      expect(await shownDates(await openDetails(page, 'Apple day'))).toHaveLength(2)
    })
  })
}

test('an event is edited twice without doubling its date, and then deleted', async ({ page }) => {
  await signIn(page, 'member', '/communityevent/3')
  // The second round starts from what the first one saved. A save that added the date again,
  // instead of keeping it, would show as a second line under "When" further down.
  for (const addition of [' Shoes too.', ' And hats.']) {
    const dialog = await openDetails(page, 'Clothes swap')
    await button(dialog, 'Edit').click()
    const description = dialog.getByLabel('What is it?')
    // Appends to what the box holds, so the final text contains both additions only if the form
    // opened with the saved description the second time.
    await description.fill((await description.inputValue()) + addition)
    await confirmDialog(page, 'Save Changes')
  }
  await expect(page).toHaveTitle(/Clothes swap/)
  await expect(card(page, 'Clothes swap')).toContainText('five things out. Shoes too. And hats.')

  const dialog = await openDetails(page, 'Clothes swap')
  expect(await shownDates(dialog)).toHaveLength(1)
  await button(dialog, 'Delete').click()
  // The test started on the event's own page, which has nothing left to show after the deletion.
  await expect(page.getByText("Sorry, that community event isn't around any more.")).toBeVisible()
})

test('a member renews one opportunity and reactivates another', async ({ page }) => {
  await signIn(page, 'member', '/volunteerings')
  // One opportunity has already been taken off and the other is about to be; the same button has
  // to clear either notice.
  for (const [title, notice] of [
    ['Read to children', "We've stopped showing"],
    ['Help in the community garden', "We'll stop showing"],
  ] as const) {
    await expect(card(page, title)).toContainText(notice)
    await button(card(page, title), "Yes, it's still active").click()
    await expect(card(page, title)).not.toContainText(notice)
  }
  // Loads the list from the server again, so that the renewals are not just a change on the
  // screen.
  await page.reload()
  await expect(page.getByText('You created this opportunity.')).toHaveCount(2)

  await button(card(page, 'Read to children'), 'No, please remove it').click()
  // The card stays in its owner's list with the notice back on it, so the removal can still be
  // seen there.
  await expect(card(page, 'Read to children')).toContainText("We've stopped showing")
})

test("support's edits leave an opportunity where it is", async ({ page }) => {
  // The membership is in place before the page opens, so the form can offer this community from
  // the start.
  await actAs(page, 'support', 'PUT', '/memberships', { userid: 3, groupid: 1 })
  await signIn(page, 'support', '/volunteerings/2')
  let dialog = await openDetails(page, 'Sort donations')
  await button(dialog, 'Edit').click()
  await expect(dialog.getByLabel('For which community?')).toHaveValue('2')
  // This choice is remembered, and must not move the next opportunity.
  await dialog.getByLabel('For which community?').selectOption('Ashcombe Trovana')
  await button(dialog, 'Cancel').click()

  // The next lookup is for any dialog, so the old one has to be gone first.
  await expect(dialog).toBeHidden()

  dialog = await openDetails(page, 'Answer mails')
  await button(dialog, 'Edit').click()
  // This opportunity belongs to no community, and the community picked in the cancelled form must
  // not be filled in for it.
  await expect(dialog.getByText('This is a national volunteer opportunity')).toBeVisible()
  await dialog.getByLabel('Time commitment:').fill('Two hours a week')
  await confirmDialog(page, 'Save Changes')
  const { volunteering } = await actAs(page, 'support', 'GET', '/volunteering', { id: 2 })
  // The new time commitment proves that the save arrived; without it, the empty groups could
  // merely mean that nothing was stored. An array has to match in length as well, so a single
  // group would fail.
  expect(volunteering).toMatchObject({ timecommitment: 'Two hours a week', groups: [] })
})

test("an event can't be saved into a community that forbids events", async ({ page }) => {
  // Joins user 5 to community 4 before the sign-in, so that the form has it among its choices.
  await actAs(page, 'member', 'PUT', '/memberships', { userid: 5, groupid: 4 })
  await signIn(page, 'member', '/communityevent/3')
  const dialog = await openDetails(page, 'Clothes swap')
  await button(dialog, 'Edit').click()
  await dialog.getByLabel('For which community?').selectOption('4')
  await expect(dialog.getByText('This community has chosen not to allow Community Events.')).toBeVisible()
  await expect(button(dialog, 'Save Changes')).toBeDisabled()
})

test("a link opens the list of a community that is not one's own", async ({ page }) => {
  await signIn(page, 'newcomer', '/communityevents/2')
  // An array asks for exactly as many articles as it has entries, so a second event from another
  // community would fail.
  await expect(page.getByRole('article')).toHaveText([/Litter pick/])
  await expect(page).toHaveTitle(/Community Events for Birchley/)
  await expect(page.getByLabel('Community', { exact: true })).toHaveValue('2')

  await page.goto('/communityevents/3')
  await expect(page.getByText('There are no community events to show.')).toBeVisible()
})

test('the page of an opportunity tells offline, gone and unapproved apart', async ({ page }) => {
  // An aborted request has no answer at all, which the page must take for a lost connection and
  // not for a missing opportunity.
  await page.route('**/api/volunteering?*', (route) => route.abort())
  await page.goto('/volunteering/1')
  await expect(page.getByText('Are you online?')).toBeVisible()
  // The block has to go before "Try again", or the second attempt would fail like the first.
  await page.unrouteAll()
  await button(page, 'Try again').click()
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Drivers for the food bank')

  // Number 11 exists but is waiting for approval, while 999 doesn't exist. The two need different
  // messages, and the title falls back on the number when there is no name to show.
  await page.goto('/volunteering/11')
  await expect(page.getByText("hasn't been approved yet")).toBeVisible()
  await page.goto('/volunteering/999')
  await expect(page.getByText("isn't around any more")).toBeVisible()
  await expect(page).toHaveTitle('Volunteer Opportunity #999')

  // Without a number, the address leads on to the list. Back then reaches 999 and not the bare
  // address, so the redirect must replace its history entry; otherwise Back would land on it and
  // be sent forward again.
  await page.goto('/volunteering')
  await expect(page).toHaveURL('/volunteerings')
  await page.goBack()
  await expect(page).toHaveURL('/volunteering/999')
})

test('an opportunity with null for its lists is shown and edited, also when the refresh fails', async ({
  page,
}) => {
  await signIn(page, 'member', '/volunteerings')
  await page.route('**/api/volunteering?*', async (route) => {
    const { volunteerings, ...answer } = await (await route.fetch()).json()
    // A request for a single opportunity has no list in its answer. It gets a success without any
    // opportunity, which makes the refresh after a change come back empty.
    if (!volunteerings) return route.fulfill({ json: { ret: 0 } })
    // Copies each opportunity and changes only the two lists, so the rest is still what the server
    // sent.
    const emptied = volunteerings.map((one: object) => ({ ...one, groups: null, dates: null }))
    return route.fulfill({ json: { ...answer, volunteerings: emptied } })
  })
  // The sign-in loaded the list before the route existed; only a reload brings in the null lists.
  await page.reload()
  await button(card(page, 'Help in the community garden'), 'No, please remove it').click()
  await expect(card(page, 'Help in the community garden')).toContainText("We've stopped showing")

  const dialog = await openDetails(page, 'Help in the community garden')
  await button(dialog, 'Edit').click()
  // The button for a first date shows that the form takes null dates as none.
  await expect(button(dialog, 'Add a date')).toBeVisible()
})

test("an opportunity whose first answer was lost is not taken for the whole network's", async ({
  page,
  openAs,
}) => {
  await signIn(page, 'member', '/volunteerings')
  await button(page, 'Add an opportunity').click()
  const form = page.getByRole('dialog')
  await form.getByLabel('For which community?').selectOption('Ashcombe Trovana')
  await fillIn(form, {
    "What's the opportunity?": 'Sew bags',
    'What is it?': 'From old curtains.',
    'Time commitment:': 'One evening',
    'Where is it?': 'The hall',
  })
  // The server carries out the first request, but the page doesn't learn the new number. It
  // therefore can't add the community to that opportunity, and the form has to say so.
  await page.route('**/api/volunteering', loseAnswer, { times: 1 })
  await button(form, 'Add Opportunity').click()
  await expect(form.getByText('may have this opportunity already, but without its community')).toBeVisible()
  // Pressing again creates a second opportunity, this time with its community. From here on there
  // are two called "Sew bags": an incomplete one for support and a complete one for the moderator.
  await addAndClose(form, 'Add Opportunity')

  const support = await openAs('support', '/tendrix/volunteering')
  const review = support.getByRole('region', { name: /^Opportunity/ }).filter({ hasText: 'Sew bags' })
  await expect(review).toContainText('probably not saved completely')
  await button(review, 'Approve').click()
  // An opportunity without a community would go to everyone when approved, so the queue has to ask
  // first. Cancel leaves the card there for the deletion that follows.
  await expect(support.getByRole('dialog')).toContainText('to all communities?')
  await button(support.getByRole('dialog'), 'Cancel').click()
  await button(review, 'Delete').click()
  await expect(review).toBeHidden()

  const moderator = await openAs('moderator', '/tendrix/volunteering')
  // Deleting the incomplete copy must not touch the complete one, which still waits in its
  // community's queue.
  await expect(moderator.getByRole('region', { name: /^Opportunity/ }).first()).toContainText('Sew bags')
})

test.describe('a long list', () => {
  test.use({ scale: 45 })

  test("asks for each page once, and for the form's code on the first press", async ({ page }) => {
    const requests: string[] = []
    // Listens before the sign-in, so that the first page of the list is recorded too.
    page.on('request', (request) => requests.push(request.url()))
    const matching = (part: string) => requests.filter((url) => url.includes(part))

    await signIn(page, 'member', '/communityevents')
    // One press of End may load only one more page, so the press and the check are repeated
    // together. The short timeout keeps a failed check from holding up the next press.
    await expect(async () => {
      await page.keyboard.press('End')
      // The latest of them.
      await expect(card(page, '#100044')).toBeVisible({ timeout: 500 })
    }).toPass()
    const pages = matching('/api/communityevent')
    // Makes sure that the list really was loaded in parts; a single request would pass the next
    // check without proving anything.
    expect(pages.length).toBeGreaterThan(2)
    // A Set drops repeated addresses and keeps the order, so [a, b, b] becomes [a, b] and the
    // comparison fails.
    expect(pages).toEqual([...new Set(pages)])
    // The form's code must not be fetched before somebody wants the form.
    expect(matching('HappeningModal')).toEqual([])

    await button(page, 'Add an event').click()
    await expect(page.getByRole('dialog', { name: 'Add Event' })).toBeVisible()
    expect(matching('HappeningModal')).not.toEqual([])
  })
})

test("a community's page offers that community for a new event, not the one that was chosen last", async ({
  page,
}) => {
  // The newcomer joins both communities, so either could be offered and the right choice is not
  // the only one.
  for (const groupid of [1, 2]) await actAs(page, 'newcomer', 'PUT', '/memberships', { userid: 6, groupid })
  await signIn(page, 'newcomer', '/communityevents/1')
  // The second round is the telling one: the form last stood at community 1, yet the page of
  // community 2 has to offer 2. The ids are strings because a select's value is one.
  for (const id of ['1', '2']) {
    await followLink(page, `/communityevents/${id}`)
    await button(page, 'Add an event').click()
    const dialog = page.getByRole('dialog', { name: 'Add Event' })
    await expect(dialog.getByLabel('For which community?')).toHaveValue(id)
    await button(dialog, 'Cancel').click()
    await expect(dialog).toBeHidden()
  }
})

test('dates that are typed digit by digit keep their times', async ({ page }) => {
  await signIn(page, 'member', '/communityevents')
  await button(page, 'Add an event').click()
  const form = page.getByRole('dialog')
  // Exact, because the label of the time field begins with the same words.
  const day = (name: string) => form.getByLabel(name, { exact: true })
  const time = (name: string) => form.getByLabel(`${name} time`)
  // Puts start day, start time, end day and end time into one string, so a single comparison also
  // catches a field that changed without being touched.
  const times = async () => {
    const fields = [day('Starts at:'), time('Starts at:'), day('Ends at:'), time('Ends at:')]
    return (await Promise.all(fields.map((field) => field.inputValue()))).join(' ')
  }
  /** The browser's English has the month first. */
  async function type(name: string, digits: string) {
    // The click near the left edge puts the cursor into the first part of the date. Digits then
    // fill one part after the other, so "0105" sets month and day and leaves the year as it was.
    await day(name).click({ position: { x: 15, y: 15 } })
    await page.keyboard.type(digits)
    // Leaving the field ends the input, and the form may then adjust the other fields.
    await form.getByLabel('Where is it?').focus()
  }

  await type('Starts at:', '01032040')
  await time('Starts at:').selectOption('08:00')
  await type('Ends at:', '01032040')
  await time('Ends at:').selectOption('18:00')
  // Start and end were both on the 3rd. Moving the start to the 5th takes the end along by two
  // days, and both times stay.
  await type('Starts at:', '0105')
  expect(await times()).toBe('2040-01-05 08:00 2040-01-05 18:00')
  await type('Starts at:', '0124')
  await type('Ends at:', '0126')
  expect(await times()).toBe('2040-01-24 08:00 2040-01-26 18:00')

  // An incomplete date doesn't count.
  await type('Starts at:', '0')
  // A lone 0 leaves the month unfinished. Both dates have to read as before once the field is
  // left.
  expect(await times()).toBe('2040-01-24 08:00 2040-01-26 18:00')
  // A start that was set wrongly leads back to the same end.
  for (const last of ['25', '24']) {
    // With the end on the 24th at 18:00, a start at 19:00 is later than the end. Setting it back
    // to 08:00 has to bring back the 24th at 18:00, not an end that was pushed along. With the
    // 25th, the start never passes the end.
    await type('Ends at:', `01${last}`)
    for (const clock of ['19:00', '08:00']) await time('Starts at:').selectOption(clock)
    expect(await times()).toBe(`2040-01-24 08:00 2040-01-${last} 18:00`)
  }

  // Whoever moves the end first has moved it already.
  await type('Ends at:', '0126')
  await type('Starts at:', '0125')
  // The end was typed as the 26th before the start went from the 24th to the 25th. It must stay
  // there and not move on to the 27th.
  expect(await times()).toBe('2040-01-25 08:00 2040-01-26 18:00')

  // A further date without its year must not get lost.
  const missing = form.getByText('Please type the whole date, with its year.')
  await button(form, 'Add another date').click()
  const next = day('Starts at:').last()
  // Types month and day only, so the field has no complete value when the form is submitted.
  await next.pressSequentially('0116')
  await button(form, 'Add Event').click()
  await expect(missing).toBeVisible()
  // What was typed is still there, so that only the year is missing.
  await next.focus()
  await page.keyboard.press('Tab')
  await page.keyboard.press('Tab')
  await page.keyboard.type('2040')
  const end = day('Ends at:').last()
  await end.click({ position: { x: 15, y: 15 } })
  // Nobody types sooner than that after a press.
  await page.waitForTimeout(150)
  await page.keyboard.type('01172040')
  await form.getByLabel('Where is it?').focus()
  await expect(missing).toBeHidden()
  await expect(next).toHaveValue('2040-01-16')
  await expect(end).toHaveValue('2040-01-17')
})

test('an event that a volunteer deletes while it is half saved can be added again', async ({ page }) => {
  await signIn(page, 'member', '/communityevents')
  await button(page, 'Add an event').click()
  const form = page.getByRole('dialog')
  await form.getByLabel('For which community?').selectOption('Ashcombe Trovana')
  await fillIn(form, {
    "What's the event's name?": 'Apple day',
    'What is it?': 'Bring your apples.',
    'Where is it?': 'The orchard',
    'Starts at:': inDays(3),
    'Ends at:': inDays(3),
  })
  // Started before the press, because a response that came earlier would be missed. It is awaited
  // only later, when the id is needed.
  const added = page.waitForResponse((response) => !!response.request().postData()?.includes('Apple day'))
  // Lets the event be created and fails only the step that adds its date, which leaves it half
  // saved on the server.
  await page.route('**/api/communityevent', (route) =>
    route.request().postData()?.includes('AddDate') ? crash(route) : route.continue(),
  )
  await button(form, 'Add Event').click()
  await expect(form.getByRole('alert')).toBeVisible()

  // Deletes the half-saved event behind the form's back, using the id from the answer to its
  // creation.
  await actAs(page, 'moderator', 'DELETE', '/communityevent', { id: (await (await added).json()).id })
  await page.unroute('**/api/communityevent')
  // The form can't go on with the event it had begun, so it has to create a new one to succeed.
  await addAndClose(form, 'Add Event')
})
