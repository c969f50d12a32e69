/*
 * Drives the reply form of a post in a browser and checks, after each disturbance, what the server
 * has counted and what the page still shows. A typical test opens post 144 or its card, fills the
 * visible box and presses Send, while a sign-in, a reload, a second tab or a held or forged answer
 * gets in the way. The count read back from the server tells whether the reply went out once or
 * not at all, so these tests need post 144 to start with no replies. Routes and request listeners
 * have to be in place before the press that sets off the request. A request held by a gate goes on
 * only when the test opens that gate, which fixes the order of events without timing.
 */
import type { Page } from '@playwright/test'
import { actAs, askNothing, expect, signIn, test } from './helpers/app'
import { card } from './helpers/browsing'
import { followLink } from './helpers/followLink'
import { crash, expireSignIn, gate, loseAnswer, pressAsSessionEnds } from './helpers/requests'
import { expectSaved, savedState } from './helpers/savedState'

/**
 * The same post as the id 144 written out in replyCount and in the actAs calls; they have to
 * change together.
 */
const CAMPING = '/message/144'
/**
 * Wants something after the word message, so a request to the bare /api/message is not caught.
 * READ_CHAT likewise needs a room and a further segment, so it catches neither /api/chat/rooms nor
 * /api/chatmessages.
 */
const READ_POST = '**/api/message?*'
const READ_CHAT = '**/api/chat/rooms/*/messages*'
/**
 * Has no full stop, because some tests match it as part of a longer sentence and others add the
 * stop themselves.
 */
const SENT = "We've sent your message"

// A dialog that was closed keeps its box.
const replyBox = (page: Page) => page.getByLabel('Your reply:').filter({ visible: true })
/**
 * Matches both "Send reply" and "Send your reply". A search by role passes over hidden elements,
 * so unlike replyBox it needs no filter for closed dialogs.
 */
const sendButton = (page: Page) => page.getByRole('button', { name: /^Send (your )?reply/ })

/**
 * Asks the server directly with the cookies of the page's context. Such a request doesn't pass
 * through page.route, so held or forged routes can't distort the count. It reads post 144
 * whichever page is open.
 */
async function replyCount(page: Page) {
  const answer = await page.request.get('/api/message?id=144')
  return (await answer.json()).message.replycount
}

/**
 * Needs an open reply form that asks for an address. It returns right after the press, without
 * waiting for the dialog or the send that follows, so the caller has to wait for what it expects.
 */
async function sendAsVisitor(page: Page, email: string) {
  await replyBox(page).fill('We would love the tent')
  // Text alone must not be enough for a visitor: the button is still disabled here, and the click
  // below waits until the address has enabled it.
  await expect(sendButton(page)).toBeDisabled()
  await page.getByLabel('Your email address:').fill(email)
  await sendButton(page).click()
}

/**
 * Needs an open login dialog, and signs in the same member each time, overwriting an address that
 * is already filled in. The wait for the password box to go makes a refused sign-in fail here and
 * not in a later check.
 */
async function logIn(page: Page) {
  const password = page.getByRole('textbox', { name: 'password' })
  await page.getByRole('dialog').getByLabel('Email address', { exact: true }).fill('member@sandbox.test')
  await password.click()
  await password.fill('sandbox')
  await password.press('Enter')
  await expect(password).toBeHidden()
}

// One width on each side of the 576 that expectSentOnce tests: 390 takes the branch where the chat
// opens, 1280 the one where a notice appears.
for (const width of [390, 1280]) {
  test.describe(`at ${width} pixels`, () => {
    test.use({ viewport: { width, height: 800 } })

    // Waits for the page to show the outcome before it reads the count, which is read once and not
    // polled. A count of 0 means the reply was lost, 2 that it went out twice.
    async function expectSentOnce(page: Page) {
      if (width < 576) await expect(page).toHaveURL(/\/chats\/\d+$/)
      else await expect(page.getByText(SENT)).toBeVisible()
      // The text can stand in more than one place, and a locator that matches several elements
      // would make the check fail, hence the last one.
      await expect(page.getByText('We would love the tent').last()).toBeVisible()
      expect(await replyCount(page)).toBe(1)
    }

    test("a new visitor's reply goes while they read their password, and then its chat opens", async ({
      page,
    }) => {
      await page.goto(CAMPING)
      await sendAsVisitor(page, 'camper@example.test')
      const welcome = page.getByRole('dialog', { name: 'Welcome to Trovana!' })
      await expect(welcome.locator('.password')).toHaveText(/\w{6}/)
      // Nothing in the dialog has been pressed yet, so a count of 1 shows that the reply doesn't
      // wait for the welcome to be closed.
      await expect.poll(() => replyCount(page)).toBe(1)
      // Starts to listen before the click, since the request could otherwise be gone before anyone
      // waits for it. The dialog is closed only once this request has been made.
      const saved = page.waitForRequest((request) => !!request.postData()?.includes('"emailfrequency":0'))
      await welcome.getByRole('button', { name: 'Never' }).click()
      await saved
      await welcome.getByRole('button', { name: 'Close and Continue' }).click()
      await expectSentOnce(page)
    })

    test('a visitor with a known address signs in first', async ({ page }) => {
      await page.goto(CAMPING)
      await sendAsVisitor(page, 'member@sandbox.test')
      const login = page.getByRole('dialog')
      await expect(login).toContainText('member@sandbox.test has an account already.')
      // The address typed in the reply form has to be carried over, so that the visitor needs to
      // add only a password.
      await expect(login.getByLabel('Email address', { exact: true })).toHaveValue('member@sandbox.test')
      await logIn(page)
      await expectSentOnce(page)
    })
  })
}

