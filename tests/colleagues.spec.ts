/*
 * Plays out two people working on the same record: one has a page open, a different change reaches
 * the server through actAs, and the first goes on with what they still see. DECISIONS, EDITS and
 * TEXTS hold cases as data, and a loop after each turns its rows into tests; the other tests are
 * written out singly. Outdated decisions must be stopped by a message, edits to different fields
 * merged, and edits to the same text put to the user as a question. The order matters: the page
 * reads the old state first, then comes the colleague's change, then the user's action.
 */
import type { Locator, Page } from '@playwright/test'
import { actAs, expect, signIn, test, type SignIn } from './helpers/app'
import { button } from './helpers/buttons'
import { followLink } from './helpers/followLink'
import { readAgain } from './helpers/readAgain'
import { gate, loseAnswer } from './helpers/requests'

// What a colleague does while a volunteer has a page open.
test.use({ viewport: { width: 1280, height: 1000 } })

/**
 * Spread into actAs after the page, so the order of the four parts has to fit its parameters. The
 * path goes without “/api”, because the EDITS loop puts that in front when it builds a route
 * pattern from it.
 */
type Change = [who: SignIn, method: string, path: string, data: object]

/**
 * Matches the text anywhere in the article, ignoring case, and takes the first hit, so the name
 * has to be distinctive on the page. The locator is evaluated anew whenever it is used.
 */
const cardOf = (page: Page, name: string) => page.getByRole('article').filter({ hasText: name }).first()

/**
 * Takes the page from the locator, so callers hand over just the control. It returns after the
 * click on Confirm without waiting for the server, so the caller has to wait for a visible result
 * before checking anything stored.
 */
async function confirmed(control: Locator) {
  await control.click()
  await button(control.page().getByRole('dialog'), 'Confirm').click()
}

/** Collects what the page changes on the server from now on. */
function recordChanges(page: Page) {
  // The listener goes on filling this array after the function has returned. Callers keep the
  // reference and compare it at the end.
  const changes: string[] = []
  page.on('request', (request) => {
    // Reading the API with GET doesn't count as a change.
    const isChange = request.method() === 'POST' && request.url().includes('/api/')
    // Requests for abtest and session would make a comparison with an empty list fail although no
    // decision was sent. A request without a body is recorded as '', so it still lengthens the
    // list.
    if (isChange && !/abtest|session/.test(request.url())) changes.push(request.postData() ?? '')
  })
  return changes
}

/**
 * One row of DECISIONS. The loop runs its parts in the order path, open, meanwhile, decide, told.
 */
interface Decision {
  /**
   * Left out, it reaches signIn as undefined, which leaves the choice of the account to that
   * helper.
   */
  who?: SignIn
  path: string
  /** Opens what the decision is made on. */
  open?: (page: Page) => Promise<unknown>
  /**
   * Has to go through to the last click, the one that would send the decision; stopping at a
   * dialog would leave nothing to be prevented.
   */
  decide: (page: Page) => Promise<unknown>
  meanwhile: Change
  /**
   * Looked for with getByText: a string may be part of a longer text, and a pattern serves where
   * some of the wording varies.
   */
  told: string | RegExp
}

/**
 * The address ends in the group and the member, 1 and 9, the same two ids that changePriya sends.
 */
const PRIYA = '/tendrix/members/approved/search/1/9'
/**
 * Without “as const” the spread would give a string[] of unknown length, which doesn't fit the
 * tuple Change. The changes come last in the body, so they are added to the two ids: { role:
 * 'Owner' } becomes { userid: 9, groupid: 1, role: 'Owner' }.
 */
const changePriya = (changes: object): Change => [
  ...(['support', 'PATCH', '/memberships'] as const),
  { userid: 9, groupid: 1, ...changes },
]
// His card shows his posting status.
const TOM = '/tendrix/members/approved/search/1/10'

/**
 * Builds the rows about one reported person, who is record 1 and user 21. Such rows differ in the
 * button pressed, the colleague's change and the message.
 */
const spammer = (decide: (card: Locator) => Promise<unknown>, change: object, told: string): Decision => ({
  who: 'support',
  path: '/tendrix/spammers',
  // The card is looked up when the test runs; while the table is being built there is no page yet.
  decide: (page) => decide(cardOf(page, 'Kurt Wild')),
  meanwhile: ['admin', 'PATCH', '/spammers', { id: 1, userid: 21, ...change }],
  told,
})
/**
 * Takes the label now and the card later, which gives the kind of function that spammer expects as
 * its first argument.
 */
const pressed = (label: string) => (card: Locator) => button(card, label).click()

/**
 * A key completes the test's title, so it has to read well after “nobody” and before “over a
 * colleague's decision”. openStdMsg and openConfig can be named here directly because function
 * declarations are hoisted; declarationOf is a const defined further down, so it may be used only
 * inside functions that run later.
 */
