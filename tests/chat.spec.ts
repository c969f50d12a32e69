/*
 * Drives chats between members, and between members and volunteers, through slow lines, refusals,
 * lost answers and restarts, and checks that each message arrives once, in its place, with nothing
 * typed lost. `chatParts` supplies the locators for the list, its last message, the box and the
 * dialog. Routes break or delay the page's requests: a `gate` holds them until the test opens it,
 * `crash` makes them fail, and `loseAnswer` spoils the answer to a message that still arrives.
 * They must be in place before the press that they are meant for. What the page shows is compared
 * in several tests with what `actAs` reads from the server, where the newest message comes first.
 */
import { actAs, expect, signIn, test } from './helpers/app'
import { confirmDialog } from './helpers/buttons'
import { chatParts } from './helpers/chat'
import { installClock } from './helpers/clock'
import { followLink } from './helpers/followLink'
import { bottomOf, openKeyboard } from './helpers/keyboard'
import { moveMarker } from './helpers/marker'
import { crash, gate, loseAnswer } from './helpers/requests'
import { expectSaved } from './helpers/savedState'

for (const width of [390, 1280]) {
  test(`a member reads a chat and sends text, a photo and an address at ${width} pixels`, async ({
    page,
  }) => {
    await page.setViewportSize({ width, height: 800 })
    await signIn(page, 'member', '/chats/1')
    const { messages, last, box, dialog, button } = chatParts(page)
    await expect(messages.getByText('Perfect, thank you.')).toBeInViewport()

    await test.step('older messages come in without a jump', async () => {
      const first = messages.getByText('runner beans')
      // `count()` does not wait, so each round that has not yet brought in the old message scrolls
      // up once more.
      while (!(await first.count())) {
        const moved = await messages.evaluate(async (box) => {
          // The list counts its scroll position from the newest message at 0 down to negative
          // numbers. This value lies beyond the other end, and the browser stops at the oldest
          // message.
          box.scrollTop = -box.scrollHeight
          // Measures the second entry, as the first one may be drawn anew when earlier messages by
          // the same person join it.
          const top = box.querySelectorAll('article')[1]!
          const before = top.getBoundingClientRect().top
          await new Promise((resolve) => {
            // The observer is set up before the check that follows it. If the old message is
            // already there, no further change may come, and the check ends the wait instead.
            new MutationObserver(resolve).observe(box, { childList: true, subtree: true })
            if (box.textContent.includes('runner beans')) resolve(undefined)
          })
          return Math.abs(top.getBoundingClientRect().top - before)
        })
        // How far the entry has moved on the screen while older ones were added above it. Less
        // than two pixels allows for rounding.
        expect(moved).toBeLessThan(2)
      }
      await first.scrollIntoViewIfNeeded()
      await expect(last).not.toBeInViewport()
    })

    await box.fill('See you 👍')
    // Moves the caret to the front, so Shift+Enter puts a line break before the text instead of
    // sending it. Enter alone then sends.
    await box.press('Home')
    await box.press('Shift+Enter')
    await expect(box).toHaveValue('\nSee you 👍')
    await box.press('Enter')
    await expect(last).toContainText('See you 👍')
    await expect(last).toBeInViewport()
    await expect(box).toHaveValue('')

    await button('Photo').click()
    await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
    await expect(last.getByRole('button', { name: 'Enlarge photo' })).toBeVisible()

    await button('Address').click()
    await button('Add a new address').click()
    // Part of a postcode brings up suggestions, of which the full one is then picked.
    await dialog.getByRole('combobox', { name: 'Choose a postcode:' }).fill('SB1 2')
    await dialog.getByRole('option', { name: 'SB1 2BB', exact: true }).click()
    await dialog.getByLabel('Choose an address:').selectOption({ label: '9 Station Road, Ashcombe, SB1 2BB' })
    await button('Add').click()
    await expect(dialog.getByLabel('Directions')).toHaveValue('')
    await dialog.getByLabel('Directions').fill('Round the back')
    await button('Send this Address').click()
    // The `s` flag lets the dot cross line breaks, as the address and the directions may stand on
    // separate lines.
    await expect(last).toContainText(/You sent an address:\s*9 Station Road.*Round the back/s)
    // The link must carry latitude and then longitude. In the reverse order the pattern would not
    // match.
    await expect(last.getByRole('link', { name: 'View in Google Maps' })).toHaveAttribute(
      'href',
      /q=52\.\d+,-1/,
    )
    await expect(box).toBeInViewport()
  })
}

test("the send box stays above a phone's keyboard", async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 800 })
  await signIn(page, 'member', '/chats/1')
  const { box, last } = chatParts(page)
  await box.focus()
  // Leaves the upper 400 of 800 pixels, and both the box and the last message must end above that
  // line. The first check polls until the layout has followed; the second can then measure once.
  await openKeyboard(page, 400)
  await expect.poll(() => bottomOf(box)).toBeLessThan(400)
  expect(await bottomOf(last)).toBeLessThan(400)
})

