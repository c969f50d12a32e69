/*
 * These browser tests work through the tools for Support: accounts, memberships, groups, posts,
 * alerts, teams and merges. Most sign in as support, open a tool by its tab and then work inside
 * the returned panel, so that equal labels elsewhere don't match. Results are checked on the page
 * and, where storage matters, once more through the API with actAs. The main flows run at two
 * viewport widths; the tests after them replace, hold or fail requests, or let a colleague change
 * the same data in between.
 */
import type { Locator, Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { followLink } from './helpers/followLink'
import { mayLeave } from './helpers/mayLeave'
import { crash, gate, loseAnswer } from './helpers/requests'

/**
 * A polygon in well-known text: longitude comes before latitude, and the last point repeats the
 * first to close the ring. The tests compare the stored text with this string, so it must come
 * back unchanged.
 */
const AREA = 'POLYGON((-1.5 52.5,-1.4 52.5,-1.4 52.6,-1.5 52.5))'

/**
 * The exact name keeps a region from matching others whose names merely contain it.
 */
const region = (within: Page | Locator, name: string) => within.getByRole('region', { name, exact: true })

/**
 * Returns a locator, which is looked up afresh at each use. It therefore still works after another
 * tab has been opened and this one is opened again.
 */
async function openTool(page: Page, name: string) {
  await page.getByRole('tab', { name }).click()
  return page.getByRole('tabpanel', { name })
}

/**
 * Looks in the whole page, so exactly one search box may be exposed at a time. With two,
 * Playwright would refuse to choose.
 */
async function search(page: Page, term: string) {
  await page.getByRole('searchbox').fill(term)
  await page.getByRole('searchbox').press('Enter')
}

/** Presses a button and waits for the answer to the change that it sends. */
async function save(control: Locator) {
  // The wait has to begin before the click, or a quick answer could pass unnoticed. Changes are
  // recognised by the override header and not by the request's own method; Playwright gives header
  // names in lower case.
  const answered = control
    .page()
    .waitForResponse((response) => response.request().headers()['x-http-method-override'] === 'PATCH')
  await control.click()
  await answered
}

for (const width of [390, 1280]) {
  test.describe(`at ${width} pixels`, () => {
    test.use({ viewport: { width, height: 844 } })

    test('a volunteer reads an account and mends its sign-in', async ({ page }) => {
      await signIn(page, 'support', '/tendrix/support')
      await search(page, 'vera')
      const vera = page.getByRole('article', { name: 'Vera Quill' })
      await expect(vera.getByText(/^\s*Banned on/)).toHaveCount(2)
      await expect(vera.getByRole('link', { name: /Impersonate/ })).toHaveCount(1)

      const mails = region(vera, 'Recent Emails')
      // One more mail is unfolded, which brings the matching ones to four.
      await button(mails, 'Show +1').click()
      await expect(mails.getByText("What's New")).toHaveCount(4)

      await vera.getByRole('button', { name: 'View Chat' }).nth(1).click()
      await expect(page.getByRole('dialog')).toContainText('Sorry, it went this morning.')
      await button(page.getByRole('dialog'), 'Close').last().click()

      // An empty field can't be sent. An address that is in use can, and the refusal then appears
      // under Logins.
      await expect(button(vera, 'Add Email')).toBeDisabled()
      await vera.getByLabel('Add email').fill('member@sandbox.test')
      await button(vera, 'Add Email').click()
      await expect(region(vera, 'Logins')).toContainText('This address belongs to an account already.')
      // The address ends in a no-break space. It must be accepted all the same, and the sign-in
      // further down uses it without that space.
      await vera.getByLabel('Add email').fill('quill@example.test\u00a0')
      await vera.getByLabel('Kind of address').selectOption({ label: 'As Secondary' })
      await button(vera, 'Add Email').click()
      await expect(region(vera, 'Other Known Emails')).toContainText('quill@example.test')
      await expect(vera.getByLabel('Add email')).toHaveValue('')

      await expect(button(vera, 'Set Password')).toBeDisabled()
      await vera.getByLabel('Reset password').fill('a new secret')
      await save(button(vera, 'Set Password'))
      // Signing in through the API with the new address and the new password shows that both were
      // stored, and for the right account: Vera's, number 14.
      const session = await page.request.post('/api/session', {
        data: { email: 'quill@example.test', password: 'a new secret' },
      })
      expect(await session.json()).toMatchObject({ user: { id: 14 } })
    })

    test('a volunteer changes memberships, and purges another account', async ({ page }) => {
      await signIn(page, 'support', '/tendrix/support/14')
      const memberships = region(page, 'Memberships')
      const eastmoor = memberships.getByRole('group', { name: 'Eastmoor' })
      await eastmoor.getByLabel('OFFER and WANTED posts:').selectOption({ label: 'Every 4 Hours' })
      // The keys need the focus on the list. They follow each other without a wait, so the second
      // change may start while the first is still being saved; Owner, the later one, has to win.
      await eastmoor.getByLabel('Role').focus()
      // Each key saves: first "Moderator", then "Owner".
      for (const key of ['ArrowDown', 'ArrowDown']) await page.keyboard.press(key)
      await expect(eastmoor.getByTitle('Owner')).toBeVisible()

      // The second click of the pair must not hit the next community's button: Farrow goes, and
      // the other three stay.
      await button(memberships.getByRole('group', { name: 'Farrow' }), 'Remove').dblclick()
      await expect(memberships.getByRole('heading', { level: 4 })).toHaveText([
        'Eastmoor',
        'Gorseley',
        'Hexdale',
      ])
      // Polled, because the page may show a change before the server has stored it. The list must
      // have exactly these three memberships in this order, and "Every 4 Hours" is stored as 4.
      await expect
        .poll(async () => (await actAs(page, 'support', 'GET', '/user', { id: 14 })).user.memberof)
        .toMatchObject([{ id: 5, role: 'Owner', emailfrequency: 4 }, { id: 7 }, { id: 8 }])

      // Vera is still cached, and must not be among the matches.
      await search(page, 'kurt')
      await expect(page.getByRole('article')).toHaveText([/Kurt Wild/])
      await button(page, 'Purge').click()
      await button(page.getByRole('dialog', { name: 'Purge Kurt Wild from the system?' }), 'Confirm').click()
      await expect(page.getByText('No users found.')).toBeVisible()
      // The page finding nobody could be a matter of its own cache, so the server is asked too.
      expect((await actAs(page, 'support', 'GET', '/user', { id: 21 })).user).toBeUndefined()
    })

    test('a volunteer corrects a group, finds a post and adds a group', async ({ page }) => {
      await signIn(page, 'support', '/tendrix/support')
      const finder = await openTool(page, 'Find Group')
      const name = finder.getByRole('combobox', { name: 'Group name' })
      // A name that matches no group must stay in the field when Enter is pressed, so that it can
      // be corrected.
      await name.fill('nowhere')
      await name.press('Enter')
      await expect(name).toHaveValue('nowhere')
      // Part of a name in another case is enough: IRCH finds Birchley.
      await name.fill('IRCH')
      await name.press('Enter')
      await expect(region(finder, 'Volunteers').getByRole('group')).toHaveText([
        /Morwenna Ash\s*\(Active\)/,
        /Bashir Reed\s*\(Backup\)/,
      ])

      // Both forms are changed before either is saved. Saving the centre must neither send nor
      // discard the area that is typed but unsaved; the second save then sends it.
      await region(finder, 'CGA').getByRole('textbox').fill(AREA)
      await finder.getByLabel('Latitude').first().fill('52.56')
      await save(button(region(finder, 'Centre'), 'Save Update'))
      await save(button(region(finder, 'CGA'), 'Save Update'))
      const { group } = await actAs(page, 'support', 'GET', '/group', { id: 2, polygon: true })
      expect(group).toMatchObject({ lat: 52.56, lng: -1.42, cga: AREA })
      // A second position that was left empty must not turn into a number such as 0. Whether the
      // field is absent or null makes no difference here.
      expect(group.altlat ?? null).toBeNull()

      const posts = await openTool(page, 'Find Message')
      // A number finds the one post with that ID; the searches after it go by subject.
      await search(page, '141')
      await expect(posts.getByRole('article')).toHaveCount(1)
      // It is on a community that Support doesn't moderate.
      await search(page, 'desk and chair')
      await expect(posts.getByRole('article')).toHaveText([/Desk and chair/])
      await search(page, 'no such subject')
      await expect(posts.getByText('No messages found.')).toBeVisible()

      const form = await openTool(page, 'Add Group')
      await form.getByLabel('Short name:').fill('Juniper')
      await form.getByLabel('Full name:').fill('Juniper Trovana')
      await form.getByLabel('Latitude').fill('51.5')
      // Zero is a valid longitude and must not count as a missing value. The button is disabled
      // here for want of the area, and works once that is filled in.
      await form.getByLabel('Longitude').fill('0')
      await expect(button(form, 'Add Group')).toBeDisabled()
      await form.getByLabel('Core Group Area').fill(AREA)
      await button(form, 'Add Group').click()
      await expect(form.getByText('Juniper has been added')).toBeVisible()

      await openTool(page, 'Find Group')
      // The group chosen earlier is still there after two other tools have been used.
      await expect(name).toHaveValue('Birchley / Birchley Trovana')
      // The group added a moment ago must be among the suggestions without a reload.
      await name.fill('juni')
      await finder.getByRole('option', { name: /per Trovana/ }).click()
      await expect(finder).toContainText('Affiliation last confirmed: Never')
      await expect(region(finder, 'Volunteers')).toContainText('Sunita Park')
    })

    test('a volunteer sorts and filters all groups', async ({ page }) => {
      await signIn(page, 'support', '/tendrix/support')
      const tool = await openTool(page, 'List Groups')
      await button(tool, 'Fetch Groups').click()
      const names = tool.locator('[role=cell]:nth-child(2)')
      await expect(names.first()).toHaveText('Ashcombe')
      // The scroll happens once and isn't retried, so the first row has to be there before it.
      await tool.getByRole('table').evaluate((grid) => grid.scrollTo(0, grid.scrollHeight))
      await expect(names.last()).toHaveText('Yoxworth')

      // Two clicks sort twice and end in descending order, with the last name first.
      await button(tool, 'Short Name').dblclick()
      await expect(names.first()).toHaveText('Yoxworth')

      await button(tool, 'Filter Auto-Approve %').click()
      await tool.getByLabel('Value').fill('49')
      await button(tool, 'Done').click()
      // Eastmoor before Coldwater: the filter keeps the descending order that was set before.
      await expect(names).toHaveText(['Eastmoor', 'Coldwater'])
      await button(tool, 'Clear filters').click()
      await expect(tool.getByText('Showing 499 of 499 groups')).toBeVisible()
    })

    test('an alert is sent, confirmed and counted', async ({ page, openAs }) => {
      await signIn(page, 'support', '/tendrix/support')
      const tool = await openTool(page, 'Contact Group')
      await button(tool, 'Show history').click()
      await expect(tool.getByRole('group', { name: 'Yearly meeting' })).toContainText('Sending')

      await tool.getByLabel('From:').selectOption({ label: 'support@...' })
      await tool.getByLabel('To:').selectOption({ label: '-- Systemwide --' })
      // The warning is expected in two places while all groups are the target.
      await expect(tool.getByText('This will go to all groups.')).toHaveCount(2)
      await tool.getByLabel('To:').selectOption({ label: 'Birchley Trovana' })
      await tool.getByLabel('Confirm receipt').selectOption({ label: 'Ask them to click to confirm receipt' })
      await tool.getByLabel('Subject').fill('Are you there?')
      // A subject alone is not enough to send; the text version is still empty.
      await expect(button(tool, 'Send')).toBeDisabled()
      await tool.getByLabel('Text version').fill('Please let us know.')
      // Below the first line of the empty text.
      await tool.locator('.rich-text iframe').click({ position: { x: 40, y: 200 } })
      // These keys go to whatever has the focus, which the click inside the editor's frame has
      // just set.
      await page.keyboard.type('Please click below.')
      // A double click must send one alert. The locator below would fail on two lines with this
      // subject, and the history must come to four alerts in all.
      await button(tool, 'Send').dblclick()
      const line = tool.getByRole('group', { name: 'Are you there?' })
      await expect(line).toContainText('Birchley')

      // The new alert is expected first in the list, and its ID leads to the page that confirms
      // receipt.
      const { alerts } = await actAs(page, 'support', 'GET', '/alert')
      expect(alerts).toHaveLength(4)
      const reader = await openAs('visitor', `/alert/viewed/${alerts[0].id}`)
      await expect(reader.getByText('Thanks for letting us know')).toBeVisible()
      // Listening starts before the sign-in that leads to the request. The answer is awaited so
      // that the receipt is recorded before the statistics are opened.
      const receipt = reader.waitForResponse('**/api/alert')
      await signIn(reader, 'moderator', `/alert/viewed/${alerts[0].id}`)
      await receipt

      await button(line, 'Show Details').click()
      await expect(page.getByRole('dialog').getByLabel('Text version')).toHaveValue('Please let us know.')
      await expect(page.getByRole('dialog')).toContainText('Please click below.')
      await button(page.getByRole('dialog'), 'Close').last().click()

      await button(line, 'Show Stats').click()
      await expect(region(page, 'Group Stats')).toContainText('Sent to 1 group.')
      // One group was written to, but its volunteers are counted one by one: of two, one has
      // confirmed.
      await expect(region(page, 'Volunteer Stats')).toContainText('Responded: 1, No Response: 1')
    })

    test('Support keeps the teams, and a moderator only reads them', async ({ page, openAs }) => {
      await signIn(page, 'support', '/tendrix/teams')
      await button(page, 'Mentors').click()
      await page.getByLabel('Add member by ID').fill('14')
      await button(page, 'Add').click()
      await expect(page.getByText('User #14 has been added to Mentors.')).toBeVisible()
      await button(page, 'Mentors').click()
      await button(page, 'Remove Vera Quill').click()
      await expect(page.getByText('Vera Quill')).toBeHidden()

      const moderator = await openAs('moderator', '/tendrix/teams')
      await button(moderator, 'Mentors').click()
      // Exactly two names: the moderator, in a session of their own, doesn't see Vera either once
      // she has been added and removed.
      await expect(region(moderator, 'Mentors').getByRole('listitem')).toHaveText([
        /Sunita Park/,
        /Morwenna Ash/,
      ])
      // The pattern takes "Add" as a whole name, but "Remove" as a beginning, since those buttons
      // also carry the member's name.
      await expect(moderator.getByRole('button', { name: /^(Add$|Remove)/ })).toHaveCount(0)

      await moderator.goto('/tendrix/support/14')
      await expect(moderator.getByText("You don't have access to Support Tools.")).toBeVisible()
      // Checked after the refusal has appeared; a page that is still loading would have no tabs
      // either.
      await expect(moderator.getByRole('tab')).toHaveCount(0)
    })
  })
}

test('a refused purge leaves the card, and a removal shows though its refresh fails', async ({ page }) => {
  await signIn(page, 'support', '/tendrix/support/14')
  const farrow = page.getByRole('group', { name: 'Farrow' })
  // The card has to be loaded before the routes below go in, since they make later reads fail.
  await farrow.waitFor()
  // From here on, reading an account crashes and changing one is refused with an answer that
  // arrives normally but carries a failing ret. The pattern ends in a query or the end of the
  // address, so longer paths that begin alike are not caught.
  await page.route(/\/api\/user(\?|$)/, (route) =>
    route.request().method() === 'GET'
      ? crash(route)
      : route.fulfill({ json: { ret: 2, status: 'Permission denied' } }),
  )

  // Before the removal, the app looks for what colleagues have decided.
  await page.route(/\/api\/user\?/, (route) => route.continue(), { times: 1 })
  // Playwright tries the route added last first. That one lets a single read through to the
  // server, and reads after it fall to the crashing route: the removal goes ahead, its refresh
  // fails, and Farrow must disappear nevertheless.
  await button(farrow, 'Remove').click()
  await expect(farrow).toBeHidden()

  await button(page, 'Purge').click()
  await button(page.getByRole('dialog'), 'Confirm').click()
  // The refusal is reported in a toast, and the card must still be there afterwards, since nothing
  // was purged.
  await expect(page.locator('.toast')).toBeVisible()
  await expect(page.getByRole('article', { name: 'Vera Quill' })).toBeVisible()
})

test('a volunteer reports and annotates an account, and finds it again after using another tab', async ({
  page,
}) => {
  await signIn(page, 'support', '/tendrix/support')
  await search(page, 'vera')
  const vera = page.getByRole('article', { name: 'Vera Quill' })
  // Not tied to a name, so it stands for whichever dialog is open at the time.
  const dialog = page.getByRole('dialog')

  await button(vera, 'Spammer').click()
  await dialog.getByRole('textbox').fill('Asks for money')
  await button(dialog, 'Send Report').click()
  await expect(vera).toContainText('Unconfirmed Spammer: Asks for money')

  await button(vera, 'Add note').click()
  await page
    .getByRole('dialog', { name: /^Add Note/ })
    .getByRole('textbox')
    .first()
    .fill('Rang the helpline')
  await button(dialog, 'Add').click()
  await expect(vera).toContainText('Rang the helpline')

  // Each dialog is recognised by a text of its own and must be gone before the next button is
  // pressed, so that Close can't reach the wrong one.
  for (const [name, text] of [
    ['Logs', 'Logged in'],
    ['Profile', 'About this trovanar'],
  ] as const) {
    await button(vera, name).click()
    const opened = dialog.filter({ hasText: text })
    await button(opened, 'Close').last().click()
    await expect(opened).toBeHidden()
  }

  // The address is incomplete and never sent. It must survive the change of tabs as an unfinished
  // entry, along with the search result around it.
  await vera.getByLabel('Add email').fill('half@typed')
  // Waiting for the other tool's form makes sure that the tab really changed before going back.
  await expect((await openTool(page, 'Add Group')).getByLabel('Short name:')).toBeVisible()
  await openTool(page, 'Find User')
  await expect(vera.getByLabel('Add email')).toHaveValue('half@typed')
})

test('a merge is confirmed although it takes away the card that it was started from', async ({ page }) => {
  await signIn(page, 'support', '/tendrix/support/14')
  const dialog = page.getByRole('dialog', { name: 'Merge Member' })
  await button(page, 'Merge').click()
  await dialog.getByLabel('First email').fill('vera@example.test')
  await dialog.getByLabel('Second email').fill('member@sandbox.test')
  await dialog.getByLabel('Reason').fill('The same person')
  await button(dialog, 'Merge').click()
  // The account's card has given way to this text while the dialog is still open. Being in the
  // document is enough here; the confirmation must then show in the dialog, which has to outlive
  // the card.
  await expect(page.getByText('No users found.')).toBeAttached()
  await expect(dialog).toContainText("We've merged them.")
})

test('the editor of an alert moves nothing when it arrives', async ({ page }) => {
  // The editor's script is held back until the gate opens, so the box is first measured without
  // it. The route must be in place before the page loads, or the script could slip through.
  const library = gate()
  await page.route('**/createEditor-*.js', library.hold)
  await signIn(page, 'support', '/tendrix/support')
  const tool = await openTool(page, 'Contact Group')
  const editor = tool.getByRole('group', { name: 'HTML version' })
  // boundingBox gives null for an element that isn't visible, and the test would then stop here.
  const { height } = (await editor.boundingBox())!

  library.open()
  await expect(button(editor, 'Bold')).toBeVisible()
  // Compared once the Bold button is there: the space kept for the editor must be as high as the
  // editor itself.
  expect(await editor.boundingBox()).toMatchObject({ height })
})

test("an alert's markup runs no script, and a group without results counts as not reached", async ({
  page,
}) => {
  await signIn(page, 'support', '/tendrix/support')
  // The real answer is fetched and altered on its way to the page. The word boundary limits this
  // to a parameter called id, not one that merely ends in those letters, so a list asked for
  // without it passes unchanged.
  await page.route(/\/api\/alert\?.*\bid=/, async (route) => {
    const json = await (await route.fetch()).json()
    // Script comes in two forms, as a handler on a paragraph and as an element. Both must be gone
    // from the dialog while the paragraph's text stays readable.
    json.alert.html = '<p onclick="alert(1)">Read this</p><script>alert(2)</script>'
    json.alert.stats.responses.groups[0].summary = null
    await route.fulfill({ json })
  })
  const tool = await openTool(page, 'Contact Group')
  await button(tool, 'Show history').click()
  const line = tool.getByRole('group', { name: 'The server moves on Sunday' })
  const dialog = page.getByRole('dialog')

  await button(line, 'Show Details').click()
  await expect(dialog.getByText('Read this')).toBeVisible()
  await expect(dialog.locator('script, [onclick]')).toHaveCount(0)
  await button(dialog, 'Close').last().click()

  await button(line, 'Show Stats').click()
  // The group whose summary was set to null must count under No Response, and must not break the
  // sum.
  await expect(region(page, 'Group Stats')).toContainText('Responded: 2, No Response: 1')
})

test('an alert whose answer was lost counts as sent, and shows in the history', async ({ page }) => {
  await signIn(page, 'support', '/tendrix/support')
  const tool = await openTool(page, 'Contact Group')
  await tool.getByLabel('From:').selectOption({ label: 'support@...' })
  await tool.getByLabel('To:').selectOption({ label: 'Birchley Trovana' })
  await tool.getByLabel('Subject').fill('Are you there?')
  await tool.getByLabel('Text version').fill('Please let us know.')
  // Leaving is held up while the alert is written but unsent, and must be free again once it
  // counts as sent.
  expect(await mayLeave(page)).toBe(false)
  // The pattern ends the address at "alert", so requests with a query aren't touched. One answer
  // is lost; the app has to find out that the alert was sent, without a second press of Send.
  await page.route(/\/api\/alert$/, loseAnswer, { times: 1 })
  await button(tool, 'Send').click()
  await expect(tool.getByText('This alert has been sent.')).toBeVisible()
  await expect(tool.getByRole('group', { name: 'Are you there?' })).toBeVisible()
  expect(await mayLeave(page)).toBe(true)

  await followLink(page, '/about')
  await followLink(page, '/tendrix/support')
  await openTool(page, 'Contact Group')
  // After a visit to another page the form starts afresh: neither the old subject nor the old
  // success message may return.
  await expect(tool.getByLabel('Subject')).toHaveValue('')
  await expect(tool.getByText('This alert has been sent.')).toBeHidden()
})

test("Support's form for a centre follows a colleague, also after another page", async ({ page }) => {
  // The colleague changes the group as admin through the API, so the open form isn't told of it.
  const move = (place: object) => actAs(page, 'admin', 'PATCH', '/group', { id: 2, ...place })
  const stored = async () => (await actAs(page, 'support', 'GET', '/group', { id: 2 })).group
  await signIn(page, 'support', '/tendrix/support')
  const finder = await openTool(page, 'Find Group')
  const name = finder.getByRole('combobox', { name: 'Group name' })
  await name.fill('IRCH')
  await name.press('Enter')
  const centre = region(finder, 'Centre')
  // The region has two latitudes: the first is the centre's lat, the last is altlat.
  const lat = centre.getByLabel('Latitude')
  await expect(lat.first()).not.toHaveValue('')
  await lat.first().fill('52.56')
  await button(centre, 'Save Update').click()
  await expect(centre.getByRole('img', { name: 'Saved' })).toBeVisible()

  await move({ lat: 52.6 })
  // The form still holds 52.56 while the server has 52.6. Saving must not overwrite the
  // colleague's value: it reports the conflict and shows 52.6.
  await button(centre, 'Save Update').click()
  await expect(centre.getByRole('alert')).toContainText('Somebody else has changed')
  await expect(lat.first()).toHaveValue('52.6')

  await followLink(page, '/about')
  await move({ lat: 52.7 })
  await page.goBack()
  // Nothing was left unsaved in the form, so on the way back it takes the stored 52.7 and not the
  // 52.6 it showed before.
  await expect(lat.first()).toHaveValue('52.7')

  await lat.first().fill('52.8')
  // This time the colleague changes other fields than the one being edited. That is no conflict:
  // the save must store 52.8 and leave altlat and altlng as the colleague set them.
  await move({ altlat: 52.5, altlng: -1.5 })
  await save(button(centre, 'Save Update'))
  await expect(lat.last()).toHaveValue('52.5')
  expect(await stored()).toMatchObject({ lat: 52.8, altlat: 52.5, altlng: -1.5 })
})