const DECISIONS: Record<string, Decision> = {
  'gives somebody a role': {
    path: PRIYA,
    // The user picks one role while the colleague has given another. The message has to name the
    // colleague's value, Owner, and not the one just picked.
    decide: (page) => page.getByLabel('Role').selectOption('Moderator'),
    meanwhile: changePriya({ role: 'Owner' }),
    told: 'This member has been made an Owner meanwhile.',
  },
  'lets somebody post': {
    path: TOM,
    decide: (page) => page.getByLabel('Posting status').selectOption('Group Settings'),
    meanwhile: ['admin', 'PATCH', '/memberships', { userid: 10, groupid: 1, ourpostingstatus: 'MODERATED' }],
    told: 'This member has been set to “Moderated” meanwhile.',
  },
  'lets somebody post, in the Support tools': {
    who: 'support',
    path: '/tendrix/support/9',
    // The same kind of decision from another page, so the check can't depend on the member's card
    // alone. first() avoids an error should the label occur more than once.
    decide: (page) => page.getByLabel('Moderation status:').first().selectOption('Group Settings'),
    meanwhile: changePriya({ ourpostingstatus: 'PROHIBITED' }),
    told: "This member has been set to “Can't Post” meanwhile.",
  },
  'trusts somebody with small tasks': {
    path: TOM,
    // exact is needed since getByLabel otherwise accepts labels that merely contain the word. The
    // server's value 'Excluded' appears in the message under the wording of the page.
    decide: (page) =>
      page.getByLabel('Volunteering', { exact: true }).selectOption('Volunteering - advanced'),
    meanwhile: ['support', 'PATCH', '/user', { id: 10, groupid: 1, trustlevel: 'Excluded' }],
    told: 'This member has been set to “Volunteering - disabled” meanwhile.',
  },
  'removes a member': {
    path: PRIYA,
    // The colleague changes the role, not the membership's existence: a decision can be outdated
    // by a change to something other than what it acts on.
    decide: (page) => confirmed(button(page, 'Remove')),
    meanwhile: changePriya({ role: 'Moderator' }),
    told: 'This member has been made a Moderator meanwhile.',
  },
  'removes a member about whom they have read no note': {
    path: PRIYA,
    // Here nothing about the membership changes. A new note is enough to stop the removal, and the
    // message quotes it so that it can be read at once.
    decide: (page) => confirmed(button(page, 'Remove')),
    meanwhile: ['admin', 'POST', '/comment', { userid: 9, groupid: 1, user1: 'Back on Monday' }],
    told: 'This member has got the note “Back on Monday” meanwhile.',
  },
  'asks somebody about their two accounts': {
    path: '/tendrix/members/related',
    decide: (page) =>
      button(page.getByRole('region', { name: /Melanie Green/ }), 'Ask member what they want').click(),
    meanwhile: ['admin', 'POST', '/comment', { userid: 7, groupid: 1, user1: 'Two sisters' }],
    told: 'This member has got the note “Two sisters” meanwhile.',
  },
  'purges an account': {
    who: 'support',
    path: '/tendrix/support/9',
    decide: (page) => confirmed(button(page, 'Purge')),
    meanwhile: ['admin', 'POST', '/spammers', { userid: 9, collection: 'Whitelisted', reason: 'Collects' }],
    told: 'This member has been whitelisted meanwhile.',
  },
  'bans a member': {
    path: PRIYA,
    // The second button is called Ban too, so confirmed(), which presses Confirm, doesn't fit.
    // Looking inside the dialog tells it from the first.
    decide: async (page) => {
      await button(page, 'Ban').click()
      await button(page.getByRole('dialog'), 'Ban').click()
    },
    meanwhile: changePriya({ role: 'Moderator' }),
    told: 'This member has been made a Moderator meanwhile.',
  },
  'removes a member with a letter': {
    path: PRIYA,
    // The removal comes with a letter here and so takes another way than the Remove button, but it
    // has to meet the same check.
    async decide(page) {
      await button(page, 'Say goodbye').click()
      await button(page.getByRole('dialog'), 'Send and Delete').click()
    },
    meanwhile: changePriya({ role: 'Moderator' }),
    told: 'This member has been made a Moderator meanwhile.',
  },
  "ends another's hold of a membership": {
    path: '/tendrix/members/review',
    decide: (page) => button(cardOf(page, 'Ned Farr'), 'Release').click(),
    meanwhile: ['admin', 'POST', '/memberships', { userid: 19, groupid: 1, action: 'Hold' }],
    told: 'Adam Stone has held this member meanwhile.',
  },
  'removes somebody in the review': {
    path: '/tendrix/members/review',
    // Remove is searched for within the community's region of the card, so that a button for
    // another community on the same card isn't pressed.
    decide: (page) => {
      const ashcombe = cardOf(page, 'Rosa Lind').getByRole('region', { name: /Ashcombe/ })
      return confirmed(button(ashcombe, 'Remove'))
    },
    meanwhile: ['admin', 'PATCH', '/memberships', { userid: 18, groupid: 1, action: 'SpamIgnore' }],
    told: 'This member has been reviewed meanwhile.',
  },
  'confirms a spammer': spammer(
    pressed('Confirm add to spammer list'),
    { collection: 'Whitelisted' },
    'This member has been whitelisted meanwhile.',
  ),
  'rejects a report': spammer(
    pressed('Reject add to spammer list'),
    { collection: 'Spammer' },
    'This member has been confirmed as a spammer meanwhile.',
  ),
  'whitelists a spammer': spammer(
    pressed('Whitelist'),
    { collection: 'Spammer' },
    'This member has been confirmed as a spammer meanwhile.',
  ),
  'holds a spammer': spammer(pressed('Hold'), { heldby: 4 }, 'Adam Stone has held this member meanwhile.'),
  'disputes a spammer': {
    path: '/tendrix/members/approved/search/1/22',
    decide: (page) => button(page, 'Request removal from spammer list').click(),
    meanwhile: ['admin', 'PATCH', '/spammers', { id: 3, userid: 22, collection: 'Whitelisted' }],
    told: 'This member has been whitelisted meanwhile.',
  },
  "ends a hold that is somebody else's by now": {
    who: 'admin',
    path: '/tendrix/spammers',
    // The user and the sender of the change are both admin in this row. What makes it somebody
    // else's hold is heldby: 2, and the message names that holder, not the sender.
    decide: (page) => button(cardOf(page, 'Tom Barker'), 'Release').click(),
    meanwhile: ['admin', 'PATCH', '/spammers', { id: 2, userid: 10, heldby: 2 }],
    told: 'Bashir Reed has held this member meanwhile.',
  },
  'deletes a note': {
    path: '/tendrix/members/approved/search/1/25',
    // The colleague leaves the first line as it was and adds a second. The message asks for
    // another reading instead of quoting the new text.
    decide: (page) => confirmed(button(page, 'Delete').first()),
    meanwhile: ['admin', 'PUT', '/comment', { id: 4, user1: 'Always on time.', user2: 'Police informed' }],
    told: 'The text has changed meanwhile. Please read this note again.',
  },
  'deletes a standard message': {
    path: '/tendrix/settings',
    open: openStdMsg,
    decide: (page) => button(page.getByRole('dialog'), 'Delete').click(),
    meanwhile: ['support', 'PATCH', '/stdmsg', { id: 51, body: 'Changed meanwhile' }],
    told: 'The text has changed meanwhile. Please read this message again.',
  },
  'deletes a configuration': {
    path: '/tendrix/settings',
    open: openConfig,
    // The colleague adds a message to configuration 5 and leaves the configuration itself alone.
    // Deleting it would take along something the user hasn't seen.
    decide: (page) => confirmed(button(page, 'Delete')),
    meanwhile: ['support', 'POST', '/stdmsg', { configid: 5, title: 'New', action: 'Reject' }],
    told: 'The messages have changed meanwhile. Please read this configuration again.',
  },
  'unhides a thread': {
    who: 'support',
    path: '/chitchat/12',
    // The option becomes available through the menu, so the menu has to be opened first.
    async decide(page) {
      await button(page, 'Thread options').click()
      await button(page, 'Unhide post').click()
    },
    meanwhile: ['admin', 'PATCH', '/newsfeed', { id: 12, action: 'Edit', message: 'Send me money' }],
    told: 'The text has changed meanwhile. Please read this thread again.',
  },
  'shares a popular post': {
    path: '/tendrix/publicity',
    decide: (page) => page.getByRole('button', { name: /^Share on Ashcombe/ }).click(),
    meanwhile: ['admin', 'PATCH', '/message', { id: 144, textbody: 'Only 50 pounds' }],
    told: 'The text has changed meanwhile. Please read this post again.',
  },
  'publishes a story': {
    path: '/tendrix/members/stories',
    // This row and the next press opposite buttons on the same story, and in both the colleague
    // has already decided the other way: public: 0 against publishing, public: 1 against hiding.
    decide: (page) => button(cardOf(page, 'A pram with a history'), 'Good for publicity').click(),
    meanwhile: ['admin', 'PATCH', '/stories', { id: 11, reviewed: 1, public: 0 }],
    told: 'This story has been hidden meanwhile.',
  },
  'hides a story': {
    path: '/tendrix/members/stories',
    decide: (page) => button(cardOf(page, 'A pram with a history'), 'Hide').click(),
    meanwhile: ['admin', 'PATCH', '/stories', { id: 11, reviewed: 1, public: 1 }],
    told: 'This story has been published meanwhile.',
  },
  'puts a story into the newsletter': {
    who: 'support',
    path: '/tendrix/members/newsletter',
    decide: (page) => button(cardOf(page, 'Forty jam jars'), 'Good for newsletter').click(),
    meanwhile: ['admin', 'PATCH', '/stories', { id: 4, newsletterreviewed: 1, newsletter: 0 }],
    told: 'This story has been reviewed for the newsletter meanwhile.',
  },
  'shares a post on a page': {
    path: '/tendrix/publicity',
    // The button is searched for in the first article because several posts may offer one with the
    // same name. The pattern in told leaves the end of the page's name open.
    decide: (page) =>
      page
        .getByRole('article')
        .first()
        .getByRole('button', { name: /^Ashcombe/ })
        .click(),
    meanwhile: ['admin', 'POST', '/socialactions', { id: 1, uid: 1, action: 'Hide' }],
    told: /This post has been shared or hidden on Ashcombe Trovana.* meanwhile\./,
  },
  'approves a post with a letter': {
    path: '/tendrix/messages/pending',
    // The post stays as it is; what changes is the posting status of its author, member 9. The
    // approval has to take account of the person behind the post.
    async decide(page) {
      await button(page.locator('#post-101'), 'Welcome').click()
      await button(page.getByRole('dialog'), 'Send and Approve').click()
    },
    meanwhile: changePriya({ ourpostingstatus: 'PROHIBITED' }),
    told: "This post is from somebody who has been set to “Can't Post” meanwhile.",
  },
  'approves a declaration': {
    who: 'admin',
    path: '/tendrix/giftaid',
    // The message names the field that differs, here the home address; in the next row it is the
    // name.
    decide: (page) => button(declarationOf(page, 'Priya Nair'), 'Looks Good').click(),
    meanwhile: ['admin', 'PATCH', '/giftaid', { id: 2, homeaddress: 'unknown', reviewed: false }],
    told: 'The home address has changed meanwhile. Please read this declaration again.',
  },
  'gives a declaration up': {
    who: 'admin',
    path: '/tendrix/giftaid',
    decide: (page) => confirmed(button(declarationOf(page, 'Marsh'), 'Give Up')),
    meanwhile: ['admin', 'PATCH', '/giftaid', { id: 1, fullname: 'Ann Marsh', reviewed: false }],
    told: 'The name has changed meanwhile. Please read this declaration again.',
  },
}