test('a message is neither lost nor sent twice', async ({ page }) => {
  await signIn(page, 'member', '/chats/12')
  const { messages, box, open } = chatParts(page)
  const send = page.getByRole('button', { name: /^Send/ })

  await test.step('a refused text stays, and each chat has its own draft', async () => {
    // With `times: 1` the route is gone after one refusal, so the next press reaches the server.
    await page.route(
      '**/api/chatmessages',
      (route) => route.fulfill({ json: { ret: 4, status: 'Not now.' } }),
      { times: 1 },
    )
    await box.fill('First')
    await send.click()
    await expect(page.getByRole('alert')).toHaveText('Not now.')
    await open('Maya Ellis')
    // The other chat starts empty, although "First" was left unsent in this one. Coming back finds
    // it again.
    await expect(box).toHaveValue('')
    await open('Pat Riley')
    await expect(box).toHaveValue('First')
  })

  await test.step('a second press sends nothing, and what is typed meanwhile stays', async () => {
    const held = gate()
    await page.route('**/api/chatmessages', held.hold, { times: 1 })
    // The first press is held at the gate while the second one lands. The box is emptied without
    // waiting for the answer, so the next text can be typed.
    await send.dblclick()
    await expect(box).toHaveValue('')
    await box.fill('Second')
    held.open()
    await expect(messages).toContainText('First')
    // The answer to "First" must not clear the box, which holds another text by now.
    await expect(box).toHaveValue('Second')
  })

  await test.step('after a lost answer, another try finds that the message had arrived', async () => {
    await page.route('**/api/chatmessages', loseAnswer, { times: 1 })
    // Reading the chat fails as well, so the page can't find out whether the message arrived and
    // has to say that it is unsure.
    await page.route('**/rooms/12/messages*', crash)
    await send.click()
    await expect(page.getByRole('alert')).toContainText('may have gone through')
    await page.unroute('**/rooms/12/messages*')
    // With reading restored, this press finds "Second" already in the chat and empties the box.
    // The list from the server below shows it once.
    await send.click()
    await expect(box).toHaveValue('')
    await expect(messages).toContainText('Second')
  })

  const { chatmessages } = await actAs(page, 'member', 'GET', '/chat/rooms/12/messages')
  // A second copy of either text would push the older message out of the third place.
  expect(chatmessages.slice(0, 3)).toMatchObject([
    { message: 'Second' },
    { message: 'First' },
    { message: 'Always. When may I come?' },
  ])
})

test('messages that somebody sends in a row on a slow line arrive once and whole', async ({ page }) => {
  await signIn(page, 'member', '/chats/12')
  const { messages, last, box } = chatParts(page)
  // Composing text and raw key codes need the browser's own protocol, which Playwright offers for
  // Chromium alone.
  const keyboard = await page.context().newCDPSession(page)
  /** Types a word letter by letter, as a phone's keyboard does until the space. */
  async function compose(word: string, from = 1) {
    for (let end = from; end <= word.length; end++) {
      // `compose('goodb')` sends g, go, goo, good and goodb, each replacing the one before.
      // `compose('goodbye', 6)` later goes on with goodby and goodbye.
      const text = word.slice(0, end)
      await keyboard.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end })
    }
  }

  await test.step("an input method's Enter sends nothing", async () => {
    await box.fill('I could come')
    // 229 is the key code that browsers report for a key while an input method is handling it.
    // Such an Enter accepts a suggestion and is not meant to send.
    const enter = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 229 }
    await keyboard.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...enter })
    await keyboard.send('Input.dispatchKeyEvent', { type: 'keyUp', ...enter })
    await expect(box).toHaveValue('I could come')
  })

  const slow = gate()
  // No `times` here: the gate holds whatever is sent until it opens.
  await page.route('**/api/chatmessages', slow.hold)
  await box.press('Enter')
  // Each text is typed while the ones before it are still on their way. The box has to be empty
  // first, or `fill` would overwrite a text that had not been taken over yet.
  for (const text of ['on Friday', 'after six']) {
    await expect(box).toHaveValue('')
    await box.fill(text)
    await box.press('Enter')
  }
  await expect(box).toHaveValue('')
  const newest = messages.getByRole('article').last()
  // The three texts stand in one entry, in the order of writing, with a single mark that they are
  // being sent.
  await expect(newest).toHaveText(/^You:\s*I could come\s*on Friday\s*after six\s*Sending\.\.\.$/)
  await expect(newest).toBeInViewport({ ratio: 1 })
  await compose('goodb')
  // The gate opens in the middle of a word, and the messages arrive before the word is finished.
  // If that replaced or refilled the text box, the composition would break off and "goodbye" would
  // not come out whole.
  slow.open()
  await expect(last).toContainText('after six')
  await compose('goodbye', 6)
  await expect(box).toHaveValue('goodbye')

  await expect(messages.getByText('I could come')).toHaveCount(1)
  await expect(messages.getByText('Sending...')).toHaveCount(0)
  const { chatmessages } = await actAs(page, 'member', 'GET', '/chat/rooms/12/messages')
  // Newest first, so the texts reached the server in the order in which they were written, and
  // each of them once.
  expect(chatmessages.slice(0, 4)).toMatchObject([
    { message: 'after six' },
    { message: 'on Friday' },
    { message: 'I could come' },
    { message: 'Always. When may I come?' },
  ])
})

