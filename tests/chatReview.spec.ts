/*
 * Browser tests for the moderators' chat review queue, the chat viewer and the page on which
 * Support opens a referred chat. `queueParts` binds locators and actions to one page, so a test
 * with two people holds one set for each. Cards are drawn as the queue is scrolled, which is why
 * `press` goes through `find` first. `decide` and `writeAddress` change the server behind the
 * page's back, and the tests then check how the open queue catches up. Clocks are installed before
 * signing in, and routes before the action they affect.
 */
import type { Page, Route } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { installClock, setVisibility } from './helpers/clock'
import { gate, loseAnswer } from './helpers/requests'

const QUEUE = '/tendrix/chats/review'

/**
 * The locators are looked up afresh at each use, so the set can be made before the queue has
 * loaded. `button` only locates; `press` also scrolls to the card and opens its menu where needed.
 */
function queueParts(page: Page) {
  const dialog = page.getByRole('dialog')
  const card = (id: number) => page.locator(`#message-${id}`)
  const button = (id: number, name: string) => card(id).getByRole('button', { name, exact: true })

  /** Scrolls until the message has been loaded and drawn. */
  async function find(id: number) {
    // Without a first place, `last()` below would have nothing to scroll to.
    await page.locator('.card-place').first().waitFor()
    await expect(async () => {
      // A card that isn't there yet is approached by scrolling to the last place, which brings
      // further messages in; the next attempt looks again.
      const place = (await card(id).count()) ? card(id) : page.locator('.card-place').last()
      await place.scrollIntoViewIfNeeded()
      // The short timeouts end a failed attempt early, so that `toPass` scrolls again instead of
      // waiting in one spot.
      await expect(card(id)).toBeInViewport({ timeout: 500 })
      await expect(button(id, 'View Chat')).toBeVisible({ timeout: 500 })
    }).toPass()
    return card(id)
  }

  async function press(id: number, name: string) {
    await find(id)
    // The members' notes, further up, have a "Delete" too.
    const target = button(id, name).last()
    // `isVisible()` answers at once without waiting, which is enough here because `find` has
    // already waited for the card's buttons. An action that isn't visible is reached through
    // "More".
    if (!(await target.isVisible())) await button(id, 'More').click()
    await target.click()
  }

  // Searches inside the dialog only, since a card can have a button of the same name, such as "Add
  // Mod Message".
  const answer = (name: string) => dialog.getByRole('button', { name, exact: true }).last().click()
  return { dialog, card, button, find, press, answer }
}

/**
 * Acts as a colleague straight through the API, so the moderator's page gets no sign of it from
 * its own actions.
 */
const decide = (page: Page, id: number, action: string) =>
  actAs(page, 'backup', 'POST', '/chatmessages', { id, action })

/**
 * The address in the text is what brings the message into the queue. The returned id leads to its
 * card.
 */
async function writeAddress(page: Page) {
  const message = { roomid: 1, message: 'Write to mel@example.test' }
  return (await actAs(page, 'member', 'POST', '/chatmessages', message)).id as number
}

// Makes one test for each width; `press` copes with actions that are out of sight in either
// layout.
for (const width of [390, 1280]) {
  test(`a moderator works the chat review queue at ${width} pixels`, async ({ page, openAs }) => {
    await page.setViewportSize({ width, height: 800 })
    const fromMel = await writeAddress(page)
    await signIn(page, 'moderator', QUEUE)
    const { dialog, card, find, press, answer } = queueParts(page)
    await expect(await find(fromMel)).toContainText('This is here because: It contains an email address.')

    await press(fromMel, 'View Chat')
    await expect(dialog.getByRole('heading', { level: 2 })).toHaveText(/Mel Green\s*5\s*Priya/)
    await expect(dialog.getByText('Perfect, thank you.')).toBeInViewport()
    await answer('Close')

    await press(fromMel, 'Add Mod Message')
    await dialog.getByRole('textbox').fill('Please keep to the chat')
    // Closing keeps the draft, as reopening shows; only after sending is the box empty again.
    await answer('Close')
    await press(fromMel, 'Add Mod Message')
    await expect(dialog.getByRole('textbox')).toHaveValue('Please keep to the chat')
    await answer('Add Mod Message')
    await expect(dialog).toBeHidden()
    await press(fromMel, 'Add Mod Message')
    await expect(dialog.getByRole('textbox')).toHaveValue('')
    await answer('Close')

    await expect(card(fromMel).locator('mark')).toHaveText('mel@example.test')
    await press(fromMel, 'Remove highlighted emails')
    await expect(card(fromMel)).toContainText('Write to (email removed)')
    await press(fromMel, 'Approve - Not Spam')
    await expect(card(fromMel)).toHaveCount(0)

    await press(33000, 'View original email')
    await expect(dialog).toContainText('Re: Piano stool')
    await answer('Close')
    await press(33000, 'Delete')
    // The `s` flag lets the dot cross line breaks between the sender and the quoted text.
    await expect(dialog).toContainText(/Delete: message from .*Is the stool still available/s)
    await answer('Confirm')
    await expect(card(33000)).toHaveCount(0)

    // The member's own view shows the outcome: the moderator's note and the edited text have
    // arrived, and nothing is pending.
    const member = await openAs('member', '/chats/1')
    const messages = member.getByRole('log', { name: 'Messages', exact: true })
    await expect(messages).toContainText('Please keep to the chat')
    await expect(messages).toContainText('Write to (email removed)')
    await expect(messages).not.toContainText('Pending review')
  })
}

