/*
 * Checks that a change which reached the server survives the loss of its answer. A table of cases
 * names who signs in, which page opens, what is pressed and what must then be visible, and a loop
 * turns the entries into tests. In the loop a route handler lets a change go through to the server
 * and then crashes the answer, so the page has to find out for itself what happened. The handler
 * also keeps the bodies sent, which are compared at the end to catch a repeat. Three single tests
 * follow for situations the table can't express: a broken connection, an ended session and a last
 * community left.
 */
import type { Page, Route } from '@playwright/test'
import { actAs, expect, signIn, test, type SignIn } from './helpers/app'
import { button } from './helpers/buttons'
import { installClock } from './helpers/clock'
import { crash } from './helpers/requests'

test.use({ viewport: { width: 1280, height: 900 } })

/**
 * The loop at the end destructures an entry and runs act, then shows, on the same page. The
 * resource is put into a regular expression, so it has to be the exact last part of the API path.
 */
interface Case {
  who: SignIn
  path: string
  /** Where the change goes. */
  resource: string
  /** What the person does, up to the press that sends the change. */
  act: (page: Page) => Promise<unknown>
  /** What shows that it was made. */
  shows: (page: Page) => Promise<void>
}

/**
 * WKT gives longitude before latitude, and a polygon ring has to close: the last point repeats the
 * first, -1.5 52.5.
 */
const AREA = 'POLYGON((-1.5 52.5,-1.4 52.5,-1.4 52.6,-1.5 52.5))'

/**
 * Returns the panel and not the page, so that later lookups by label stay inside the chosen tool.
 * The tab and its panel have to share one accessible name.
 */
async function openTool(page: Page, name: string) {
  await page.getByRole('tab', { name }).click()
  return page.getByRole('tabpanel', { name })
}

const dialog = (page: Page) => page.getByRole('dialog')
const card = (page: Page) => page.getByRole('article').first()
const bashir = (page: Page) => page.getByRole('group', { name: 'Bashir Reed' })
/**
 * Takes the text now and the page later, which gives a function of the shape that shows needs.
 * Without first(), Playwright would refuse a text that is found more than once.
 */
const saysText = (text: string) => (page: Page) => expect(page.getByText(text).first()).toBeVisible()