test('what somebody reads further up stays in place when their text arrives', async ({ page }) => {
  await signIn(page, 'member', '/chats/1')
  const { messages, last, box } = chatParts(page)
  // Sent and delivered first, so that the next text has one of the same person to join.
  await box.fill('Is six too early?')
  await box.press('Enter')
  await expect(last).toContainText('Is six too early?')

  // As on an iPhone.
  await messages.evaluate((list) => (list.style.overflowAnchor = 'none'))
  const slow = gate()
  await page.route('**/api/chatmessages', slow.hold)
  await box.fill('I could come later')
  await box.press('Enter')
  await expect(messages.getByText('Sending...')).toBeInViewport()
  // The wheel acts on whatever lies under the pointer, so the pointer goes to the list first.
  await messages.hover()
  await page.mouse.wheel(0, -300)
  // From 0 at the newest message, 300 pixels up is -300. Polls because the wheel call returns
  // before the scrolling has been carried out.
  await expect.poll(() => messages.evaluate((list) => list.scrollTop)).toBe(-300)
  const read = messages.getByText('That is where it will stand.')
  await expect(read).toBeInViewport()
  const place = async () => (await read.boundingBox())!.y
  const before = await place()
  slow.open()
  // It joins the text before it, so the list has one entry less.
  await expect(last).toContainText('I could come later')
  await expect(messages.getByText('Sending...')).toHaveCount(0)
  // The browser's own scroll anchoring is switched off above, so it is the page that has to make
  // up for the entry that vanished. Measured once "Sending..." has gone, as the move would happen
  // with that change.
  expect(Math.abs((await place()) - before)).toBeLessThan(2)
})

test('a text shows once while its answer is late, though the chat has been read meanwhile', async ({
  page,
}) => {
  await installClock(page)
  await signIn(page, 'member', '/chats/12')
  const { messages, last, box } = chatParts(page)
  await expect(last).toContainText('Always.')
  const answer = gate()
  await page.route('**/api/chatmessages', async (route) => {
    // The request goes through to the server at once, and just the answer waits for the gate. The
    // message thus exists there while the page still takes it to be on its way.
    const response = await route.fetch()
    await answer.opened
    await route.fulfill({ response })
  })
  await box.fill('On my way')
  await box.press('Enter')
  await expect(messages.getByText('Sending...')).toBeVisible()
  // Ten seconds on, the page reads the chat again and meets its own message. The copy marked
  // "Sending..." has to give way to it, or the text would show twice.
  await page.clock.fastForward(10_000)
  await expect(last).toContainText('On my way')
  await expect(messages.getByText('On my way')).toHaveCount(1)
  await expect(messages.getByText('Sending...')).toHaveCount(0)
  answer.open()
  // Waits until the late answer has been dealt with, since that is the other moment at which a
  // second copy could appear.
  await expect(page.getByRole('button', { name: 'Send', exact: true })).toHaveAttribute('aria-busy', 'false')
  await expect(messages.getByText('On my way')).toHaveCount(1)
})

test('blanks alone are not sent, and a failure after somebody has left names the chat', async ({ page }) => {
  await signIn(page, 'member', '/chats/12')
  const { messages, box, open } = chatParts(page)
  const sent: unknown[] = []
  const refusal = gate()
  await page.route('**/api/chatmessages', async (route) => {
    // Records each text that leaves the browser, including any that the page should have kept
    // back.
    sent.push(route.request().postDataJSON().message)
    await refusal.opened
    await route.fulfill({ json: { ret: 4, status: 'Not now.' } })
  })
  // Typed key by key and followed by Enter. Had the blanks been sent, they would be first in
  // `sent`.
  await box.pressSequentially('  ')
  await box.press('Enter')
  await box.fill('On my way')
  await box.press('Enter')
  await expect(messages.getByText('Sending...')).toBeVisible()
  // Leaves the chat while its message is still at the gate, so the refusal arrives where its text
  // box is no longer on the screen.
  await open('Maya Ellis')
  refusal.open()
  // The notice has to say which chat it means, as another one is open.
  await expect(page.getByText('"Pat Riley": Not now.')).toBeVisible()
  expect(sent).toEqual(['On my way'])
  await open('Pat Riley')
  // The refused text is back in the box of its own chat, not in the one that was open when it
  // failed.
  await expect(box).toHaveValue('On my way')
  await expect(messages.getByText('Sending...')).toHaveCount(0)
})

test('the reply that somebody expects is one to the last of their messages', async ({ page }) => {
  const { id } = await actAs(page, 'backup', 'PUT', '/chat/rooms', { chattype: 'User2User', userid: 5 })
  const interest = { roomid: id, refmsgid: 171, message: 'May I have it?' }
  // `refmsgid` ties the message to post 171, which makes it an expression of interest and not mere
  // talk.
  await actAs(page, 'backup', 'POST', '/chatmessages', interest)
  await signIn(page, 'member', `/chats/${id}`)
  const { last, box, button } = chatParts(page)
  await expect(last).toContainText('May I have it?')
  const slow = gate()
  await page.route('**/api/chatmessages', slow.hold)
  for (const text of ['Yes', 'When would suit you?']) {
    await box.fill(text)
    await box.press('Enter')
  }
  // Both texts are written before either arrives. The question about a reply is then answered
  // once, and must mark the newer text.
  slow.open()
  await button('Yes, I expect a reply').click()
  await expect(last).toContainText('RSVP - reply requested')
  const { chatmessages } = await actAs(page, 'member', 'GET', `/chat/rooms/${id}/messages`)
  expect(chatmessages[0]).toMatchObject({ message: 'When would suit you?', replyexpected: true })
  // Accepts false, null or a missing field, whichever way the server says no.
  expect(chatmessages[1].replyexpected).toBeFalsy()
})