/**
 * A role's name is matched as a substring, so 'Marsh' finds a declaration whose name begins with
 * it, directly after “Declaration of”.
 */
const declarationOf = (page: Page, name: string) =>
  page.getByRole('article', { name: `Declaration of ${name}` })

/**
 * Waiting for the Delete button makes sure that the chosen configuration is on the page before a
 * caller goes on.
 */
async function openConfig(page: Page) {
  await page.getByRole('tab', { name: 'Standard Messages' }).click()
  await page.getByLabel('Configuration', { exact: true }).selectOption({ label: 'Ideas for later' })
  await expect(button(page, 'Delete')).toBeVisible()
}

/**
 * The last line waits until the field holds the title. Without it, a colleague's change could
 * arrive before the dialog has read the old text, and a test would then check nothing.
 */
async function openStdMsg(page: Page) {
  await openConfig(page)
  await page.getByRole('button', { name: 'Pending Messages' }).click()
  await page.getByRole('button', { name: 'Nicely put' }).click()
  await expect(page.getByLabel('Title')).toHaveValue('Nicely put')
}

// The rows are read while the file loads, so each becomes a test of its own that can fail or be
// run separately.
for (const [what, { who, path, open, decide, meanwhile, told }] of Object.entries(DECISIONS)) {
  test(`nobody ${what} over a colleague's decision without being told`, async ({ page }) => {
    await signIn(page, who, path)
    // The page has to have finished reading before the colleague acts. Something read later would
    // already contain the change, and there would be nothing left to tell.
    await page.waitForLoadState('networkidle')
    const hideHelp = button(page, 'Hide Help')
    // isVisible answers at once without waiting, so it is asked after the network has gone quiet.
    // Pages without the help box simply go on.
    if (await hideHelp.isVisible()) await hideHelp.click()
    await open?.(page)
    // Covers what open has started to load, which the wait for the network above came too early
    // for.
    await expect(page.locator('[aria-busy=true]')).toHaveCount(0)
    await actAs(page, ...meanwhile)
    // Begins after signing in and opening, so that what these send isn't mistaken for the
    // decision.
    const changes = recordChanges(page)
    await decide(page)
    // This waits for the message, while the comparison below looks just once. In the other order
    // an empty list could merely mean that the page hadn't reacted yet.
    await expect(page.getByText(told).first()).toBeVisible()
    expect(changes).toEqual([])
  })
}