test('the dialog of a card outlasts the sign-in, and a failed send keeps the text', async ({ page }) => {
  await page.goto('/profile/35')
  const card = page.getByRole('article').filter({ hasText: 'Camping set' })
  await card.getByRole('button', { name: 'See details and reply' }).click()
  // The refusal is made up in the browser and the request never reaches the server, so the count
  // is still 0 when the route is lifted and the real send must bring it to 1.
  await page.route('**/api/chatmessages', (route) => route.fulfill({ json: { ret: 2, status: 'Not now' } }))
  await sendAsVisitor(page, 'member@sandbox.test')
  await logIn(page)

  const dialog = page.getByRole('dialog', { name: /Camping set/ })
  await expect(dialog.getByRole('alert')).toHaveText('Not now')
  await expect(replyBox(page)).toHaveValue('We would love the tent')
  await page.unroute('**/api/chatmessages')
  // Two presses in quick succession must make one reply; the count below would be 2 if the second
  // press were taken as well.
  await sendButton(page).dblclick()
  await expect(dialog).toBeHidden()
  expect(await replyCount(page)).toBe(1)
})

test('a reply from a card leaves nothing unsent, and another can be written there', async ({ page }) => {
  await signIn(page, 'member', '/profile/35')
  // The index gives the expected count: n is 0 for the first text and the count must be 1, then n
  // is 1 and the count must be 2.
  for (const [n, text] of ['We would love the tent', 'We can come today'].entries()) {
    const post = page.getByRole('article').filter({ hasText: 'Camping set' })
    await post.getByRole('button', { name: 'See details and reply' }).click()
    // On the second round this shows that the first text has been cleared from the box and not
    // offered again.
    await expect(replyBox(page)).toHaveValue('')
    await replyBox(page).fill(text)
    await sendButton(page).click()
    await expect(page).toHaveURL(/\/chats\/\d+$/)
    await expect.poll(() => replyCount(page)).toBe(n + 1)
    // Goes back from the chat to the profile after the first reply only, as the second round needs
    // the card again.
    if (!n) await page.goBack()
  }
  // The listener is set up together with the click, so the load event can't be missed and proves
  // that the button really loaded the page anew.
  await Promise.all([page.waitForEvent('load'), page.getByRole('button', { name: 'Refresh' }).click()])
})

test('a reply whose answer was lost says so in full view, and is not sent again after a restart', async ({
  page,
}) => {
  await page.setViewportSize({ width: 360, height: 740 })
  await signIn(page, 'member', CAMPING)
  let sends = 0
  // The counter is read before it is raised: the first send sees 0 and goes to loseAnswer, a later
  // one sees 1 and goes through to the server. A repeated send would therefore be real and show up
  // in the counter.
  await page.route('**/api/chatmessages', (route) => (sends++ ? route.continue() : loseAnswer(route)))
  // Stays in place until just before the reload, so the page can't learn from the chat whether the
  // reply arrived and has to say that it may have.
  await page.route(READ_CHAT, crash)
  await replyBox(page).fill('We would love the tent')
  await sendButton(page).click()

  const failure = page.getByRole('region', { name: 'Reply' }).getByRole('alert')
  await expect(failure).toContainText('may have gone through')
  // The lower edge of the message may at most touch the upper edge of the button. With y 500 and
  // height 60 the message ends at 560, which fits a button that starts at 570 but not one at 550.
  const { y, height } = (await failure.boundingBox())!
  expect(y + height).toBeLessThanOrEqual((await sendButton(page).boundingBox())!.y)
  await expect(replyBox(page)).toHaveValue('We would love the tent')

  // The reload must not come before the note of the send has been saved, because after it the page
  // has only the saved state to go by.
  await expectSaved(page, 'sentAt')
  await page.unroute(READ_CHAT)
  await page.reload()
  await expect(page).toHaveURL(/\/chats\/\d+$/)
  await expect(page.getByText('We would love the tent').last()).toBeVisible()
  // The chat opened after the reload without a second request, so the page found the reply there
  // instead of sending it again.
  expect(sends).toBe(1)
})