const CASES: Record<string, Case> = {
  'an alert to all groups': {
    who: 'support',
    path: '/tendrix/support',
    resource: 'alert',
    async act(page) {
      const tool = await openTool(page, 'Contact Group')
      await tool.getByLabel('From:').selectOption({ label: 'support@...' })
      await tool.getByLabel('To:').selectOption({ label: '-- Systemwide --' })
      await tool.getByLabel('Subject').fill('Yearly meeting')
      await tool.getByLabel('Text version').fill('See you there.')
      await button(tool, 'Send to all groups').click()
    },
    async shows(page) {
      await expect(page.getByText('This alert has been sent.')).toBeVisible()
      // The count is exact, so one entry too many fails here just as a missing one does.
      await expect(page.getByRole('group', { name: 'Yearly meeting' })).toHaveCount(2)
      await expect(button(page, 'Send to all groups')).toBeDisabled()
    },
  },
  'a new group': {
    who: 'support',
    path: '/tendrix/support',
    resource: 'group',
    async act(page) {
      const form = await openTool(page, 'Add Group')
      await form.getByLabel('Short name:').fill('Juniper')
      await form.getByLabel('Full name:').fill('Juniper Trovana')
      await form.getByLabel('Latitude').fill('51.5')
      await form.getByLabel('Longitude').fill('0')
      await form.getByLabel('Core Group Area').fill(AREA)
      await button(form, 'Add Group').click()
    },
    shows: saysText('Juniper has been added as group #'),
  },
  'a new team member': {
    who: 'support',
    path: '/tendrix/teams',
    resource: 'team',
    async act(page) {
      await button(page, 'Mentors').click()
      await page.getByLabel('Add member by ID').fill('14')
      await button(page, 'Add').click()
    },
    shows: saysText('User #14 has been added to Mentors.'),
  },
  "a volunteer's role": {
    who: 'support',
    path: '/tendrix/support',
    resource: 'memberships',
    async act(page) {
      const name = (await openTool(page, 'Find Group')).getByRole('combobox', { name: 'Group name' })
      await name.fill('IRCH')
      await name.press('Enter')
      // Choosing the option is the last step here: no button follows that would send the role.
      await bashir(page).getByLabel('Role').selectOption('Owner')
    },
    shows: (page) => expect(bashir(page).getByLabel('Role')).toHaveValue('Owner'),
  },
  'a poster': {
    who: 'member',
    path: '/noticeboards',
    resource: 'noticeboard',
    async act(page) {
      await button(page, 'I put up a poster!').click()
      await dialog(page).getByLabel('Where is it?').fill('The pier')
      await button(dialog(page), 'Save details').click()
    },
    shows: saysText('Your poster is on the map.'),
  },
  'a comment on a noticeboard': {
    who: 'member',
    path: '/noticeboards/1',
    resource: 'noticeboard',
    async act(page) {
      await page.getByLabel('Comments').fill('Closed on Mondays.')
      await button(page, 'Save comments').click()
    },
    shows: (page) => expect(page.getByRole('row').first()).toContainText('Closed on Mondays.'),
  },
  'a report of a spammer': {
    who: 'support',
    path: '/tendrix/support/14',
    resource: 'spammers',
    async act(page) {
      await button(page, 'Spammer').click()
      await dialog(page).getByRole('textbox').fill('Asks for money')
      await button(dialog(page), 'Send Report').click()
    },
    async shows(page) {
      await expect(dialog(page)).toBeHidden()
      await expect(card(page)).toContainText('Unconfirmed Spammer: Asks for money')
    },
  },
  'a changed note': {
    who: 'moderator',
    path: '/tendrix/members/notes',
    resource: 'comment',
    async act(page) {
      await button(card(page), 'Edit').click()
      await dialog(page).getByLabel('Line 2').fill('Ring twice')
      await button(dialog(page), 'Save').click()
    },
    shows: (page) => expect(card(page)).toContainText('Ring twice'),
  },
  'a merge of two members': {
    who: 'moderator',
    path: '/tendrix/members/approved/search/green',
    resource: 'user',
    async act(page) {
      // Both members have to be listed before the merge. Otherwise the single card that shows
      // expects could come from a list that is still filling.
      await expect(page.getByRole('article')).toHaveCount(2)
      await button(page, 'Merge').click()
      await dialog(page).getByLabel('First email').fill('mel.green@example.test')
      await dialog(page).getByLabel('Second email').fill('member@sandbox.test')
      await dialog(page).getByLabel('Reason').fill('One person')
      // The button that opens the dialog is called Merge too, so this one is looked up inside the
      // dialog.
      await button(dialog(page), 'Merge').click()
    },
    shows: (page) => expect(page.getByRole('article')).toHaveCount(1),
  },
  'a new member': {
    who: 'moderator',
    path: '/tendrix/members/approved/1',
    resource: 'memberships',
    async act(page) {
      await button(page, 'Add').click()
      await dialog(page).getByLabel('Email address').fill('zara@example.test')
      await dialog(page).getByPlaceholder('Why have you added them?').fill('You asked at the fair.')
      await button(dialog(page), 'Add').click()
    },
    // The heading is the part of the address before the @, as no other name was entered.
    shows: (page) => expect(page.getByRole('heading', { name: 'zara' })).toBeVisible(),
  },
  'a ban by id': {
    who: 'moderator',
    path: '/tendrix/members/approved/1',
    resource: 'memberships',
    async act(page) {
      await button(page, 'Ban').first().click()
      await dialog(page).getByLabel('User id').fill('7')
      await button(dialog(page), 'Ban').click()
    },
    shows: saysText('#7 is banned from Ashcombe'),
  },
  'a bouncing address': {
    who: 'moderator',
    path: '/tendrix/members/approved/1',
    resource: 'user',
    async act(page) {
      // Switches the list to bouncing members first, as Reactivate is then pressed on the first
      // one listed.
      await page.getByLabel('Member type').selectOption('Bouncing')
      await button(page, 'Reactivate').first().click()
    },
    shows: saysText("We'll try sending them mail again"),
  },
  'a confirmed address': {
    who: 'member',
    path: '/settings',
    resource: 'session',
    async act(page) {
      // Nothing is pressed in this case. The API call gives the account a new address, and opening
      // the confirmation page is the last step.
      await actAs(page, 'member', 'PATCH', '/session', { email: 'new@example.test' })
      await page.goto('/settings/confirmmail/sandbox')
    },
    shows: saysText("we've verified your email address"),
  },
  'an offer to merge that is declined': {
    who: 'member',
    path: '/merge?id=1&uid=sandbox',
    resource: 'merge',
    act: (page) => button(page, 'No thanks').click(),
    shows: saysText("Ok, we'll keep them separate."),
  },
}