/**
 * One row of EDITS. Editing and saving are separate because the colleague's change has to fall
 * between them.
 */
interface Edit {
  who?: SignIn
  path: string
  edit: (page: Page) => Promise<unknown>
  /**
   * Called twice in a test, so it must work again from the state that a failed save leaves behind,
   * with the dialog or form still open.
   */
  save: (page: Page) => Promise<unknown>
  meanwhile: Change
  /** Where the record is, and how it should be in the end. */
  stored: [path: string, query: Record<string, string | number>]
  /**
   * Compared with toMatchObject: further properties in the answer are ignored, but an array must
   * have the same length. One entry under comments therefore also proves that the repeated save
   * made no second note.
   */
  merged: Record<string, unknown>
}

/**
 * Returns a function of the page, so it can stand as save in a table; called directly, it needs
 * both arguments: inDialog('Save')(page).
 */
const inDialog = (label: string) => (page: Page) => button(page.getByRole('dialog'), label).click()

const EDITS: Record<string, Edit> = {
  'a note': {
    path: '/tendrix/members/approved/search/1/25',
    async edit(page) {
      await button(page, 'Edit').first().click()
      await page.getByLabel('Line 1', { exact: true }).fill('Threatened a volunteer.')
    },
    save: inDialog('Save'),
    meanwhile: [
      ...(['admin', 'PUT', '/comment'] as const),
      { id: 4, user1: 'Always on time.', user2: 'Police informed', flag: true },
    ],
    stored: ['/user', { id: 25 }],
    merged: {
      user: { comments: [{ user1: 'Threatened a volunteer.', user2: 'Police informed', flag: true }] },
    },
  },
  'a standard message': {
    path: '/tendrix/settings',
    // The user changes the title and the colleague the body, so both can be kept without a
    // question.
    async edit(page) {
      await openStdMsg(page)
      await page.getByLabel('Title').fill('Well put')
    },
    save: inDialog('Save'),
    meanwhile: ['support', 'PATCH', '/stdmsg', { id: 51, body: 'Changed meanwhile' }],
    stored: ['/stdmsg', { id: 51 }],
    merged: { stdmsg: { title: 'Well put', body: 'Changed meanwhile' } },
  },
  'a declaration': {
    who: 'admin',
    path: '/tendrix/giftaid',
    edit: (page) => declarationOf(page, 'Marsh').getByLabel('Full name').fill('Ann Marsh'),
    save: (page) => button(declarationOf(page, 'Marsh'), 'Save Changes').click(),
    meanwhile: ['admin', 'PATCH', '/giftaid', { id: 1, homeaddress: '5 New Street', reviewed: false }],
    stored: ['/giftaid', { search: 'Marsh' }],
    merged: { giftaids: [{ fullname: 'Ann Marsh', homeaddress: '5 New Street' }] },
  },
}