test('a text that could not be sent is back in front of what was written after it', async ({ page }) => {
  await signIn(page, 'member', '/chats/12')
  const { messages, last, box } = chatParts(page)
  await expect(last).toContainText('Always.')
  const answer = gate()
  // Reading fails as long as this route stands, so the page can't learn from the chat that its
  // text arrived.
  await page.route('**/rooms/12/messages*', crash)
  // Holds the message until the gate opens and then loses its answer, which leaves time to type
  // the next text.
  await page.route('**/api/chatmessages', (route) => answer.opened.then(() => loseAnswer(route)), {
    times: 1,
  })
  await box.fill('On my way')
  await box.press('Enter')
  await expect(box).toHaveValue('')
  await box.fill('See you')
  // The saved draft holds both texts, in order, while the first is still on its way. A restart at
  // this moment would lose neither.
  await expectSaved(page, 'On my way\\\\nSee you')
  answer.open()
  // The uncertain text returns in front of the later one, on a line of its own, and does not
  // replace it.
  await expect(box).toHaveValue('On my way\nSee you')

  await page.unroute('**/rooms/12/messages*')
  await box.press('Enter')
  await expect(last).toContainText('See you')
  // "On my way" had already arrived the first time. Sending the two lines together must not add it
  // again.
  await expect(messages.getByText('On my way')).toHaveCount(1)
})

test('a text whose answer was lost leaves the box once it turns up, also after a restart', async ({
  page,
}) => {
  await signIn(page, 'member', '/chats/12')
  const { last, box, button } = chatParts(page)
  await expect(last).toContainText('Always.')
  await page.route('**/api/chatmessages', loseAnswer)
  await page.route('**/rooms/12/messages*', crash)
  await box.fill('On my way 👍')
  await box.press('Enter')
  // The messages that failed to load have an alert of their own.
  await expect(page.getByRole('alert').filter({ hasText: 'may have gone through' })).toBeVisible()

  // The routes outlast a reload of the page, so the chat still can't be read. The text must come
  // back from what was saved, not from the server.
  await page.reload()
  await expect(box).toHaveValue('On my way 👍')
  await expect(button('Try again')).toBeVisible()
  await page.unroute('**/rooms/12/messages*')
  // Only reading works again; posting still loses its answers. The box is emptied because the
  // message is found in the chat, not because it was sent anew.
  await button('Try again').click()
  await expect(last).toContainText('On my way 👍')
  await expect(box).toHaveValue('')
})

test('a member edits a post that the volunteers have sent back', async ({ page }) => {
  await signIn(page, 'member', '/chats/20')
  // The form opens filled in with the post that was sent back, not empty.
  await chatParts(page).button('Edit and Resend').click()
  await expect(page).toHaveURL('/give')
  await expect(page.getByLabel('What is it?')).toHaveValue('Half a bag of cement')
})

test('the address that was chosen last is sent, also without a press on "Add"', async ({ page }) => {
  await signIn(page, 'member', '/chats/1')
  const { last, dialog, button } = chatParts(page)
  const house = dialog.getByLabel('Choose an address:')

  await button('Address').click()
  await button('Add a new address').click()
  await dialog.getByRole('combobox', { name: 'Choose a postcode:' }).fill('SB1 2')
  await dialog.getByRole('option', { name: 'SB1 2BB', exact: true }).click()
  // With a postcode but no house chosen there is nothing to send, and the dialog says so instead
  // of falling back on another address.
  await button('Send this Address').click()
  await expect(dialog.getByText('Please choose an address.')).toBeVisible()
  await house.selectOption({ label: '9 Station Road, Ashcombe, SB1 2BB' })
  // "Add" is left out here: the house chosen in the form counts as it is.
  await button('Send this Address').click()
  await expect(last).toContainText(/You sent an address:\s*9 Station Road/)

  await button('Address').click()
  await button('Add a new address').click()
  await house.selectOption({ index: 3 })
  // Goes back to a saved address after a house was picked in the form. The form closes, and the
  // later choice is sent, not the house.
  await dialog.getByLabel('Address', { exact: true }).selectOption({ index: 0 })
  await expect(house).toHaveCount(0)
  await button('Send this Address').click()
  await expect(last).toContainText(/You sent an address:\s*1 Church Road/)
})

test('an address is sent with the place where its marker was put, or not at all', async ({ page }) => {
  await signIn(page, 'member', '/chats/12')
  const { last, dialog, button } = chatParts(page)
  const marker = dialog.getByLabel('Your address')
  await button('Address').click()
  // Hovering waits until the marker is in view and has stopped moving, so the position measured
  // next is a settled one.
  await marker.hover()
  const before = (await marker.boundingBox())!
  const refused = gate()
  await page.route('**/api/address', async (route) => {
    await refused.opened
    await route.fulfill({ json: { ret: 2, status: 'Not now.' } })
  })
  await moveMarker(page, marker, 80)
  // Pressed while the new place is still being saved. As saving is refused, no address is sent and
  // the marker returns to where it was.
  await button('Send this Address').click()
  refused.open()
  await expect(dialog.getByText('Not now.').first()).toBeVisible()
  await expect.poll(async () => (await marker.boundingBox())?.x).toBe(before.x)
  await page.unroute('**/api/address')

  const slow = gate()
  await page.route('**/api/address', slow.hold, { times: 1 })
  // Waits for the request that carries the coordinates, and is set up before the marker moves
  // because the move itself may send it.
  const moved = page.waitForRequest((request) => !!request.postDataJSON()?.lng)
  await moveMarker(page, marker, 80)
  await button('Send this Address').click()
  slow.open()
  const { lat, lng } = (await moved).postDataJSON()
  await expect(last).toContainText('You sent an address')
  // The link in the chat must contain the very numbers that were saved. Had sending not waited for
  // the slow request, it could show the old place.
  await expect(last.getByRole('link', { name: 'View in Google Maps' })).toHaveAttribute(
    'href',
    new RegExp(`${lat},${lng}`),
  )
})