test('a reply goes out once when the page is reloaded at any moment after Send', async ({ page }) => {
  await signIn(page, 'member', CAMPING)
  let sends = 0
  await page.route('**/api/chatmessages', async (route) => {
    sends++
    // Passes the request on to the server but never fulfils the route, so the reply is counted
    // while the page goes on waiting for its answer.
    await route.fetch()
  })
  // The returned gate is left closed: the reload drops the held read, so the send counted below
  // comes from the reloaded page and not from the first press.
  await sendWhilePostIsRead(page)
  await page.reload()
  await expect.poll(() => sends).toBe(1)
  // The server has it, but its answer doesn't come before the next reload.
  const chat = gate()
  // Holds the look into the chat so that Send can be pressed before the page knows that the reply
  // has arrived. That press must not lead to a second request.
  await page.route(READ_CHAT, chat.hold)
  await page.reload()
  await page.waitForRequest(READ_CHAT)
  await sendButton(page).click()
  chat.open()
  await expect(page).toHaveURL(/\/chats\/\d+$/)
  expect(await replyCount(page)).toBe(1)
  expect(sends).toBe(1)
})

test('a reply goes out once when its page is left while the server is slow to take it', async ({ page }) => {
  await signIn(page, 'member', CAMPING)
  let sends = 0
  const slow = gate()
  await page.route('**/api/chatmessages', async (route) => {
    sends++
    // The request is counted before it waits, so the test can leave the page knowing that the send
    // has begun and the server has not seen it yet.
    await slow.opened
    const response = await route.fetch()
    // The page that asked is gone.
    await route.fulfill({ response }).catch(() => {})
  })
  await replyBox(page).fill('We would love the tent')
  await sendButton(page).click()
  await expect.poll(() => sends).toBe(1)
  // Listens before the new page loads. Its first look into the chat has to be over while the gate
  // is still closed, so that it can't find the reply there; even then the page must wait and not
  // send again.
  const looked = page.waitForResponse(READ_CHAT)
  await page.goto('/message/145')
  await looked
  await replyBox(page).fill('Is it heavy?')
  slow.open()
  await expect(page.getByText(SENT)).toBeVisible()
  expect(await replyCount(page)).toBe(1)
  expect(sends).toBe(1)
  // The chat doesn't open over what is being written.
  await expect(replyBox(page)).toHaveValue('Is it heavy?')
})

/** Presses Send while the server is slow to say what has become of the post. */
async function sendWhilePostIsRead(page: Page) {
  const answer = gate()
  // Holds the first read only. The read after a reload, or one made later by the same page, gets
  // its answer at once.
  await page.route(READ_POST, answer.hold, { times: 1 })
  await replyBox(page).fill('We would love the tent')
  const reading = page.waitForRequest(READ_POST)
  await sendButton(page).click()
  await reading
  // Callers reload or open another tab next, which works only if the reply is already in the saved
  // state. The gate is returned still closed, and a caller may open it or leave it.
  await expectSaved(page, 'We would love the tent')
  return answer
}

test('a reply goes out once when another tab opens while the post is read', async ({ page, context }) => {
  await signIn(page, 'member', CAMPING)
  let sends = 0
  // Set on the context and not on the page, so that sends from both tabs go into one counter.
  await context.route('**/api/chatmessages', (route) => {
    sends++
    return route.continue()
  })
  const answer = await sendWhilePostIsRead(page)
  const other = await context.newPage()
  // Tabs hear late of each other on a slow device.
  await other.addInitScript(() => (BroadcastChannel.prototype.postMessage = () => {}))
  await other.goto('/help')
  await expect(other).toHaveURL(/\/chats\/\d+$/)
  expect(sends).toBe(1)
  // The first tab now gets its post and could go on to send. It has to notice that the other tab
  // has done so, and open the chat with the counter still at 1.
  answer.open()
  await expect(page).toHaveURL(/\/chats\/\d+$/)
  expect(sends).toBe(1)
})