for (const [what, { who, path, edit, save, meanwhile, stored, merged }] of Object.entries(EDITS)) {
  test(`saving ${what} keeps a colleague's part of it, also after a lost answer`, async ({ page }) => {
    await signIn(page, who, path)
    await edit(page)
    await actAs(page, ...meanwhile)
    const address = `**/api${meanwhile[2]}`
    await page.route(address, loseAnswer)
    await save(page)
    // The page can't know whether the save arrived, and has to say so. Waiting for this also
    // ensures that the route isn't removed before the first save has met it.
    await expect(page.getByText('this may have gone through')).toBeVisible()
    await page.unroute(address)
    // The same save again, now with its answer. If the first one did arrive, the page must not
    // take its own values for a colleague's and ask about them.
    await save(page)
    await expect(page.getByText('this may have gone through')).toBeHidden()
    await expect(page.getByText('Save yours instead?')).toBeHidden()
    // Read from the server, since the page could show a merged record that was never stored. This
    // looks once, so it has to come after the waits above.
    expect(await actAs(page, 'admin', 'GET', ...stored)).toMatchObject(merged)
  })
}

test('a standard message that a colleague has renamed while its text was edited shows its new name', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/settings')
  await openStdMsg(page)
  // The last text field of the dialog is the text. The title stays untouched, so the user has no
  // claim on it.
  await page.getByRole('dialog').getByRole('textbox').last().fill('Another text')
  await actAs(page, 'support', 'PATCH', '/stdmsg', { id: 51, title: 'Renamed' })
  await inDialog('Save')(page)
  // The page still had the old title when it saved. Finding the new one in the list shows that it
  // took over what the server holds.
  await expect(page.getByRole('button', { name: 'Renamed' })).toBeVisible()
})

/**
 * There is no meanwhile here, because the loop builds the colleague's change from field. The key
 * is the word that the question uses, and field is the property of the group.
 */
const TEXTS: Record<string, Pick<Edit, 'who' | 'path' | 'edit' | 'save'> & { field: string }> = {
  tagline: {
    path: '/tendrix/settings/1',
    edit: (page) => page.getByLabel('Tagline', { exact: true }).fill('Mine'),
    save: (page) => button(page, 'Save Tagline').click(),
    field: 'tagline',
  },
  description: {
    path: '/tendrix/settings/1',
    async edit(page) {
      await button(page, 'Edit description').click()
      // The editor's text lies in an iframe, which ordinary locators of the page don't reach into.
      await page.frameLocator('.rich-text iframe').locator('body').fill('Mine')
    },
    save: (page) => button(page, 'Save Description').click(),
    field: 'description',
  },
}

for (const [what, { path, edit, save, field }] of Object.entries(TEXTS)) {
  test(`an owner is asked before their ${what} replaces another's`, async ({ page }) => {
    // A function and not a value, so that it reads afresh whenever it is called and can be handed
    // to expect.poll.
    const stored = async () => (await actAs(page, 'admin', 'GET', '/group', { id: 1 })).group[field]
    await signIn(page, 'moderator', path)
    await edit(page)
    await actAs(page, 'support', 'PATCH', '/group', { id: 1, [field]: 'Theirs' })
    await save(page)
    const question = page.getByRole('dialog', { name: /^Somebody else has changed this/ })
    // There is no space before the quoted text because the contents of neighbouring elements are
    // joined as they are.
    await expect(question).toContainText(`They changed the ${what} too.“Theirs”`)
    await button(question, 'Cancel').click()
    // Cancel must leave the colleague's text in place, and the user's own has to stay in the
    // field, since it is saved again next.
    expect(await stored()).toBe('Theirs')
    await save(page)
    await button(question, 'Confirm').click()
    // The click returns before the save is done, hence the polling. toContain allows for markup
    // that an editor may put around the text.
    await expect.poll(stored).toContain('Mine')
  })
}