test('whoever has written about several things is listed when some are marked as taken there', async ({
  page,
}) => {
  await signIn(page, 'member', '/chats/5')
  const { messages, dialog, button } = chatParts(page)
  await button('Mark as TAKEN').click()
  // This chat's member is listed without having been added by hand, with one item entered.
  await expect(dialog.getByRole('listitem').last()).toContainText(/Oscar Finch.*1 taken/s)
  await dialog.getByRole('button', { name: 'Mark as TAKEN' }).click()
  await expect(dialog).toBeHidden()
  await expect(messages).toContainText('Whatever.')
  const { message } = await actAs(page, 'member', 'GET', '/message', { id: 172 })
  // Empty objects match any entry, so the first two are just counted. The third must be this
  // member with one item, and one is left over.
  expect(message).toMatchObject({ availablenow: 1, by: [{}, {}, { userid: 8, count: 1 }] })
})

test('a promise from a reply further up shows as the newest message', async ({ page }) => {
  await signIn(page, 'member', '/chats/1')
  const { messages, last } = chatParts(page)
  // The first button belongs to an older message, yet the promise itself is added at the end of
  // the list, and the list has to show it there.
  await messages.getByRole('button', { name: 'Promise', exact: true }).first().click()
  await confirmDialog(page, 'Promise')
  await expect(last).toContainText(/You promised Priya Nair:.*Standing lamp/s)
  await expect(last).toBeInViewport()
})

test('a member nudges, unless it is too soon', async ({ page }) => {
  await signIn(page, 'member', '/chats/12')
  const { last, dialog, button, open } = chatParts(page)
  await expect(last).toContainText('Always.')
  await button('Nudge').click()
  await button('Got it - please nudge them').click()
  await expect(last).toContainText('You nudged them.')

  // The second chat stands for the other outcome: the dialog explains that it is too soon, and
  // offers no nudge that goes through.
  await open('Maya Ellis')
  await expect(last).toContainText('When may I come?')
  await button('Nudge').click()
  await expect(dialog).toContainText("It's too soon to nudge")
})

test('a nudge and a report whose answers are lost are each sent once', async ({ page }) => {
  await signIn(page, 'member', '/chats/12')
  const { last, dialog, button } = chatParts(page)
  await expect(last).toContainText('Always.')
  const sent: string[] = []
  // Matches addresses that end in chatrooms or chatmessages, so requests with an id behind them
  // pass by.
  await page.route(/api\/chat(rooms|messages)$/, (route) => {
    const { action, reportreason } = route.request().postDataJSON() ?? {}
    // Other requests to these addresses go on as usual. A request without a body gives empty
    // fields here and is let through too.
    if (action !== 'Nudge' && !reportreason) return route.fallback()
    // Noted before the answer is lost, so each further attempt would leave another entry.
    sent.push(action ?? reportreason)
    return loseAnswer(route)
  })

  await button('Nudge').click()
  await button('Got it - please nudge them').click()
  await expect(dialog).toBeHidden()
  await expect(last).toContainText('You nudged them.')

  await button('Report').click()
  await dialog.getByLabel('Which community is this about?').selectOption('1')
  await dialog.getByLabel('Why are you reporting this?').selectOption('Spam')
  await dialog.getByLabel("What's wrong?").fill('She asks for a fee')
  await button('Send Report').click()
  await expect(dialog).toBeHidden()
  // Both had arrived at the first attempt. The page found that out for itself and repeated
  // neither.
  expect(sent).toEqual(['Nudge', 'Spam'])
})