test('a colleague sees who holds a message, and the counts follow', async ({ page, openAs }) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  await signIn(page, 'moderator', QUEUE)
  const mine = queueParts(page)
  const counts = page.getByRole('link', { name: /^Chat Review/ })
  await expect(counts).toContainText('11')
  await mine.press(37001, 'Hold')
  await expect(mine.card(37001)).toContainText('You held this')

  const theirs = queueParts(await openAs('backup', QUEUE))
  await expect(await theirs.find(37001)).toContainText('Held by Morwenna Ash')
  // `find` has already drawn the card, so a count of zero means that the actions are withheld and
  // not that the card is late.
  await expect(theirs.card(37001).getByRole('button', { name: /Approve|Release|Hold|Spam/ })).toHaveCount(0)

  // The hold is released, and its label gone, before the approval; that takes the count from 11 to
  // 10.
  await mine.press(37001, 'Release')
  await expect(mine.card(37001)).not.toContainText('You held this')
  await mine.press(37001, 'Approve and whitelist')
  await mine.answer('Confirm')
  await expect(counts).toContainText('10')
})

test('one action runs at a time, and a message that a colleague has decided leaves', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  const { card, find, press } = queueParts(page)
  // The card must be in the page before the colleague decides, or the queue might load without it.
  await find(37001)
  await decide(page, 37001, 'Reject')
  const slow = gate()
  await page.route('**/api/chatmessages*', slow.hold)
  await press(37001, 'Approve - Not Spam')
  // Checked while the approval is still held. The footer limits the search to the message's own
  // actions.
  await expect(card(37001).locator('footer').getByRole('button', { name: 'Delete' })).toBeDisabled()
  slow.open()
  await expect(page.getByText('This message has been dealt with already.')).toBeVisible()
  await expect(card(37001)).toHaveCount(0)
})

test('a message that a colleague decides about while it is read leaves with the reason', async ({ page }) => {
  const clock = await installClock(page)
  await signIn(page, 'moderator', QUEUE)
  const { card, find } = queueParts(page)
  await find(37001)
  await decide(page, 37001, 'Reject')
  await clock.skip(12_000)
  // No action is pressed on the card: after the skipped time and a mouse movement, the page has to
  // notice the decision itself.
  await page.mouse.move(100, 400)
  await expect(card(37001)).toHaveCount(0)
  await expect(page.getByText('This message has been dealt with meanwhile.')).toBeVisible()
  // The neighbouring message is in view, so the reader keeps their place when the card goes.
  await expect(card(37000)).toBeInViewport()
})

test('new work leaves a half-written note alone, and Delete All spares new and held messages', async ({
  page,
}) => {
  const clock = await installClock(page)
  await signIn(page, 'moderator', QUEUE)
  const { dialog, card, find, press, answer } = queueParts(page)
  await press(37001, 'Add Mod Message')
  await dialog.getByRole('textbox').fill('Half a note')
  // Arrives while the dialog is open with a draft, which the next poll must not disturb.
  const arrival = await writeAddress(page)
  await clock.skip(31_000)
  const showNew = page.getByText('Show 1 new message')
  // Checks for presence only, because the dialog is still open in front of the queue.
  await expect(showNew).toBeAttached()
  await expect(dialog.getByRole('textbox')).toHaveValue('Half a note')
  await answer('Close')

  await find(3004)
  await page.getByRole('button', { name: 'Delete All' }).click()
  await answer('Confirm')
  await expect(page.locator('.card-place')).toHaveCount(2)
  // One of the two places left is this message, which the moderator holds.
  await expect(await find(31000)).toContainText('You held this')
  // The new message came after the queue was loaded, so it appears only on request, and its text
  // shows that Delete All didn't touch it.
  await showNew.click()
  await expect(card(arrival)).toContainText('Write to mel@example.test')
})

test('Delete All counts what was deleted, also without an answer, and says why the rest stays', async ({
  page,
}) => {
  await signIn(page, 'moderator', QUEUE)
  const { answer } = queueParts(page)
  // Waits for at least five places, so that requests remain after the two with a prepared outcome.
  await expect(page.locator('.card-place').nth(4)).toBeAttached()
  // Used up in order: the first deletion loses its answer, the second is refused, and once the
  // array is empty `shift()` gives undefined and requests go through. The pattern has no trailing
  // wildcard, so requests with a query string don't use up an outcome.
  const outcomes = [loseAnswer, (route: Route) => route.fulfill({ json: { ret: 2, status: 'Not now.' } })]
  await page.route('**/api/chatmessages', (route) =>
    (outcomes.shift() ?? ((other) => other.continue()))(route),
  )
  await page.getByRole('button', { name: 'Delete All' }).click()
  await answer('Confirm')
  const result = await page.getByText('messages were deleted. Not now.').innerText()
  // Takes the first two numbers in the text. With 10 messages the result must be 9 and 10: the
  // lost answer still counts as deleted, and only the refused message is missing.
  const [deleted, all] = result.match(/\d+/g)!.map(Number)
  expect(deleted).toBe(all! - 1)
})

