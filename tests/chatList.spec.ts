/*
 * Browser tests for a member's chat list and open chats. The tests act on the page and check the
 * rows, the unread count in the menu and the dialogs. Changes from another device or person go to
 * the API through `actAs`, so the page has to find them out or be told on its next request. Routes
 * delay, refuse or precede chosen requests, and each is registered before the step whose requests
 * it has to catch.
 */
import type { Route } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { chatParts } from './helpers/chat'
import { installClock } from './helpers/clock'
import { readAgain } from './helpers/readAgain'
import { gate } from './helpers/requests'

// One long scenario in which each step starts from what the last one left, so the steps can't be
// reordered. The menu's count goes from 3 to none, to 1, and back to none once the chat is hidden.
test('a member marks chats read and unread, and hides and blocks them', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 800 })
  const listing = gate()
  // Registered before `signIn`, which opens the list. While the request is held, the menu already
  // counts 3 but the button has no chats to work on.
  await page.route('**/api/chat/rooms?*', listing.hold)
  await signIn(page, 'member', '/chats')
  const { list, rows, messages, last, button, open } = chatParts(page)
  const menu = page.getByRole('link', { name: /^Chats/ })
  await expect(menu).toHaveAccessibleName('Chats, 3 unread')
  await expect(button('Mark all read')).toBeDisabled()
  listing.open()
  await button('Mark all read').click()
  await expect(menu).toHaveAccessibleName('Chats')

  await open('Priya Nair')
  // On this narrow screen an open chat takes the place of the list.
  await expect(list).toBeHidden()
  await messages.getByText('Perfect, thank you.').click()
  await button('Mark unread').click()
  await expect(menu).toHaveAccessibleName('Chats, 1 unread')

  await test.step('Mark read shows the newest message', async () => {
    // Moves the newest message out of view first; otherwise its being in view after Mark read
    // would prove nothing.
    await messages.getByRole('article').first().scrollIntoViewIfNeeded()
    await expect(last).not.toBeInViewport()
    await button('Mark read 1').click()
    await expect(last).toBeInViewport()
    // Makes the chat unread again, so that hiding it below has a count of 1 to clear.
    await last.getByText('Perfect, thank you.').click()
    await button('Mark unread').click()
    await expect(menu).toHaveAccessibleName('Chats, 1 unread')
  })

  await button('Hide chat').click()
  await button('Confirm').click()
  await expect(page).toHaveURL('/chats')
  await expect(menu).toHaveAccessibleName('Chats')
  await open('Oscar Finch')
  await expect(page.getByText('a lot of thumbs down ratings')).toBeVisible()
  await button('Block').click()
  await button('Confirm').click()
  await expect(list).toBeVisible()
  await expect(list).not.toContainText(/Priya Nair|Oscar Finch/)

  // The count is compared with itself, so the test relies on one older chat but not on the length
  // of the list.
  const before = await rows.count()
  await button('Show older chats').click()
  await expect(rows).toHaveCount(before + 1)
  await button('Hide all chats').click()
  await button('Confirm').click()
  await expect(list).toContainText('No chats to show.')
})

test('searches run one at a time, and an emptied box drops the one that waits', async ({ page }) => {
  await signIn(page, 'member', '/chats')
  const { rows } = chatParts(page)
  const search = page.getByRole('searchbox')
  const terms: string[] = []
  // Reassigned below: the route handler reads the variable at each request, so one handler serves
  // both gates.
  let held = gate()
  await page.route(/rooms\?.*search=/, async (route) => {
    terms.push(new URL(route.request().url()).searchParams.get('search')!)
    await held.opened
    await route.continue()
  })
  await expect(page.getByRole('button', { name: 'Hide all chats' })).toBeVisible()
  // `count()` doesn't retry, so the list has to be complete before its length is kept for the
  // comparison at the end.
  await page.waitForLoadState('networkidle')
  const all = await rows.count()

  // The request for "r" is held while the other six letters are typed. Each new term replaces the
  // waiting one, so only "rhubarb" follows when the gate opens.
  await search.pressSequentially('rhubarb')
  await expect(page.getByText('Searching...')).toBeVisible()
  held.open()
  await expect(rows).toHaveText([/Priya Nair/])
  expect(terms).toEqual(['r', 'rhubarb'])

  // A new closed gate must be in place before typing, or the first search could finish before the
  // box is emptied.
  held = gate()
  await search.fill('glove')
  await search.fill('gloves')
  await search.fill('')
  held.open()
  await expect(rows).toHaveCount(all)
  // On an array, `toContain` compares whole entries, so a recorded "glove" doesn't count as
  // "gloves".
  expect(terms).not.toContain('gloves')
})