test('a member answers a reply, is asked about the hand-over, and promises the item', async ({ page }) => {
  const { id } = await actAs(page, 'backup', 'PUT', '/chat/rooms', { chattype: 'User2User', userid: 5 })
  await actAs(page, 'backup', 'POST', '/chatmessages', {
    roomid: id,
    refmsgid: 171,
    message: 'May I have it?',
  })
  await signIn(page, 'member', `/chats/${id}`)
  const { messages, last, box, dialog, button } = chatParts(page)
  await expect(last).toContainText('May I have it?')

  // Opened before the text is sent, so that a photo is already being added when the question about
  // the hand-over would come up.
  await button('Photo').click()
  await box.fill('Yes, come tomorrow')
  // The question is about this text, also while the chat can't be read again.
  await page.route(`**/api/chat/rooms/${id}/messages*`, crash, { times: 1 })
  await box.press('Enter')
  await button('Yes, I expect a reply').click()
  await expect(last).toContainText('RSVP - reply requested')

  await test.step('the question waits for a photo that is being added', async () => {
    // Nothing has been chosen yet, and the question already holds back.
    await expect(button('Not now')).toBeHidden()
    await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
    await expect(last.getByRole('button', { name: 'Enlarge photo' })).toBeVisible()
  })

  await test.step('the question waits while somebody writes on', async () => {
    // The pauses between keys make this typing that lasts a while, and the question must not cut
    // into it.
    await box.pressSequentially('Please ring twice', { delay: 50 })
    await box.press('Enter')
    await expect(last).toContainText('Please ring twice')
  })

  await test.step('the question keeps no address from being sent', async () => {
    await button('Address').click()
    // Now nothing is being written or added, and the question appears. The address can be sent all
    // the same.
    await expect(button('Not now')).toBeVisible()
    await button('Send this Address').click()
    await expect(last).toContainText('You sent an address')
  })

  await button('Not now').click()
  await expect(box).toBeVisible()
  await page.getByTitle('Promise an item to this person').click()
  // The item asked about at the start is preselected, so the promise goes to the right post
  // without a choice.
  await expect(dialog.getByLabel("You're promising:")).toHaveValue('171')
  await dialog.getByRole('button', { name: 'Promise', exact: true }).click()
  await expect(last).toContainText(/You promised.*Standing lamp/s)
  // Once the item is promised there is no need to ask about it again.
  await expect(messages.getByText('Still available?')).toBeHidden()

  // A press just after the button has come would count as meant for what was there before.
  await expect(async () => {
    await last.getByRole('button', { name: 'Unpromise' }).click()
    // The short limit makes one round fail quickly, so `toPass` can repeat the press and not just
    // the look.
    await expect(dialog).toBeVisible({ timeout: 1000 })
  }).toPass()
  await dialog.getByRole('button', { name: 'Unpromise' }).click()
  await expect(last).toContainText('You cancelled your promise')
})

test('a member reports a scammer, and gets the answer of a moderator without reloading', async ({
  page,
  openAs,
}) => {
  await page.setViewportSize({ width: 390, height: 800 })
  const clock = await installClock(page)
  await signIn(page, 'member', '/chats/4')
  const { last, box, dialog, button, open } = chatParts(page)
  const warning = page.getByText('This person has been reported as a spammer')
  await expect(warning).toBeVisible()
  // After 31 seconds the page has had time to read the chat again. The warning has to survive
  // that, and the box must stay away.
  await clock.skip(31_000)
  await expect(warning).toBeVisible()
  await expect(box).toBeHidden()

  await button('Report').click()
  await dialog.getByLabel('Which community is this about?').selectOption('1')
  await dialog.getByLabel("What's wrong?").fill('She asks for a fee')
  // A community and a description are not enough. The button becomes usable once a reason is
  // chosen too.
  await expect(button('Send Report')).toBeDisabled()
  await dialog.getByLabel('Why are you reporting this?').selectOption('Spam')
  await button('Send Report').click()
  await expect(dialog).toBeHidden()
  await open('Ashcombe Trovana Volunteers')
  await expect(last).toContainText('You reported someone')

  // A second person in the same test, with a page of their own, so both sides of the conversation
  // are open at once.
  const desk = await openAs('moderator', '/tendrix')
  const moderator = chatParts(desk)
  await expect(desk.getByRole('link', { name: 'Chats, 5 unread' })).toBeVisible()
  await moderator.open('Mel Green on Ashcombe')
  await expect(moderator.last).toContainText(/Mel Green reported someone\s*She asks for a fee/)
  await moderator.last.getByRole('button', { name: 'View Chat' }).click()
  await expect(moderator.dialog).toContainText('My courier will collect it')
  // More than one button may be called "Close" while the dialog is open, and the last of them is
  // the one meant.
  await moderator.button('Close').last().click()
  await expect(moderator.dialog).toBeHidden()
  await moderator.box.fill('We will look into it')
  // The count falls from 5 to 3 while the moderator works in this chat, before anything has been
  // sent.
  await expect(desk.getByRole('link', { name: 'Chats, 3 unread' })).toBeVisible()
  await moderator.button('Send').click()
  await expect(moderator.last).toContainText('You sent this')

  // The member's page has its own clock. Moving it on by ten seconds lets the answer come in
  // without a reload.
  await clock.skip(10_000)
  await expect(last).toContainText('We will look into it')
})

test('a chat opens without its other member, and only a refusal says that it is not yours', async ({
  page,
}) => {
  await signIn(page, 'member', '/chats/14')
  const { last, button } = chatParts(page)
  await expect(page.getByRole('heading', { name: 'Deleted User' })).toBeVisible()
  await expect(last).toContainText('May I have the encyclopaedias?')

  // A failed request leaves open whose chat it is, so the page offers another try. When the server
  // can answer, it refuses, and then the page says that the chat belongs to somebody else.
  await page.route('**/api/chatrooms?id=30*', crash)
  await page.goto('/chats/30')
  await expect(button('Try again')).toBeVisible()
  await page.unroute('**/api/chatrooms?id=30*')
  await button('Try again').click()
  await expect(page.getByText("That chat isn't for this account.")).toBeVisible()
})