for (const [name, { who, path, resource, act, shows }] of Object.entries(CASES)) {
  test(`${name} is sent once, and shows, though the server crashes after it`, async ({ page }) => {
    await signIn(page, who, path)
    const sent: string[] = []
    // Set up after signing in, so that requests made until then are not counted. The ending
    // matches a query or the end of the address: "team" catches /api/team and /api/team?id=1, but
    // not /api/teams.
    await page.route(new RegExp(`/api/${resource}(\\?|$)`), async (route: Route) => {
      // Reads pass untouched, so the page can still ask the server what has become of the change.
      if (route.request().method() === 'GET') return route.fallback()
      sent.push(route.request().postData()!)
      // The server has to make the change before the answer is crashed. With the two steps
      // swapped, this would test a request that never arrived.
      await route.fetch()
      await crash(route)
    })
    await act(page)
    await shows(page)
    // Compares the number of bodies with the number of different ones. Two requests with different
    // bodies give 2 and 2 and pass, such as adding a member and then mailing them; the same body
    // twice gives 2 and 1 and fails. The check doesn't retry, so it comes after shows has waited
    // for the result.
    expect(sent).toHaveLength(new Set(sent).size)
  })
}

test('an answer to an offer that arrived before the connection broke counts at the next press', async ({
  page,
}) => {
  await signIn(page, 'member', '/merge?id=1&uid=sandbox')
  const refuse = button(page, 'No thanks')
  await expect(refuse).toBeVisible()
  // A change still reaches the server, but its answer is cut off, and reads are cut off before
  // they get there. So the page can't learn that the refusal counted and has to ask the person to
  // check.
  await page.route(/api\/merge/, async (route) => {
    if (route.request().method() !== 'GET') await route.fetch()
    await route.abort()
  })
  await refuse.click()
  await expect(page.getByText('Please check', { exact: true })).toBeVisible()
  // From here on requests get through again. The second press meets a server that already holds
  // the refusal, and has to end in the normal message and not in an error.
  await page.unroute(/api\/merge/)
  await refuse.click()
  await expect(page.getByText("Ok, we'll keep them separate.")).toBeVisible()
})

test('somebody whose other account stays reads on that the two were merged', async ({ page }) => {
  // Installed before the page loads, so that the page's polling runs on this clock and can be
  // skipped ahead.
  const clock = await installClock(page)
  await signIn(page, 'member', '/merge?id=1&uid=sandbox')
  await button(page, 'Yes please').click()
  await page.getByLabel('This is my main email address:').selectOption({ index: 2 })
  await button(page, 'Combine my accounts').click()
  const merged = page.getByText("We've merged your accounts.")
  await expect(merged).toBeVisible()
  // The next poll finds out that the session has ended with the account, if nothing has before.
  await clock.skip(61_000)
  // The missing button proves that the page has noticed the end of the session. Only then does it
  // mean something that the message is still there.
  await expect(button(page, 'Logout')).toBeHidden()
  await expect(merged).toBeVisible()
})

test('somebody who has left their last community is asked about nothing else', async ({ page }) => {
  // Leaves one community through the API before the page opens, so that the one chosen below is
  // the last.
  await actAs(page, 'member', 'DELETE', '/memberships', { userid: 5, groupid: 4 })
  await signIn(page, 'member', '/unsubscribe')
  await page.getByRole('combobox').selectOption('Ashcombe Trovana')
  // The pattern ends with the path, so requests with a query string don't match and are answered
  // as usual.
  await page.route('**/api/memberships', async (route) => {
    await route.fetch()
    await crash(route)
  })
  await button(page, 'Leave this community').click()
  await expect(page.getByText('You can also leave communities individually:')).toBeHidden()
  await expect(button(page, 'Unsubscribe and delete my account')).toBeVisible()
})
