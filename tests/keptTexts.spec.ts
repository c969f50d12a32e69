/*
 * Checks that text typed into a form outlives the app and vanishes when it should. The tests type,
 * wait until the text is in the saved state, close the page and open another in the same browser
 * context, which shares the storage. The table of forms drives one common round: type, restart,
 * find the text, send, restart, and find the field as it was at first. The tests after it cover
 * what ends the keeping or limits it, such as a cancel, another member, a day gone by or a
 * sign-out.
 */
import type { Page } from '@playwright/test'
import { actAs, expect, signIn, signInThroughDialog, test, type SignIn } from './helpers/app'
import { followLink } from './helpers/followLink'
import { expectSaved, savedState } from './helpers/savedState'

// Saved texts outlive a page, so a context shared between tests could carry them from one test
// into the next.
test.use({ reuseContext: false })

const TEXT = 'Half a thought'

/**
 * One row of FORMS. The names must match a label, placeholder, button or tab exactly, since field
 * and press look them up that way.
 */
interface Form {
  who: SignIn
  path: string
  /** The buttons and tabs that open it. */
  press?: string[]
  /** The label or placeholder of each field that the device keeps. */
  kept: string[]
  /** What else must be filled in or chosen before it can be sent. */
  others?: Record<string, string>
  /**
   * The name of the button that sends it, or 'Enter' where that key is pressed in the first kept
   * field instead.
   */
  send: string
}

/**
 * Shared by the event and the opportunity, which both ask for a community and a place.
 */
const EVENT = { 'For which community?': 'Ashcombe Trovana', 'Where is it?': 'The hall' }

const FORMS: Record<string, Form> = {
  'a letter to a member': {
    who: 'moderator',
    path: '/tendrix/members/approved/search/1/9',
    press: ['Mail'],
    kept: ['Message:'],
    others: { 'Subject:': 'Hello' },
    send: 'Send and Leave',
  },
  'a letter about a post': {
    who: 'moderator',
    path: '/tendrix/message/101',
    press: ['More', 'Which size?'],
    kept: ['Message:'],
    send: 'Send and Leave',
  },
  'a new event': {
    who: 'member',
    path: '/communityevents',
    press: ['Add an event'],
    kept: ['What is it?'],
    others: {
      ...EVENT,
      "What's the event's name?": 'Apple day',
      'Starts at:': '2040-05-06',
      'Ends at:': '2040-05-06',
    },
    send: 'Add Event',
  },
  'a new opportunity': {
    who: 'member',
    path: '/volunteerings',
    press: ['Add an opportunity'],
    kept: ['What is it?', 'Time commitment:'],
    others: { ...EVENT, "What's the opportunity?": 'Sew bags' },
    send: 'Add Opportunity',
  },
  'a newsfeed post': {
    who: 'member',
    path: '/chitchat',
    kept: ["What's going on in your world?"],
    send: 'Post it!',
  },
  'a comment': { who: 'member', path: '/chitchat/2', kept: ['Comment'], send: 'Enter' },
  'a mail to a community': {
    who: 'moderator',
    path: '/tendrix/admins',
    press: ['Create'],
    kept: ['Body of ADMIN:'],
    others: { Community: 'Ashcombe Trovana', 'Subject of ADMIN:': 'Swap day' },
    send: 'Send to Pending ADMINs',
  },
  'a mail to the volunteers of a community': {
    who: 'support',
    path: '/tendrix/support',
    press: ['Contact Group'],
    kept: ['Text version'],
    others: { 'From:': 'support@...', 'To:': 'Birchley Trovana', Subject: 'Hello' },
    send: 'Send',
  },
  'a story': {
    who: 'member',
    path: '/stories',
    press: ['Tell us your story!'],
    kept: ['Ok, now tell us why you trovana!'],
    others: { 'First, please could we have a quick summary?': 'A bike' },
    send: 'Add Your Story',
  },
}

/**
 * Accepts a label or a placeholder, and takes the first match that can be seen, so hidden fields
 * of the same name are passed over.
 */
const field = (page: Page, name: string) =>
  page
    .getByLabel(name, { exact: true })
    .or(page.getByPlaceholder(name, { exact: true }))
    .locator('visible=true')
    .first()

/**
 * Waits for each click before the next, so one name may open what holds the following one:
 * 'Cancel', 'Mail' closes a dialog and opens it again.
 */
async function press(page: Page, ...names: string[]) {
  for (const name of names)
    await page
      .getByRole('button', { name, exact: true })
      .or(page.getByRole('tab', { name, exact: true }))
      .first()
      .click()
}