test('a Chat button opens a pop-up that survives navigation', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  await signIn(page, 'member', '/profile/9')
  const { last, box, button } = chatParts(page)
  const popup = page.getByRole('region', { name: 'Priya Nair' })
  const opener = page.getByRole('main').getByRole('button', { name: /Message|Chat/ })
  await opener.first().click()
  await box.fill('From the corner')
  await box.press('Enter')
  await expect(last).toContainText('From the corner')

  await button('Resize chat window').hover()
  await page.mouse.down()
  // Drags the handle to the very top of the screen, further than the window may grow.
  await page.mouse.move(500, 0)
  await page.mouse.up()
  await button('Hide chat window').click()
  await opener.first().click()
  await page.getByRole('link', { name: 'Settings' }).click()
  await expect(page.getByRole('heading', { name: 'Arranging Collections' })).toBeVisible()
  // The window starts at 118 and is 682 high, which together make the 800 of the screen. That size
  // has survived hiding, reopening and a change of page.
  expect(await popup.boundingBox()).toMatchObject({ y: 118, height: 682 })

  await button('Maximise chat window').click()
  await expect(page).toHaveURL('/chats/1')
  // Maximising turns the pop-up into the page of the chat, so no window is left behind.
  await expect(button('Hide chat window')).toBeHidden()
})

test("a moderator's private chats stay out of the console, and two fit beside a wide page", async ({
  page,
}) => {
  await page.setViewportSize({ width: 1920, height: 900 })
  await signIn(page, 'moderator', '/profile/9')
  const message = page.getByRole('main').getByRole('button', { name: 'Message' })
  const popups = page.locator('.chat-popup')
  await message.click()
  await expect(popups).toHaveCount(1)
  // Moves on inside the app, as a new load of the page would not show whether the first pop-up
  // stays open. The second one then joins it.
  await followLink(page, '/profile/5')
  await message.click()
  await expect(popups).toHaveCount(2)

  await followLink(page, '/tendrix/settings')
  // Waits for the console to be there. Counting earlier might still see the page before it.
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  await expect(popups).toHaveCount(0)
  await page.goBack()
  // Hidden and not closed: going back brings both windows up again.
  await expect(popups).toHaveCount(2)
})

test('the item to promise stays chosen while the other member asks for a second one', async ({ page }) => {
  const room = await actAs(page, 'newcomer', 'PUT', '/chat/rooms', { chattype: 'User2User', userid: 5 })
  const ask = (refmsgid: number, message: string) =>
    actAs(page, 'newcomer', 'POST', '/chatmessages', { roomid: room.id, message, refmsgid })
  await ask(171, 'May I have it?')
  await signIn(page, 'member', `/chats/${room.id}`)
  const { messages, dialog } = chatParts(page)
  await expect(messages.getByText('May I have it?')).toBeVisible()
  await page.getByTitle('Promise an item to this person').click()
  const item = dialog.getByLabel("You're promising:")
  await expect(item).toHaveValue('171')
  // The dialog is open while a second request arrives, this time for post 172.
  await ask(172, 'And this one?')
  // No clock is installed here, so the page's next reading comes in real time and needs the longer
  // limit.
  await expect(messages.getByText('And this one?')).toBeAttached({ timeout: 20_000 })
  await expect(item).toHaveValue('171')

  // Only the hand-over fails, so another try is about that alone.
  const tomorrow = new Date(Date.now() + 24 * 60 * 60 * 1000).toISOString().slice(0, 10)
  // A date field takes year, month and day, which are the first ten characters of the ISO form.
  // Adding 24 hours to the present keeps the hand-over in the future.
  await dialog.getByLabel('Handover on:').fill(tomorrow)
  await dialog.getByLabel('at:').fill('10:30')
  await page.route('**/api/tryst', crash, { times: 1 })
  const promises: unknown[] = []
  page.on('request', (request) => {
    if (request.postData()?.includes('"Promise"')) promises.push(request.postDataJSON().id)
  })
  await dialog.getByRole('button', { name: 'Promise', exact: true }).click()
  await expect(dialog.getByText('may have gone through')).toBeVisible()
  await expect(item).toHaveValue('171')
  // The promise itself went through the first time. A second press repeats the hand-over alone,
  // and the list below still holds a single promise.
  await dialog.getByRole('button', { name: 'Promise', exact: true }).click()
  await expect(dialog).toBeHidden()
  expect(promises).toEqual([171])
})

test('a photo that is chosen while another is uploaded is sent as well', async ({ page }) => {
  await signIn(page, 'member', '/chats/1')
  const { button } = chatParts(page)
  const photos = page.getByRole('button', { name: 'Enlarge photo' })
  // The count that follows does not wait, so the chat has to be on the screen first.
  await expect(page.getByRole('textbox').last()).toBeVisible()
  const before = await photos.count()
  const uploads = gate()
  await page.route('**/api/image', uploads.hold)
  await button('Photo').click()
  const input = page.locator('input[type=file]')
  await input.setInputFiles('tests/pictures/turned.jpg')
  // Chosen while the first upload is still held at the gate. The second picture must not replace
  // the first, and both must be sent.
  await input.setInputFiles('tests/pictures/turned.jpg')
  uploads.open()
  await expect(photos).toHaveCount(before + 2)
  // The file input goes away when there is nothing left to send.
  await expect(input).toHaveCount(0)
})

