/*
 * Checks that buttons and fields can be read and reached on tablets, phones and a laptop. A table
 * of pages gives one test per row: it signs in, may open a menu or dialog, waits for a named
 * button and passes the page to layoutFaults, where an empty list means a pass. Further tests look
 * at single fields and buttons on a low screen, and at a chat window that stays open while its
 * user goes from page to page.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test, type SignIn } from './helpers/app'
import { button } from './helpers/buttons'
import { layoutFaults } from './helpers/layoutFaults'

/**
 * Pairs four sizes with two text sizes, which makes eight screens: [768, 1024] gives 768 by 1024
 * at text 100 and again at 160.
 */
const TABLETS_AND_PHONES = [
  [768, 1024],
  [1024, 768],
  [844, 390],
  [390, 844],
].flatMap(([width, height]) => [100, 160].map((text) => ({ width: width!, height: height!, text })))

/** Opens something that lies over the page, and tells what. */
type Open = (page: Page) => Promise<string>

/**
 * The returned selector names what has been opened. The table's test passes it on to layoutFaults,
 * so it has to match the part that the click brings up.
 */
const more: Open = async (page) => {
  await button(page.getByRole('main'), 'More').first().click()
  return '.action-bar'
}
const rejection: Open = async (page) => {
  await button(page.getByRole('main'), 'Reject').first().click()
  return '.modal.show'
}
const menu: Open = async (page) => {
  await page.getByRole('button', { name: /^Menu/ }).click()
  return 'header'
}

/**
 * The third entry is the button to wait for before the layout is measured. It is also part of the
 * test's title, which keeps rows with the same path apart, as Playwright refuses two tests with
 * one title in a file.
 */
const PAGES: [who: SignIn, path: string, shows: string, open?: Open][] = [
  ['member', '/browse', 'See details and reply'],
  ['member', '/browse', 'Refresh', menu],
  ['member', '/message/144', 'Send reply'],
  ['member', '/give', 'Add photos'],
  ['member', '/myposts', 'Mark as TAKEN'],
  ['member', '/chats/1', 'Send'],
  ['member', '/chitchat', 'Post it!'],
  ['member', '/settings', 'Upload photo'],
  ['moderator', '/tendrix/messages/pending', 'Approve'],
  ['moderator', '/tendrix/messages/pending', 'Hold', more],
  ['moderator', '/tendrix/messages/pending', 'Send and Reject', rejection],
  ['moderator', '/tendrix/members/approved/1', 'Ban'],
  ['moderator', '/tendrix/members/review', 'Ignore'],
  ['moderator', '/tendrix/chats/20', 'Send'],
  ['moderator', '/tendrix/chats/review', 'Approve - Not Spam'],
  ['moderator', '/tendrix/settings/1', 'Upload photo'],
]

for (const [who, path, shows, open] of PAGES) {
  test(`every button of ${path} with "${shows}" can be read and pressed on each screen`, async ({ page }) => {
    await signIn(page, who, path)
    // Opening comes before the wait, so a row can name a button that shows up only then. Without
    // an opener, within stays undefined.
    const within = await open?.(page)
    await expect(page.getByRole('button', { name: shows }).first()).toBeVisible()
    expect(await layoutFaults(page, TABLETS_AND_PHONES, within)).toEqual([])
  })
}

/** Opens a page on a phone that is held sideways, with large text. */
async function openOnLowScreen(page: Page, who: SignIn, path: string) {
  await page.setViewportSize({ width: 844, height: 390 })
  await signIn(page, who, path)
  // The style sits on the loaded document and a new load would drop it, so it is set after the
  // sign-in.
  await page.evaluate(() => (document.documentElement.style.fontSize = '160%'))
}

test('a chat shows its text field on a low screen', async ({ page }) => {
  await openOnLowScreen(page, 'member', '/chats/1')
  // A ratio of 1 asks for the whole field. Without it, a visible edge would do.
  await expect(page.getByLabel('Chat message')).toBeInViewport({ ratio: 1 })
})

test('a chat keeps its actions and its buttons in place on a low screen, also while somebody types', async ({
  page,
}) => {
  await openOnLowScreen(page, 'member', '/chats/3')
  await expect(page.getByRole('button', { name: 'Address' })).toBeVisible()
  await page.getByLabel('Chat message').focus()
  // The focus stands for somebody who types. Playwright clicks a button only where nothing covers
  // it, so a covered one fails here.
  await page.getByRole('button', { name: /time$/ }).first().click()
  await expect(page.getByRole('dialog', { name: /handover/ })).toBeVisible()
})

test('the form to log in shows its first field on a low screen', async ({ page }) => {
  await page.setViewportSize({ width: 844, height: 390 })
  await page.goto('/give')
  await button(page, 'Log in or Register').click()
  await button(page, 'Already a trovanar? Log in').click()
  await expect(page.getByLabel('Email address')).toBeInViewport({ ratio: 1 })
})

test("a post's standard messages can be pressed on a low screen", async ({ page }) => {
  await openOnLowScreen(page, 'moderator', '/tendrix/messages/pending')
  // Used for its click alone; the selector it returns is not needed.
  await more(page)
  await button(page.getByRole('main'), 'Welcome').first().click()
  await expect(button(page.getByRole('dialog'), 'Send and Approve')).toBeVisible()
})

const LAPTOP = { width: 1280, height: 800, text: 100 }

for (const [who, path, opener, others] of [
  ['member', '/profile/9', 'Message', ['Settings', 'My Posts', 'Give', 'Chats']],
  ['moderator', '/tendrix/members/approved/1', 'Chat', ['Pending', 'Chat Review', 'Chats']],
] as const) {
  test(`a chat that a ${who} opens covers no button of any page`, async ({ page }) => {
    await page.setViewportSize(LAPTOP)
    await signIn(page, who, path)
    await button(page.getByRole('main'), opener).first().click()
    const hide = button(page, 'Hide chat window')
    // Each round measures the page that is open and then moves on, so the last page is left for
    // the check after the loop. A member has the profile, Settings, My Posts and Give measured
    // inside it, and Chats after it.
    for (const other of others) {
      await expect(hide).toBeVisible()
      expect(await layoutFaults(page, [LAPTOP])).toEqual([])
      // The name must end or go on with a space or comma, so "Chats, 2" would match but "Chatset"
      // would not.
      await page
        .getByRole('link', { name: new RegExp(`^${other}( |,|$)`) })
        .first()
        .click()
      await expect(page.getByRole('main').getByRole('button').first()).toBeVisible()
    }
    expect(await layoutFaults(page, [LAPTOP])).toEqual([])

    // A tablet has no room for it, so the chat opens on its own page there.
    await page.setViewportSize({ width: 1024, height: 768 })
    await expect(hide).toBeHidden()
    await page.goto(path)
    await button(page.getByRole('main'), opener).first().click()
    // The pattern is tied to the end alone, so it fits the chat pages of members and those under
    // /tendrix.
    await expect(page).toHaveURL(/\/chats\/\d+$/)
  })
}