test("a text whose page was left while it was saved doesn't replace a colleague's", async ({ page }) => {
  const { path, edit, save } = TEXTS.tagline!
  await signIn(page, 'moderator', path)
  await edit(page)
  await actAs(page, 'support', 'PATCH', '/group', { id: 1, tagline: 'Theirs' })
  // The handler hold keeps matching requests waiting until open is called, which gives the test
  // time to leave the page in the middle of saving.
  const answer = gate()
  await page.route('**/api/group?*', answer.hold)
  await save(page)
  // Leaves while the request is still held. The answer then arrives with the form gone, so no
  // question can be put there and the colleague's text has to win.
  await followLink(page, '/tendrix/members/approved')
  answer.open()
  await expect(page.getByText("so yours wasn't saved")).toBeVisible()
  expect((await actAs(page, 'admin', 'GET', '/group', { id: 1 })).group.tagline).toBe('Theirs')
  await page.goBack()
  // The text wasn't saved, but it must not be lost either: going back finds it in the field.
  await expect(page.getByLabel('Tagline', { exact: true })).toHaveValue('Mine')
})

test("a configuration's name doesn't replace a colleague's when another one is opened meanwhile", async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/settings')
  await openConfig(page)
  await page.getByRole('button', { name: 'General Settings' }).click()
  await page.getByLabel('Name', { exact: true }).fill('Mine')
  await actAs(page, 'support', 'PATCH', '/modconfig', { id: 5, name: 'Theirs' })
  const answer = gate()
  await page.route('**/api/modconfig?*', answer.hold)
  await button(page, 'Save Name').click()
  // Switches to the second option, as the index counts from 0, while the save for configuration 5
  // is held. The outcome must still concern number 5 and not the one now shown.
  await page.getByLabel('Configuration', { exact: true }).selectOption({ index: 1 })
  answer.open()
  await expect(page.getByText('Somebody else has changed this name')).toBeVisible()
  expect((await actAs(page, 'support', 'GET', '/modconfig', { id: 5 })).config.name).toBe('Theirs')
})

test("Support is asked before a group's area or centre replaces a colleague's", async ({ page }) => {
  // A closed outline, whose last point repeats the first. The argument moves its eastern side, so
  // -1.4 and -1.3 give two areas that are easily told apart.
  const outline = (east: number) => `POLYGON((-1.5 52.5,${east} 52.5,${east} 52.6,-1.5 52.5))`
  const stored = async () => (await actAs(page, 'admin', 'GET', '/group', { id: 2, polygon: true })).group.cga
  await signIn(page, 'support', '/tendrix/support')
  await page.getByRole('tab', { name: 'Find Group' }).click()
  await page.getByRole('combobox', { name: 'Group name' }).fill('IRCH')
  await page.getByRole('combobox', { name: 'Group name' }).press('Enter')
  const area = page.getByRole('region', { name: 'CGA', exact: true })
  await area.getByRole('textbox').fill(outline(-1.4))
  await actAs(page, 'admin', 'PATCH', '/group', { id: 2, polyofficial: outline(-1.3) })
  await button(area, 'Save Update').click()
  const question = page.getByRole('dialog', { name: 'Somebody else has changed this CGA' })
  await button(question, 'Cancel').click()
  // The colleague's area was sent as polyofficial and is read back as cga; after Cancel it must be
  // unchanged.
  expect(await stored()).toBe(outline(-1.3))

  const centre = page.getByRole('region', { name: 'Centre', exact: true })
  await actAs(page, 'admin', 'PATCH', '/group', { id: 2, lat: 52.9, lng: -1.9 })
  // Only the latitude is typed, but the two coordinates belong together: the question shows the
  // colleague's pair, 52.9 and -1.9.
  await centre.getByLabel('Latitude').first().fill('52.56')
  await button(centre, 'Save Update').click()
  await expect(page.getByRole('dialog')).toContainText('They changed the centre too.“52.9, -1.9”')
})