test('the open chat stays readable when hiding all chats fails half-way', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  await signIn(page, 'member', '/chats/3')
  const { last, dialog, button } = chatParts(page)
  // Only the request for chat 12 is refused; the others reach the server, which makes the failure
  // partial. The `?.` covers requests without a body.
  await page.route('**/api/chatrooms', (route) =>
    route.request().postDataJSON()?.id === 12
      ? route.fulfill({ json: { ret: 2, status: 'Not now.' } })
      : route.continue(),
  )
  await button('Hide all chats').click()
  await button('Confirm').click()
  await expect(dialog).toContainText('Not now.')
  await button('Cancel').click()
  await expect(last).toContainText('I could come at seven.')
})

test('an older chat that is read on another device is no longer unread in the open list', async ({
  page,
}) => {
  // The last message was written a week ago.
  const chat = { id: 13 }
  // With `allowback` the call leaves the chat unread, as the row shows; the same call without it,
  // further down, marks it read.
  await actAs(page, 'member', 'POST', '/chatrooms', { ...chat, allowback: true })
  const clock = await installClock(page)
  await signIn(page, 'member', '/chats')
  const row = chatParts(page).rows.filter({ hasText: 'Sam Okoro' })
  await expect(row).toContainText('unread')
  // Lets time pass before the chat is read elsewhere, so the change has to reach a list that is
  // already open.
  await clock.skip(31_000)
  await actAs(page, 'member', 'POST', '/chatrooms', chat)
  await clock.skip(31_000)
  await expect(row).not.toContainText('unread')
})

test('a chat in which somebody writes while all are being hidden stays in the list', async ({ page }) => {
  const { id } = await actAs(page, 'backup', 'PUT', '/chat/rooms', { chattype: 'User2User', userid: 5 })
  await signIn(page, 'member', '/chats')
  const { rows, button } = chatParts(page)
  await button('Hide all chats').click()
  // The message is awaited before the request goes on, so it exists by the time the server is
  // asked to hide the chat.
  const writeFirst = async (route: Route) => {
    await actAs(page, 'backup', 'POST', '/chatmessages', { roomid: id, message: 'Wait for me' })
    await route.continue()
  }
  // The word boundaries keep id 7 from matching `id=70` or `roomid=7`. With `times: 1` only the
  // first such request brings a message.
  await page.route(new RegExp(`/chatrooms\\?.*\\bid=${id}\\b`), writeFirst, { times: 1 })
  await button('Confirm').click()
  await expect(rows).toHaveText([/Wait for me/])
})

test('a chat that was read on another device is hidden at once, one with a new message only after a warning', async ({
  page,
}) => {
  const { id } = await actAs(page, 'backup', 'PUT', '/chat/rooms', { chattype: 'User2User', userid: 5 })
  const write = (message: string) => actAs(page, 'backup', 'POST', '/chatmessages', { roomid: id, message })
  const read = () => actAs(page, 'member', 'POST', '/chatrooms', { id })
  await write('Are you there?')
  await signIn(page, 'member', `/chats/${id}`)
  const { dialog, button, list } = chatParts(page)

  await button('Hide chat').click()
  // Written while the dialog is open, so the first Confirm is answered with a warning instead of
  // hiding the chat.
  await write('Wait for me')
  await button('Confirm').click()
  await expect(dialog).toContainText('The messages have changed meanwhile.')
  await read()
  await readAgain(page)
  await button('Confirm').click()
  await expect(list).toBeVisible()
  await expect(list).not.toContainText('Wait for me')

  await write('Hello again')
  await page.goto(`/chats/${id}`)
  await button('Hide chat').click()
  // This time the chat is only read elsewhere and nothing new is written, so a single Confirm is
  // enough.
  await read()
  await button('Confirm').click()
  await expect(list).toBeVisible()
  await expect(list).not.toContainText('Hello again')
})