test('a reply that has gone out leaves its box in another tab', async ({ page, context }) => {
  await signIn(page, 'member', CAMPING)
  const sending = gate()
  await page.route('**/api/chatmessages', sending.hold)
  await replyBox(page).fill('We would love the tent')
  const asked = page.waitForRequest('**/api/chatmessages')
  await sendButton(page).click()
  // The second tab is opened only once the send is under way, so it must show the text first and
  // drop the box when the answer arrives.
  await asked
  const other = await context.newPage()
  await other.goto(CAMPING)
  await expect(replyBox(other)).toHaveValue('We would love the tent')
  sending.open()
  await expect(other.getByText(`${SENT}. You'll get replies`)).toBeVisible()
  await expect(replyBox(other)).toBeHidden()
})

test('a reply to a post that was taken before Send stays when the page is reloaded', async ({ page }) => {
  await signIn(page, 'member', CAMPING)
  // Makes sure that the page has loaded the post as still available before it is marked as taken,
  // so only a fresh read can reveal the change.
  await expect(replyBox(page)).toBeVisible()
  await actAs(page, 'moderator', 'POST', '/message', { id: 144, action: 'Outcome', outcome: 'Taken' })
  await sendWhilePostIsRead(page)
  await page.reload()
  await expect(page.getByText('This post has been marked as TAKEN meanwhile.')).toBeVisible()
  expect(await replyCount(page)).toBe(0)
})

test('a sign-in keeps half-typed text and does not send it', async ({ page }) => {
  await page.goto(CAMPING)
  await replyBox(page).fill('Still available?')
  await expect(page.getByText("You don't need to ask")).toBeVisible()
  await page.getByRole('button', { name: /^Log in/ }).click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /log in$/i })
    .first()
    .click()
  await logIn(page)
  // The member's postcode appears only after the sign-in has taken effect. Without this wait the
  // count of 0 could be read before a wrong send had a chance to happen.
  await expect(page.getByLabel('Your postcode:')).toHaveValue('SB1 1AA')
  await expect(replyBox(page)).toHaveValue('Still available?')
  expect(await replyCount(page)).toBe(0)
})

test('a visitor who replies to a second post while a reply waits is told of the first', async ({ page }) => {
  await page.goto(CAMPING)
  await sendAsVisitor(page, 'member@sandbox.test')
  await expect(page.getByRole('dialog').getByRole('textbox', { name: 'password' })).toBeVisible()
  await followLink(page, '/message/145')
  await sendAsVisitor(page, 'member@sandbox.test')
  await expect(page.getByText(/Your reply to ".*" has to be sent again/)).toBeVisible()
})

/** Returns the notice about a reply that was refused, once another post has got one. */
async function replyToAnother(page: Page) {
  await signIn(page, 'member', CAMPING)
  // This refusal never reaches the server, so post 144 still has no reply when the function
  // returns. The route is lifted before the reply to post 145, which goes out for real.
  await page.route('**/api/chatmessages', (route) => route.fulfill({ json: { ret: 2, status: 'Not now' } }))
  await replyBox(page).fill('We would love the tent')
  await sendButton(page).click()
  await expect(page.getByText('Not now')).toBeVisible()
  await page.unroute('**/api/chatmessages')
  await page.goto('/message/145')
  await replyBox(page).fill('Is it heavy?')
  await sendButton(page).click()
  // The chat closes the menu when it opens.
  await expect(page).toHaveURL(/\/chats\/\d+$/)
  const notice = page.getByRole('link', { name: 'Open it' })
  await expect(notice).toBeVisible()
  return notice
}

test('a reply that failed can still be sent after one to another post', async ({ page }) => {
  const notice = await replyToAnother(page)
  await notice.click()
  await expect(replyBox(page)).toHaveValue('We would love the tent')
  await sendButton(page).click()
  // The count belongs to post 144 alone, so the reply to post 145 doesn't add to it.
  await expect.poll(() => replyCount(page)).toBe(1)
})

test('a notice about a reply goes when its writer signs out', async ({ page }) => {
  const notice = await replyToAnother(page)
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByText('Logout').click()
  await expect(notice).toBeHidden()
})

test('a visitor who replies to their own post is told only that the reply is not sent', async ({ page }) => {
  await page.goto('/profile/5')
  const post = page.getByRole('article').filter({ hasText: 'Standing lamp' })
  await post.getByRole('button', { name: 'See details and reply' }).click()
  await sendAsVisitor(page, 'member@sandbox.test')
  await logIn(page)
  await expect(page.getByText('Reply not sent')).toBeVisible()
  // Screen readers are told a moment later.
  await page.waitForTimeout(1000)
  await expect(page.getByText('Your reply has been sent.')).toHaveCount(0)
  await expect(page.getByRole('dialog', { name: /Standing lamp/ })).toBeVisible()
})