test('the visible area surrounds the core area that Support has meanwhile given a community', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/settings/1')
  await page.getByText('Hide map').click()
  await page.getByRole('slider').fill('1000')
  // A square whose western edge lies at -3, which makes the result below easy to recognise.
  const polyofficial = 'POLYGON((-3 53,-2.9 53,-2.9 53.1,-3 53.1,-3 53))'
  await actAs(page, 'support', 'PATCH', '/group', { id: 1, poly: '', polyofficial })
  await button(page, 'Save Post visibility').click()
  const stored = async () => (await actAs(page, 'support', 'GET', '/group', { id: 1 })).group.postvisibility
  // The stored outline begins at -3.01…, a little west of the square's edge at -3. So it was drawn
  // around the colleague's new area and not around the one the page had loaded.
  await expect.poll(stored).toMatch(/^POLYGON ?\(\(-3\.01/)
})

test('a link to a Facebook page that a colleague has renewed stays', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/settings/1')
  const broken = page.getByRole('listitem').filter({ hasText: 'This link has stopped working' })
  // The page has to have read the broken state before the route below starts to change the
  // answers.
  await expect(broken).toBeVisible()
  // Stands in for the colleague: the real answer is fetched and passed on with its links marked as
  // valid, while the server's data stay as they are.
  await page.route('**/api/group?*', async (route) => {
    const { group, ...answer } = await (await route.fetch()).json()
    for (const link of group.facebook) link.valid = true
    await route.fulfill({ json: { ...answer, group } })
  })
  await button(broken, 'Unlink').click()
  await expect(page.getByText('This link has been renewed meanwhile.')).toBeVisible()
  // Both links must still be there, asked of the server through actAs.
  expect((await actAs(page, 'support', 'GET', '/group', { id: 1 })).group.facebook).toHaveLength(2)
})

test("a volunteer's own changes to a configuration don't hide a colleague's, nor delay its deletion", async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/settings')
  await openConfig(page)
  const choice = page.getByLabel('Configuration', { exact: true })
  // Waits until the new name appears in the choice, so the save is finished before the next step.
  async function rename(name: string) {
    await page.getByLabel('Name', { exact: true }).fill(name)
    await button(page, 'Save Name').click()
    await expect(choice).toContainText(name)
  }
  await page.getByRole('button', { name: 'General Settings' }).click()
  await actAs(page, 'support', 'POST', '/stdmsg', { configid: 5, title: 'New', action: 'Reject' })
  // Saving reads the new message, which is out of view.
  await rename('Ideas for now')
  // The user's own save came in between, but it must not count as having seen the new message. The
  // deletion is therefore stopped.
  await confirmed(button(page, 'Delete'))
  await expect(page.getByText('The messages have changed meanwhile.')).toBeVisible()

  await readAgain(page)
  // After reading again, the user's own renaming must not look like news: the next deletion goes
  // through at the first attempt.
  await rename('Old ideas')
  await confirmed(button(page, 'Delete'))
  await expect(choice).not.toContainText('Old ideas')
})

test('the Notes page says that a note was reviewed when it has been edited', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/notes')
  const note = page.locator('[id^=note-]').first()
  // Makes sure that the word isn't there beforehand; otherwise finding it after the edit would
  // prove nothing.
  await expect(note).not.toContainText('reviewed')
  await button(note, 'Edit').click()
  await page.getByLabel('Line 1', { exact: true }).fill('Rings first.')
  await button(page.getByRole('dialog'), 'Save').click()
  await expect(note).toContainText(/Rings first\..*Created .* reviewed/)
  // The note did change while the page was open, but by the user's own hand, so it must not be
  // reported as a colleague's doing.
  await expect(note).not.toContainText('meanwhile')
})

test("a volunteer's own change is no news to them, also when its answer was lost", async ({ page }) => {
  await signIn(page, 'moderator', PRIYA)
  const role = page.getByLabel('Role')
  await page.route('**/api/memberships', loseAnswer)
  await role.selectOption('Moderator')
  await expect(page.getByText('this may have gone through')).toBeVisible()
  // The page keeps showing the chosen role although it got no answer.
  await expect(role).toHaveValue('Moderator')
  await page.unroute('**/api/memberships')
  await role.selectOption('Member')
  await expect(page.getByLabel('Saved')).toBeVisible()
  // Two changes of the role lie behind this, one of them without an answer. The removal has to go
  // through without a message, which the empty list confirms.
  await confirmed(button(page, 'Remove'))
  await expect(page.getByText('There are no members at the moment.')).toBeVisible()
})

test('what a volunteer has changed in a dialog is no news to them either', async ({ page }) => {
  // Both changes are made before signing in, so the page reads them as its starting state and has
  // no reason to report them.
  await actAs(page, 'support', 'POST', '/comment', { userid: 9, groupid: 1, user1: 'Always late.' })
  await actAs(page, 'support', 'PATCH', '/stdmsg', { id: 10, newmodstatus: 'MODERATED' })
  await signIn(page, 'moderator', PRIYA)
  await button(page, 'Edit').first().click()
  await page.getByLabel('Line 1', { exact: true }).fill('Mostly late.')
  await inDialog('Save')(page)
  await expect(page.getByText('Mostly late.')).toBeVisible()
  await button(page, 'How is it going?').click()
  await inDialog('Send and Leave')(page)
  // The letter's dialog has to be gone first, because confirmed() looks for its button in a
  // dialog.
  await expect(page.getByRole('dialog')).toBeHidden()
  await confirmed(button(page, 'Remove'))
  await expect(page.getByText('There are no members at the moment.')).toBeVisible()
})