test('a photo that could not be sent waits for another try while an address is sent', async ({ page }) => {
  await signIn(page, 'member', '/chats/1')
  const { last, button } = chatParts(page)
  // Refuses just the next message, which is the photo's. The address after it goes through.
  await page.route(
    '**/api/chatmessages',
    (route) => route.fulfill({ json: { ret: 3, status: 'Too busy' } }),
    {
      times: 1,
    },
  )
  await button('Photo').click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  await expect(page.getByText("Your photo isn't in the chat yet.")).toBeVisible()

  await button('Address').click()
  await button('Send this Address').click()
  await expect(last).toContainText('You sent an address')
  // The photo waited while the address overtook it, and now becomes the last message without being
  // chosen again.
  await button('Try again').click()
  await expect(last.getByRole('button', { name: 'Enlarge photo' })).toBeVisible()
  await expect(page.getByText("Your photo isn't in the chat yet.")).toBeHidden()
})

test('a message that a volunteer lets through later stands where it was written', async ({ page }) => {
  const room = await actAs(page, 'newcomer', 'PUT', '/chat/rooms', { chattype: 'User2User', userid: 5 })
  const write = async (message: string): Promise<number> =>
    (await actAs(page, 'newcomer', 'POST', '/chatmessages', { roomid: room.id, message })).id
  const approve = (id: number) => actAs(page, 'moderator', 'POST', '/chatmessages', { id, action: 'Approve' })
  await write('Can I pay you?')
  // Contains an email address, and the server holds it for a volunteer. The member sees the first
  // message at the start, but not this one.
  const held = await write('Or write to nia@example.test')

  const clock = await installClock(page)
  await signIn(page, 'member', `/chats/${room.id}`)
  const { messages, box, button } = chatParts(page)
  await box.fill('No, they are free')
  await button('Send').click()
  await expect(messages.getByText('No, they are free')).toBeVisible()
  // Written and approved in one go, so this message is in the chat before the older one that is
  // still held.
  await approve(await write('Thank you!'))
  await clock.skip(31_000)
  await expect(messages.getByText('Thank you!')).toBeVisible()

  await approve(held)
  await box.fill('Bring a box')
  await button('Send').click()
  // An array asks for exactly these entries in this order. The two messages of the newcomer share
  // the first entry, as nobody wrote between them.
  await expect(messages.getByRole('article')).toHaveText([
    /^Nia New:\s*Can I pay you\?\s*Or write to nia@example.test/,
    /^You:\s*No, they are free/,
    /^Nia New:\s*Thank you!/,
    /^You:\s*Bring a box/,
  ])
})

test('a message that is let through after many others shows in the open chat', async ({ page }) => {
  const room = await actAs(page, 'newcomer', 'PUT', '/chat/rooms', { chattype: 'User2User', userid: 5 })
  const write = (who: 'newcomer' | 'member', message: string) =>
    actAs(page, who, 'POST', '/chatmessages', { roomid: room.id, message })
  // Builds a chat of 72 messages: a held one, 35 replies, another held one and 35 more. The calls
  // run one after the other, which fixes their order.
  const held: { id: number }[] = []
  for (const text of ['First: nia@example.test', 'Second: nia@example.test']) {
    held.push(await write('newcomer', text))
    for (let n = 0; n < 35; n++) await write('member', `Reply ${n}`)
  }
  const clock = await installClock(page)
  await signIn(page, 'member', `/chats/${room.id}`)
  const { messages, box, button } = chatParts(page)
  await expect(messages.getByText('Reply 34').last()).toBeVisible()

  const approve = ({ id }: { id: number }) =>
    actAs(page, 'moderator', 'POST', '/chatmessages', { id, action: 'Approve' })
  // Takes the later of the two first. It has 35 newer messages after it, the other one 71.
  await approve(held[1]!)
  await clock.skip(31_000)
  // The oldest message on show may just be drawn anew with what has come before it.
  const oldest = messages.getByRole('article').first()
  // An entry that is replaced during the scroll makes it fail, so the step is repeated with a
  // short limit until it succeeds.
  await expect(() => oldest.scrollIntoViewIfNeeded({ timeout: 1000 })).toPass()
  await expect(messages.getByText('Second: nia')).toHaveCount(1)
  await approve(held[0]!)
  await box.fill('And one more')
  await button('Send').click()
  // Sending makes the page read the chat again, and that must reach back past 71 messages to the
  // one just approved, and show it once.
  await expect(messages.getByText('First: nia')).toHaveCount(1)
})

test('an open chat shows that what was sent there has been let through, and then read', async ({ page }) => {
  const room = await actAs(page, 'newcomer', 'PUT', '/chat/rooms', { chattype: 'User2User', userid: 5 })
  const clock = await installClock(page)
  await signIn(page, 'newcomer', `/chats/${room.id}`)
  const { last, box, button } = chatParts(page)
  await box.fill('Write to nia@example.test')
  // Set up before the press, as the answer carries the id that the moderator and the reader need
  // later.
  const sending = page.waitForResponse((response) => !!response.request().postData()?.includes('Write to'))
  await button('Send').click()
  const { id } = await (await sending).json()
  await expect(last).toContainText('Pending review')

  await actAs(page, 'moderator', 'POST', '/chatmessages', { id, action: 'Approve' })
  await clock.skip(31_000)
  await expect(last).not.toContainText('Pending review')
  // Being let through is not being read, so the sign for that must not appear yet.
  await expect(last.getByTitle('has been read')).toHaveCount(0)
  // The other member's account reports this message as the last one seen. The page picks that up
  // at its next reading.
  await actAs(page, 'member', 'POST', '/chatrooms', { id: room.id, lastmsgseen: id })
  await clock.skip(31_000)
  await expect(last.getByTitle('has been read')).toBeVisible()
})