test('a reply that waits for a sign-in is sent from another page', async ({ page }) => {
  await page.goto('/profile/35')
  await page.getByRole('button', { name: 'See details and reply' }).first().click()
  await sendAsVisitor(page, 'member@sandbox.test')
  await page.getByRole('button', { name: /forgot/i }).click()
  await expect(page).toHaveURL('/forgot')
  await expect(page.getByLabel("What's your email address?")).toHaveValue('member@sandbox.test')
  // The login dialog must not follow the visitor to this page; it is opened afresh below, and the
  // waiting reply still has to go out after that sign-in.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.getByRole('button', { name: 'Log in or Register' }).click()
  await logIn(page)
  await expect(page).toHaveURL(/\/chats\/\d+$/)
  expect(await replyCount(page)).toBe(1)
  // One step back from the chat leads to the profile, so /forgot must not be left between them in
  // the history.
  await page.goBack()
  await expect(page).toHaveURL('/profile/35')
})

test('replying joins the community of the post', async ({ page }) => {
  await signIn(page, 'newcomer', '/message/142')
  await replyBox(page).fill('For my daughter')
  const joining = page.waitForRequest('**/api/memberships')
  await sendButton(page).click()
  // Compares the named field only, so the request may carry others. The listener is set before the
  // press because joining is part of sending.
  expect((await joining).postDataJSON()).toMatchObject({ groupid: 2 })
  await expect(page).toHaveURL(/\/chats\/\d+$/)
})

test('a visitor replies where somebody else’s sign-in has expired', async ({ page }) => {
  // Wide enough for the notice to appear in place of the chat, as in expectSentOnce.
  await page.setViewportSize({ width: 1280, height: 800 })
  // Has to be in place before signIn loads the page. It applies once, so later session requests
  // are answered by the server, among them any made for the new visitor.
  await page.route('**/api/session?*', expireSignIn, { times: 1 })
  await signIn(page, 'moderator', CAMPING)
  await sendAsVisitor(page, 'camper@example.test')
  await expect(page.getByRole('dialog').locator('.password')).toHaveText(/\w{6}/)
  await page.getByRole('button', { name: 'Close and Continue' }).click()
  await expect(page.getByText(SENT)).toBeVisible()
  expect(await replyCount(page)).toBe(1)
})

for (const name of ['Close and Continue', 'Close']) {
  test(`"${name}" saves the password that a new member has typed in the welcome`, async ({ page }) => {
    await page.goto(CAMPING)
    await sendAsVisitor(page, 'camper@example.test')
    const welcome = page.getByRole('dialog', { name: 'Welcome to Trovana!' })
    const password = welcome.getByRole('textbox', { name: 'password' })
    await password.fill('a secret of mine')
    // Refuses the save in the browser. The dialog has to stay open with the typed password in it,
    // since closing would lose the only copy the member has.
    await page.route('**/api/session', (route) => route.fulfill({ json: { ret: 3, status: 'Not today.' } }))
    // Without exact, the name "Close" would also match "Close and Continue", and the click would
    // fail on two buttons.
    await welcome.getByRole('button', { name, exact: true }).click()
    await expect(welcome.getByRole('alert')).toHaveText('Not today.')
    await expect(password).toHaveValue('a secret of mine')

    await page.unroute('**/api/session')
    await welcome.getByRole('button', { name: 'Close and Continue' }).click()
    await expect(welcome).toBeHidden()
    const credentials = { email: 'camper@example.test', password: 'a secret of mine' }
    // Logs in outside the page with the new password; ret 0 proves that the server has stored it,
    // which the closing of the dialog alone would not.
    const session = await page.request.post('/api/session', { data: credentials })
    expect(await session.json()).toMatchObject({ ret: 0 })
  })
}

test('a reply that meets an expired sign-in goes out after the next, and leaves its box', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  await signIn(page, 'member', CAMPING)
  // Only the first request for a chat room meets the expired sign-in. The one made after logIn
  // goes through, and no second press of Send is needed.
  await page.route('**/api/chat/rooms', expireSignIn, { times: 1 })
  await replyBox(page).fill('We would love the tent')
  await sendButton(page).click()
  await logIn(page)
  await expect(page.getByText(SENT)).toBeVisible()
  await expect(replyBox(page)).toBeHidden()
  expect(await replyCount(page)).toBe(1)
})