test('somebody whom a colleague has banned is added again only after a question', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/approved/1')
  await button(page, 'Add').click()
  const dialog = page.getByRole('dialog', { name: 'Add Member' })
  await dialog.getByLabel('Email address').fill('priya@example.test')
  await dialog.getByPlaceholder('Why have you added them?').fill('You asked at the fair.')
  // The ban comes when the form is already filled in, so the page couldn't have warned of it on
  // opening.
  await actAs(page, 'backup', 'DELETE', '/memberships', { userid: 9, groupid: 1, ban: true })
  const question = page.getByRole('dialog', { name: 'Somebody has banned this member from Ashcombe Trovana' })
  // The two rounds build on each other: after Cancel the member is still just in community 2, and
  // after Confirm community 1 is added behind it. The form stays open in between, so Add can be
  // pressed again.
  for (const [answer, communities] of [
    ['Cancel', [2]],
    ['Confirm', [2, 1]],
  ] as const) {
    await button(dialog, 'Add').click()
    await button(question, answer).click()
    // Otherwise the next round could find the old question before it has closed.
    await expect(question).toBeHidden()
    const idsOf = async () =>
      (await actAs(page, 'admin', 'GET', '/user', { id: 9 })).user.memberof.map(
        ({ id }: { id: number }) => id,
      )
    await expect.poll(idsOf).toEqual(communities)
  }
})

test("a volunteer's own change of a note hides none that a colleague has made meanwhile", async ({
  page,
}) => {
  await actAs(page, 'support', 'POST', '/comment', { userid: 9, groupid: 1, user1: 'Always late.' })
  await signIn(page, 'moderator', PRIYA)
  await button(page, 'Edit').first().click()
  await page.getByLabel('Line 1', { exact: true }).fill('Mostly late.')
  // Falls between opening the note and saving it. If saving simply took the member's latest state
  // as seen, the new role would go unnoticed and the removal would go through.
  await actAs(page, ...changePriya({ role: 'Moderator' }))
  await inDialog('Save')(page)
  await expect(page.getByText('Mostly late.')).toBeVisible()
  await confirmed(button(page, 'Remove'))
  await expect(page.getByText('This member has been made a Moderator meanwhile.')).toBeVisible()
})

test('a ban that a colleague has renewed is lifted only with the next press', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/approved/1')
  await page.getByLabel('Member type').selectOption('Banned')
  const unban = button(page, 'Unban')
  await expect(unban).toBeVisible()
  const place = { userid: 14, groupid: 1 }
  await actAs(page, 'backup', 'POST', '/memberships', { ...place, action: 'Unban' })
  // The member is banned before and after, so comparing that state alone would show no difference.
  // It is a new ban, though, and lifting it has to be stopped once.
  await actAs(page, 'backup', 'DELETE', '/memberships', { ...place, ban: true })
  await confirmed(unban)
  await expect(page.getByText(/This member has been banned again .* meanwhile/)).toBeVisible()
  await readAgain(page)
  // After reading again the user knows of the new ban, so the same press now succeeds.
  await confirmed(unban)
  await expect(unban).toBeHidden()
})

test('a donation that a colleague has recorded is not recorded again without a question', async ({
  page,
}) => {
  const donation = { userid: 5, amount: 1.5, date: '2024-07-01' }
  const question = page.getByRole('dialog', { name: /^Record (this|these) donations? again/ })
  await signIn(page, 'admin', '/tendrix/giftaid')
  await actAs(page, 'admin', 'PUT', '/donations', donation)
  // Starts after the colleague's donation has been recorded, and covers both ways of entering it
  // below.
  const changes = recordChanges(page)

  await page.getByLabel('User ID').fill('5')
  await page.getByLabel('Amount').fill('1.50')
  await page.getByLabel('Date of donation').fill(donation.date)
  await button(page, 'Record external donation').click()
  // The typed “1.50” has to be recognised as the stored 1.5, and the date as 2024-07-01.
  await expect(question).toContainText('£1.50 from #5 on 1st July, 2024 may have been recorded already.')
  await button(question, 'Cancel').click()

  const header =
    'Date,Amt,"Name on Xero",ID / GA from Tendrix,email address if known,"212 Reg, 213 One off",GA?,Ref'
  // The same donation as a row of the file: the day comes first in the date, and the member's id 5
  // is in the fourth column. The name is quoted because it contains a comma.
  const row = '01/07/2024,1.50,"Green, M",GA 5,member@sandbox.test,213,Y,Gift'
  await page.getByLabel('CSV of donations').fill(`${header}\n${row}`)
  await button(page, 'Validate CSV').click()
  await button(page, 'Submit donations').click()
  // The header counts as row 1, so the single donation is row 2.
  await expect(question).toContainText('These rows are recorded already: 2.')
  await button(question, 'Cancel').click()
  expect(changes).toEqual([])
})

test('a complaint that comes while somebody marks all feedback as seen stays new', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/feedback')
  // The list has to be on the page before the complaint arrives, or the complaint would be among
  // what the user has seen.
  await expect(page.getByRole('article').first()).toBeVisible()
  const comment = 'They shouted at me.'
  await actAs(page, 'member', 'POST', '/message', {
    id: 176,
    action: 'Outcome',
    outcome: 'Taken',
    happiness: 'Unhappy',
    comment,
  })
  await button(page, 'Mark all as seen').click()
  // Marking may cover just what was on the page at the time. The complaint is found by its text
  // and must still carry “New”.
  await expect(cardOf(page, comment)).toContainText('New')
})