async function fillIn(page: Page, texts: Record<string, string>) {
  for (const [name, text] of Object.entries(texts)) {
    const box = field(page, name)
    // fill() refuses a select element, so the element is asked what it is before a way to set it
    // is chosen.
    const isList = await box.evaluate(({ localName }) => localName === 'select')
    await (isList ? box.selectOption({ label: text }) : box.fill(text))
  }
}

/** Ends the app as a phone does, and opens another address in a new one. */
async function restart(page: Page, path: string, ...buttons: string[]) {
  // No beforeunload handler runs, so the text must have been saved before this. The context stays
  // open, and with it the storage and the sign-in. The old page can't be used afterwards, so
  // callers go on with the one returned.
  await page.close({ runBeforeUnload: false })
  const next = await page.context().newPage()
  await next.goto(path)
  await press(next, ...buttons)
  return next
}

for (const [name, { who, path, press: buttons = [], kept, others = {}, send }] of Object.entries(FORMS)) {
  test(`${name} is there again after the app was ended, until it is sent`, async ({ page }) => {
    await signIn(page, who, path)
    await press(page, ...buttons)
    // A form may begin with a text of its own, and it has to show that again once the letter or
    // post was sent.
    const before = await field(page, kept[0]!).inputValue()
    // The label in front of TEXT makes the contents differ, so two kept fields that were swapped
    // would be noticed.
    for (const label of kept) await field(page, label).fill(`${label}\n${TEXT}`)
    // Splitting gives one part more than TEXT occurs. For the opportunity, with its two kept
    // fields, the saved state must give 3 parts, and 3 - 1 = 2.
    await expect.poll(async () => (await savedState(page)).split(TEXT).length - 1).toBe(kept.length)

    const second = await restart(page, path, ...buttons)
    for (const label of kept) await expect(field(second, label)).toHaveValue(`${label}\n${TEXT}`)
    await fillIn(second, others)
    if (send === 'Enter') await field(second, kept[0]!).press('Enter')
    else await press(second, send)
    // Waits until no such entry is left, since closing the page earlier could cut the removal
    // short.
    await expect.poll(() => savedState(second)).not.toContain('/typed-')

    const third = await restart(second, path, ...buttons)
    await expect(field(third, kept[0]!)).toHaveValue(before)
  })
}

const LETTERS = '/tendrix/members/approved/search/1/'

test('a letter comes back for its member only, and no more once it was cancelled', async ({ page }) => {
  await signIn(page, 'moderator', `${LETTERS}9`)
  await press(page, 'Mail')
  await field(page, 'Message:').fill(TEXT)
  // It is still there when the dialog opens again.
  await press(page, 'Cancel', 'Mail')
  await expectSaved(page, TEXT)

  // The number at the end of the address is the member. Number 17 must not be offered the letter,
  // and opening that dialog must not wipe what is kept for number 9, which is read next.
  const other = await restart(page, `${LETTERS}17`, 'Mail')
  await expect(field(other, 'Message:')).toHaveValue('')
  const same = await restart(other, `${LETTERS}9`, 'Mail')
  await expect(field(same, 'Message:')).toHaveValue(TEXT)
  // Cancel takes the text off the device. Above, the open page still had it after Cancel and Mail,
  // but after a restart nothing is left to bring back.
  await press(same, 'Cancel')
  await expect.poll(() => savedState(same)).not.toContain(TEXT)
  const last = await restart(same, `${LETTERS}9`, 'Mail')
  await expect(field(last, 'Message:')).toHaveValue('')
})

test('a letter comes back though its post has changed meanwhile, and an edit is not kept', async ({
  page,
}) => {
  const post = '/tendrix/message/101'
  await signIn(page, 'moderator', post)
  await press(page, 'More', 'Tidy up')
  await field(page, 'Message:').fill('An edit')
  await press(page, 'Cancel', 'Reject')
  await field(page, 'Message:').fill(TEXT)
  await expectSaved(page, TEXT)
  // Looked at only after the later TEXT has been saved, by which time an edit that was kept would
  // be there as well.
  expect(await savedState(page)).not.toContain('An edit')

  // Another account changes the text of the post, so a letter that was tied to the exact content
  // of its post would be lost here.
  await actAs(page, 'backup', 'PATCH', '/message', { id: 101, textbody: 'Sold in parts' })
  const next = await restart(page, post, 'Reject')
  await expect(field(next, 'Message:')).toHaveValue(TEXT)
})