test('a reply that is slow to go out takes nothing away that is typed meanwhile', async ({ page }) => {
  await signIn(page, 'member', '/profile/35')
  const sending = gate()
  await page.route('**/api/chatmessages', sending.hold)
  const dialog = page.getByRole('dialog')
  // The name is matched in part, so it also finds a button that reads "See details and reply". The
  // dialogs are waited out below before the next post is opened, so that only one reply box is
  // visible.
  const openPost = (name: string) =>
    page.getByRole('article').filter({ hasText: name }).getByRole('button', { name: 'See details' }).click()
  await openPost('Camping set')
  await replyBox(page).fill('We would love the tent')
  await sendButton(page).click()

  // The same post, opened again, has the text that is on its way.
  await dialog.getByRole('button', { name: 'Close' }).last().click()
  await expect(dialog).toHaveCount(0)
  await openPost('Camping set')
  await expect(replyBox(page)).toHaveValue('We would love the tent')
  await dialog.getByRole('button', { name: 'Close' }).last().click()
  await expect(dialog).toHaveCount(0)

  await openPost('Paint')
  await replyBox(page).fill('Half a')
  // Lets the first reply finish while the box of another post holds unfinished text, which the
  // clean-up after a send must not touch.
  sending.open()
  // The closed dialog of the first post may say it too.
  await expect(page.getByText(`${SENT}.`, { exact: true })).toBeVisible()
  await expect(replyBox(page)).toHaveValue('Half a')
  expect(await replyCount(page)).toBe(1)
})

test('a reply that went out after its page was left is not there to be sent again', async ({ page }) => {
  await signIn(page, 'member', CAMPING)
  const sending = gate()
  // Covers the reply to post 142 as well, so neither reply gets through before the gate is opened,
  // when both pages have been written on.
  await page.route('**/api/chatmessages', sending.hold)
  await replyBox(page).fill('We would love the tent')
  await sendButton(page).click()
  await followLink(page, '/message/142')
  await replyBox(page).fill('For my daughter')
  await sendButton(page).click()
  sending.open()
  await expect(page).toHaveURL(/\/chats\/\d+$/)
  await followLink(page, CAMPING)
  await expect(page.getByText(`${SENT}. You'll get replies`)).toBeVisible()
  await expect(replyBox(page)).toBeHidden()
  expect(await replyCount(page)).toBe(1)
})

test('a visitor’s reply outlasts a sign-in through a mailed link, and goes out once from two tabs', async ({
  page,
  context,
}) => {
  await page.goto(CAMPING)
  await sendAsVisitor(page, 'member@sandbox.test')
  await expect(page.getByRole('textbox', { name: 'password' })).toBeVisible()
  await expectSaved(page, 'We would love the tent')
  const mailed = await context.newPage()
  await mailed.goto('/settings?u=5&k=sandbox')
  // Either tab may be the one that sends it, and opens the chat.
  const isSentBy = (tab: Page) => tab.getByText('We would love the tent').last().isVisible()
  // isVisible answers at once without waiting, so both tabs are asked again and again until one of
  // them shows the reply.
  await expect.poll(async () => (await isSentBy(mailed)) || isSentBy(page)).toBe(true)
  // Gives both tabs time to finish their requests, so that a second send from the slower one would
  // be in the count.
  for (const tab of [page, mailed]) await tab.waitForLoadState('networkidle')
  expect(await replyCount(page)).toBe(1)
})

test('a visitor’s reply does not go out for somebody else whom a mailed link signs in', async ({
  page,
  context,
}) => {
  await page.goto(CAMPING)
  await sendAsVisitor(page, 'member@sandbox.test')
  await expectSaved(page, 'We would love the tent')
  const mailed = await context.newPage()
  // Signs in another account than the address in the reply belongs to; u=5 in the other tests is
  // the member. Both tabs then have to refuse to send by themselves.
  await mailed.goto('/settings?u=10&k=sandbox')
  for (const tab of [mailed, page]) await expect(tab.getByText('Reply not sent')).toBeVisible()
  await expect(replyBox(page)).toHaveValue('We would love the tent')
  expect(await replyCount(page)).toBe(0)
  // A press by the person now signed in is a fresh decision, so this time the reply goes out.
  await sendButton(page).click()
  await expect(page).toHaveURL(/\/chats\/\d+$/)
  expect(await replyCount(page)).toBe(1)
})