test("all notes on a member show on each of that member's messages", async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  const { dialog, card, button, find, answer } = queueParts(page)
  for (const note of ['Writes in Ukrainian', 'Asks for fees']) {
    await button(37001, 'Add note').first().click()
    await dialog.getByRole('textbox').first().fill(note)
    await answer('Add')
    await expect(card(37001)).toContainText(note)
  }
  // This is another message from the same member. The notes may come in either order.
  await expect(await find(37000)).toContainText(
    /Writes in Ukrainian.*Asks for fees|Asks for fees.*Writes in/s,
  )
})

test('Support opens a referred chat, and a moderator is refused', async ({ page, openAs }) => {
  const clock = await installClock(page)
  await signIn(page, 'support', '/tendrix/support/refer/20')
  const { dialog, answer } = queueParts(page)
  await expect(dialog.getByRole('heading', { level: 2 })).toHaveText(
    /Mel Green\s*5\s*Ashcombe Trovana Volunteers/,
  )
  await expect(dialog).toContainText('Please say how heavy the bag is')
  // The chat's text is already showing, so the missing button isn't just late.
  await expect(dialog.getByRole('button', { name: 'Edit and Resend' })).toHaveCount(0)

  // The poll of one's own chats doesn't take the chat away.
  await Promise.all([page.waitForResponse(/api\/chatrooms\?.*count/), clock.skip(31_000)])
  // Comes after the poll's response; any earlier, the check could pass before the poll had a
  // chance to replace the chat.
  await expect(dialog).toContainText('About ten kilos')
  await answer('Close')

  await page.goto('/tendrix/support/refer/9999')
  await expect(page.getByText("Sorry, this chat can't be shown.")).toBeVisible()
  const moderator = await openAs('moderator', '/tendrix/support/refer/20')
  await expect(moderator.getByText("You don't have access to Support Tools.")).toBeVisible()
  // The refusal is on the page by now, so the absence of the chat's text is meaningful.
  await expect(moderator.getByText('About ten kilos')).toHaveCount(0)
})

test("Back closes the viewer, and one's own chats are listed again", async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  await signIn(page, 'moderator', '/tendrix')
  // Going through the link puts the queue into the history after the start page. Back must then
  // close only the viewer and leave the address on the queue.
  await page.getByRole('link', { name: /^Chat Review/ }).click()
  const { dialog, press } = queueParts(page)
  await press(37001, 'View Chat')
  await expect(dialog.getByRole('heading', { level: 2 })).toContainText('Una Petrov')

  // The wait starts together with the navigation, because a request sent before anyone listens
  // would be missed.
  await Promise.all([page.waitForRequest(/api\/chat\/rooms\?/, { timeout: 10_000 }), page.goBack()])
  await expect(dialog).toBeHidden()
  await expect(page).toHaveURL(QUEUE)
})

test('a message leaves when the answer to its approval is lost, or when a colleague decided it during a break', async ({
  page,
}) => {
  await signIn(page, 'moderator', QUEUE)
  const { card, find, press } = queueParts(page)
  await page.route('**/api/chatmessages*', async (route) => {
    // Reading the queue has to keep working; only requests that change something lose their
    // answer.
    if (route.request().method() === 'GET') return route.continue()
    await loseAnswer(route)
  })
  await press(37001, 'Approve - Not Spam')
  await expect(card(37001)).toHaveCount(0)

  await find(37000)
  // The order matters: the decision falls while the page is hidden, so becoming visible again is
  // what should make the card leave.
  await setVisibility(page, 'hidden')
  await decide(page, 37000, 'Reject')
  await setVisibility(page, 'visible')
  await expect(card(37000)).toHaveCount(0)
})

test('a name that is written from right to left does not turn round the id beside it', async ({ page }) => {
  // The name ends with the right-to-left override character, which would also reverse the text
  // after it unless the name is isolated.
  await actAs(page, 'member', 'PATCH', '/session', { displayname: 'Dana דנה\u202e' })
  const id = await writeAddress(page)
  await signIn(page, 'moderator', QUEUE)
  const card = await queueParts(page).find(id)
  const name = await card.getByText('Dana דנה', { exact: true }).first().boundingBox()
  const icon = await card.locator('bdi svg').first().boundingBox()
  // Compares with the name's right edge: a name at 100 that is 80 wide needs an icon beyond 180.
  expect(icon!.x).toBeGreaterThan(name!.x + name!.width)
  const digit = await card
    .locator('bdi')
    .first()
    .evaluate((element) => {
      // The id is in a text node, which has no box of its own, so a range around it gives its
      // position. From left to right come the name, the icon and the id.
      const range = document.createRange()
      range.selectNode(element.lastChild!)
      return range.getBoundingClientRect().x
    })
  expect(digit).toBeGreaterThan(icon!.x)
})