test('a post that has come back stays with its page, and is not there twice', async ({ page }) => {
  await signIn(page, 'member', '/chitchat')
  const box = "What's going on in your world?"
  await field(page, box).fill(TEXT)
  await expectSaved(page, TEXT)
  const next = await restart(page, '/chitchat')
  await expect(field(next, box)).toHaveValue(TEXT)
  // Makes a second visit to the same address. The history is then chitchat, about, chitchat, and
  // two steps back lead to the first visit, where the text had come back. Once it was posted from
  // the second visit, it must be gone from the first too.
  await followLink(next, '/about')
  await followLink(next, '/chitchat')
  await press(next, 'Post it!')
  await expect(field(next, box)).toHaveValue('')
  await next.goBack()
  await next.goBack()
  await expect(field(next, box)).toHaveValue('')
})

test('a text is dropped after a day', async ({ page, context }) => {
  await signIn(page, 'member', '/chitchat/2')
  await field(page, 'Comment').fill(TEXT)
  await expectSaved(page, TEXT)
  await page.close({ runBeforeUnload: false })
  const later = await context.newPage()
  // 25 hours, one more than the day for which a text is kept. The clock is set before the page is
  // opened, so the app already starts in the later time.
  await later.clock.install({ time: Date.now() + 25 * 60 * 60 * 1000 })
  await later.goto('/chitchat/2')
  await expect(field(later, 'Comment')).toHaveValue('')
  // An empty field alone could mean that the text is merely not shown, so the device is checked
  // too.
  await expect.poll(() => savedState(later)).not.toContain(TEXT)
})

test("the formatted version of a mail to a community's volunteers is there again too", async ({ page }) => {
  await signIn(page, 'support', '/tendrix/support')
  await press(page, 'Contact Group')
  // The editor is the body of an iframe and has no value, so it gets its text by key presses and
  // is read with toHaveText.
  const editor = (at: Page) => at.frameLocator('.rich-text iframe').locator('body')
  await editor(page).pressSequentially(TEXT)
  await expectSaved(page, TEXT)
  const next = await restart(page, '/tendrix/support', 'Contact Group')
  await expect(editor(next)).toHaveText(TEXT)
})

test("a visitor's post is there again after the app was ended, and gone after a sign-out", async ({
  page,
}) => {
  await page.goto('/give')
  await field(page, 'What is it?').fill('Kettle')
  await field(page, 'Please give a few details:').fill(TEXT)
  await press(page, 'Next')
  await field(page, 'Type postcode').fill('SB1 1AA')
  await expect(field(page, 'Community')).toBeVisible()
  // The postcode is typed last, so waiting for it gives the whole post time to reach the device
  // before the restart.
  await expectSaved(page, 'SB1 1AA')

  const next = await restart(page, '/give')
  await expect(field(next, 'What is it?')).toHaveValue('Kettle')
  await expect(field(next, 'Please give a few details:')).toHaveValue(TEXT)
  await press(next, 'Next')
  await expect(field(next, 'Type postcode')).toHaveValue('SB1 1AA')

  await press(next, 'Log in or Register')
  // Signing in must not cost the visitor their post. Only the sign-out below may remove it.
  await signInThroughDialog(next, 'member', '/give/whereami')
  await expect(field(next, 'Type postcode')).toHaveValue('SB1 1AA')
  await next.getByRole('button', { name: 'Menu' }).click()
  await next.getByText('Logout').click()
  await expect(next.getByRole('button', { name: 'Log in' })).toBeVisible()
  // One alternative for each of the typed texts: the item, its details and the postcode.
  await expect.poll(() => savedState(next)).not.toMatch(/Kettle|a thought|SB1/)
  const last = await restart(next, '/give')
  await expect(field(last, 'What is it?')).toHaveValue('')
})

test('the next person on a shared computer finds nothing of it', async ({ page }) => {
  const story = 'Ok, now tell us why you trovana!'
  await signIn(page, 'member', '/chitchat')
  await field(page, "What's going on in your world?").fill(TEXT)
  await followLink(page, '/stories')
  await press(page, 'Tell us your story!')
  await field(page, story).fill('My own story')
  await expectSaved(page, 'My own story')

  const again = await restart(page, '/about')
  // TEXT was typed on a page that was left before the restart. Finding it here shows that the
  // sign-out has more than the last form to clear.
  expect(await savedState(again)).toContain(TEXT)
  await again.getByRole('button', { name: 'Menu' }).click()
  await again.getByText('Logout').click()
  await expect(again.getByRole('button', { name: 'Log in' })).toBeVisible()
  await expect.poll(() => savedState(again)).not.toMatch(/a thought|My own story/)
  // The newcomer signs in without a restart, so nothing may linger in the memory of the running
  // app either.
  await signInThroughDialog(again, 'newcomer', '/chitchat')
  await expect(field(again, "What's going on in your world?")).toHaveValue('')
  await followLink(again, '/stories')
  await press(again, 'Tell us your story!')
  await expect(field(again, story)).toHaveValue('')
})