for (const restarts of [false, true]) {
  const when = restarts ? ' after a restart' : ''
  test(`a member’s reply does not go out for somebody else who logs in${when}`, async ({ page }) => {
    // The reply is written by newcomer, while logIn further down signs in member, so the writer
    // and the next person to log in differ.
    await signIn(page, 'newcomer', CAMPING)
    await replyBox(page).fill('We would love the tent')
    await pressAsSessionEnds(page, sendButton(page))
    await expect(page.getByRole('dialog').getByRole('textbox', { name: 'password' })).toBeVisible()
    if (restarts) {
      await expectSaved(page, 'We would love the tent')
      await page.reload()
      await page.getByRole('button', { name: 'Log in' }).first().click()
    }
    await logIn(page)
    // After a restart the other person must not even see the text. Without one the box is not
    // checked, only the notice that the reply was not sent.
    if (restarts) await expect(replyBox(page)).toHaveValue('')
    else await expect(page.getByText('Reply not sent')).toBeVisible()
    expect(await replyCount(page)).toBe(0)
  })
}

test('a visitor learns that somebody else got the thing while they signed in, and can still reply', async ({
  page,
}) => {
  await page.goto(CAMPING)
  await sendAsVisitor(page, 'member@sandbox.test')
  await expect(page.getByRole('textbox', { name: 'password' })).toBeVisible()
  // Falls between the press and the sign-in: the post was free when the visitor replied, so the
  // reply has to be checked again before it goes out.
  await actAs(page, 'moderator', 'POST', '/message', { id: 144, action: 'Outcome', outcome: 'Taken' })
  await logIn(page)
  const failure = page.getByRole('region', { name: 'Reply' }).getByRole('alert')
  await expect(failure).toHaveText('This post has been marked as TAKEN meanwhile.')
  await expect(replyBox(page)).toHaveValue('We would love the tent')
  expect(await replyCount(page)).toBe(0)
  // The notice stops only the automatic send. Pressing Send again after having read it sends the
  // reply although the post is taken.
  await sendButton(page).click()
  await expect(page).toHaveURL(/\/chats\/\d+$/)
  expect(await replyCount(page)).toBe(1)
})

test('a visitor learns the same when a mailed link signs them in', async ({ page }) => {
  await page.goto(CAMPING)
  await sendAsVisitor(page, 'member@sandbox.test')
  await expectSaved(page, 'We would love the tent')
  await actAs(page, 'moderator', 'POST', '/message', { id: 144, action: 'Outcome', outcome: 'Taken' })
  await page.goto('/settings?u=5&k=sandbox')
  await expect(page.getByText('This post has been marked as TAKEN meanwhile.')).toBeVisible()
  await page.goto(CAMPING)
  await expect(replyBox(page)).toHaveValue('We would love the tent')
  expect(await replyCount(page)).toBe(0)
})

test('a reply stays when its post is deleted, and Send says so', async ({ page }) => {
  await signIn(page, 'member', CAMPING)
  await replyBox(page).fill('We would love the tent')
  await actAs(page, 'moderator', 'POST', '/message', { id: 144, action: 'Delete', groupid: 1 })
  await followLink(page, '/about')
  // Leaves the post and returns to it after the deletion, so the text has to survive both the way
  // there and back and the failed Send.
  await page.goBack()
  await sendButton(page).click()
  const failure = page.getByRole('region', { name: 'Reply' }).getByRole('alert')
  await expect(failure).toHaveText("This post isn't there any more.")
  await expect(replyBox(page)).toHaveValue('We would love the tent')
})

test('a visitor finds their reply again after a restart, and takes it back', async ({ page }) => {
  await page.goto(CAMPING)
  await sendAsVisitor(page, 'member@sandbox.test')
  await expectSaved(page, 'We would love the tent')
  await page.reload()
  await expect(replyBox(page)).toHaveValue('We would love the tent')
  // Emptying the box is how the reply is taken back. The saved copy must be gone before the link
  // signs the member in, or it could still be sent from there.
  await replyBox(page).fill('')
  await expect.poll(() => savedState(page)).not.toContain('the tent')
  await page.goto('/settings?u=5&k=sandbox')
  // Shows that the link did sign the member in; without that, a count of 0 would prove nothing.
  await expect(page.getByPlaceholder('Your name')).toHaveValue('Mel Green')
  await page.waitForLoadState('networkidle')
  expect(await replyCount(page)).toBe(0)
})

test('a reply that is changed while it goes out after a reload waits for the next press', async ({
  page,
}) => {
  const sent: string[] = []
  // Notes the text of each send as it is requested, whatever becomes of it, so the list also shows
  // attempts that fail.
  page.on('request', (request) => {
    if (request.url().endsWith('/api/chatmessages')) sent.push(request.postDataJSON().message)
  })
  const ROOMS = '**/api/chat/rooms'
  await askNothing(page)
  await page.goto(CAMPING)
  // Breaks the step before the message itself: no room is opened, so the reply fails without a
  // send and is kept for another try.
  await page.route(ROOMS, (route) => route.abort())
  await sendAsVisitor(page, 'member@sandbox.test')
  await logIn(page)
  await expect(page.getByRole('region', { name: 'Reply' }).getByRole('alert')).toBeVisible()
  await page.unroute(ROOMS)
  const answer = gate()
  await page.route(ROOMS, answer.hold)
  // Set up before the reload, which starts the kept reply off again. The text is changed while
  // this request is held, so the page has begun to send one text when the box already has another.
  const opening = page.waitForRequest(ROOMS)
  await page.reload()
  await opening
  await replyBox(page).fill('We would love it')
  answer.open()
  await page.waitForLoadState('networkidle')
  // The room has been answered by now, but neither the old text nor the new one may go out without
  // a press.
  expect(sent).toEqual([])

  // Only one reply can be kept.
  await followLink(page, '/message/142')
  await replyBox(page).fill('For my daughter')
  await sendButton(page).click()
  await expect(page.getByText('has to be sent again')).toContainText('Camping set')
  await expect.poll(() => sent).toEqual(['For my daughter'])
})

test('a text that was changed after a failure waits for the next press, and a refusal is final', async ({
  page,
}) => {
  await signIn(page, 'member', CAMPING)
  // A connection that fails leaves the reply unsent and open to another try, unlike the refusal
  // with ret 2 further down, which is an answer from the server's side.
  await page.route('**/api/chat/rooms', (route) => route.abort())
  await replyBox(page).fill('We would love the tent')
  await sendButton(page).click()
  await expect(page.getByRole('region', { name: 'Reply' }).getByRole('alert')).toBeVisible()
  await replyBox(page).fill('We have found a tent')
  await expectSaved(page, 'We have found a tent')

  await page.unroute('**/api/chat/rooms')
  const sent: string[] = []
  await page.route('**/api/chatmessages', (route) => {
    sent.push(route.request().postDataJSON().message)
    return route.fulfill({ json: { ret: 2, status: 'Not now' } })
  })
  // Loads another page and waits until it is idle, which gives a kept reply the chance to go out
  // by itself. The changed text must not use it.
  await page.goto('/help')
  await page.waitForLoadState('networkidle')
  await page.goto(CAMPING)
  await expect(replyBox(page)).toHaveValue('We have found a tent')
  // Waits for the member's own data, so that the empty list below is checked on a page that knows
  // who is signed in.
  await expect(page.getByLabel('Your postcode:')).toHaveValue('SB1 1AA')
  expect(sent).toEqual([])
  await sendButton(page).click()
  await expect(page.getByText('Not now')).toBeVisible()
  await page.goto('/help')
  await page.waitForLoadState('networkidle')
  await page.goto(CAMPING)
  await expect(replyBox(page)).toHaveValue('We have found a tent')
  // Still one entry after two more page loads: the refused reply is kept in its box but not tried
  // again.
  expect(sent).toEqual(['We have found a tent'])
})

test('a reply whose post is taken meanwhile, and leaves the list, is not discarded without a question', async ({
  page,
}) => {
  await signIn(page, 'member', '/explore/Ashcombe')
  await card(page, 'Camping set').getByRole('button', { name: 'See details and reply' }).click()
  await replyBox(page).fill('We would love the tent')
  // The list behind the dialog loses this post once it is taken, and the dialog with the text in
  // it has to outlast that.
  await actAs(page, 'moderator', 'POST', '/message', { id: 144, action: 'Outcome', outcome: 'Taken' })
  await sendButton(page).click()
  await expect(page.getByText('This post has been marked as TAKEN meanwhile.')).toBeVisible()
  // Escape has to bring up the question because the box still holds text; Cancel then returns to
  // the reply unchanged.
  await page.keyboard.press('Escape')
  await page
    .getByRole('dialog', { name: 'Discard your changes?' })
    .getByRole('button', { name: 'Cancel' })
    .click()
  await expect(replyBox(page)).toHaveValue('We would love the tent')
})

test('a post that was taken after its list had loaded says so instead of taking a reply', async ({
  page,
}) => {
  await signIn(page, 'member', '/browse/camping')
  const open = card(page, 'Camping set').getByRole('button', { name: 'See details and reply' })
  const dialog = page.getByRole('dialog', { name: /Camping set/ })
  // The list must have loaded with the post still free before it is marked as taken; otherwise
  // there might be no card to click.
  await expect(open).toBeVisible()
  await actAs(page, 'moderator', 'POST', '/message', { id: 144, action: 'Outcome', outcome: 'Taken' })
  await open.click()
  await expect(dialog).toContainText('Sorry, that message is no longer available.')
  await expect(replyBox(page)).toHaveCount(0)
})
