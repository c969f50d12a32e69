/*
 * Drives a member's own posts in a real browser, from the list page, from direct links and from a
 * chat, through promising, editing, marking as taken, withdrawing and reposting. A typical test
 * signs in, acts through a card or its dialog, and then reads the post back over the API, so that
 * both the screen and the stored record are checked. Calls made as an account beside the open page
 * stand for another device, a moderator or another member. Where a failure is wanted, a route is
 * installed before the press that should fail and usually removed before the retry. The expected
 * ids, counts and names hold only if a test starts from the same stored records, whatever the
 * tests before it changed.
 */
import type { Page } from '@playwright/test'
import dayjs from 'dayjs'
import type { Taker } from '../src/records/message'
import { actAs, expect, signIn, signInThroughDialog, test } from './helpers/app'
import { button, confirmDialog } from './helpers/buttons'
import { chatParts } from './helpers/chat'
import { installClock } from './helpers/clock'
import { followLink } from './helpers/followLink'
import { crash, endSession, loseAnswer, pressAsSessionEnds } from './helpers/requests'

const PHOTO = 'tests/pictures/turned.jpg'
const cardOf = (page: Page, id: number) => page.locator(`#post-${id}`)
/**
 * Reads the post as the server holds it, with the owner's account, so an assertion on it does not
 * depend on what the page has refreshed so far.
 */
const fetchPost = async (page: Page, id: number) =>
  (await actAs(page, 'member', 'GET', '/message', { id })).message

/**
 * Scrolling also waits for the card to be attached. What comes back is a locator and not an
 * element, so it is looked up again at each use and survives a redraw of the list.
 */
async function showCard(page: Page, id: number) {
  await cardOf(page, id).scrollIntoViewIfNeeded()
  return cardOf(page, id)
}

test('a member promises an item, changes the time and takes the promise back', async ({ page }) => {
  await signIn(page, 'member', '/myposts')
  const card = await showCard(page, 171)
  await card.getByRole('button', { name: /Standing lamp/ }).click()
  const reply = card.getByRole('listitem').filter({ hasText: 'Dana Crook' })
  await button(reply, 'Promise').click()

  const dialog = page.getByRole('dialog')
  // The promise is first made without a time. That is why the card then offers "Set time", and
  // "Change time" only once a time has been saved.
  await confirmDialog(page, 'Promise')
  await button(card, 'Set time').click()
  const day = dayjs().add(3, 'day')
  await dialog.getByLabel('Handover on:').fill(day.format('YYYY-MM-DD'))
  // A day alone is incomplete, so the dialog asks for the time before anything is saved.
  await expect(dialog.getByText('Please add a time.')).toBeVisible()
  await dialog.getByLabel('at:').fill('21:00')
  // An hour such as 21:00 brings up a remark but does not block saving, as the next step shows.
  await expect(dialog.getByText('early/late time')).toBeVisible()
  await confirmDialog(page, 'Save')
  // The two dots match any two characters, which leaves room for an ordinal ending: "Friday 14",
  // then "th", then " 21:00".
  await expect(card).toContainText(new RegExp(`${day.format('dddd D')}.. 21:00`))

  await button(card, 'Change time').click()
  await expect(dialog.getByRole('heading')).toHaveText('Arrange the handover')
  await dialog.getByLabel('at:').fill('14:30')
  await confirmDialog(page, 'Save')
  await expect(card).toContainText(new RegExp(`${day.format('dddd D')}.. 14:30`))

  await button(reply, 'Unpromise').click()
  // Since a time was arranged, cancelling the handover is ticked beforehand, and the test leaves
  // it so.
  await expect(dialog.getByLabel(/Cancel handover/)).toBeChecked()
  await confirmDialog(page, 'Unpromise')
  await expect(card).not.toContainText('Promised')
  await reply.getByRole('button', { name: /Chat$/ }).click()
  await expect(page.getByText('You promised')).toBeVisible()
  await expect(page.getByText('You cancelled your promise')).toBeVisible()
})

// Types key by key instead of using fill, because the states of interest are the half typed ones.
// A date or time input reports an empty value until its parts are complete, so the dialog has to
// tell "nothing entered" from "not finished".
test('a time without a day, and a day that is half typed, are asked about', async ({ page }) => {
  await signIn(page, 'member', '/mypost/171/promise')
  const dialog = page.getByRole('dialog')
  const promise = button(dialog, 'Promise')
  const day = dialog.getByLabel('Handover on:')
  const time = dialog.getByLabel('at:')
  const demand = dialog.getByText('Please add a day.')
  const inThreeDays = dayjs().add(3, 'day')
  await dialog.getByLabel('...to:').selectOption('Dana Crook')
  await expect(promise).toBeEnabled()

  await time.pressSequentially('1830')
  await expect(demand).toBeVisible()
  await expect(promise).toBeDisabled()
  // Removes one part of the time again. The field is now half typed, so there is no time that
  // would need a day, and the demand for a day goes away.
  await time.press('Backspace')
  await expect(demand).toBeHidden()
  // Moving the focus to the other field is what brings up the question about the unfinished time.
  await day.focus()
  await expect(dialog.getByText('Please add a time.')).toBeVisible()
  await expect(promise).toBeDisabled()

  // Month and day without a year still give no date. While the member is typing there, the dialog
  // must not complain yet.
  await day.pressSequentially(inThreeDays.format('MMDD'))
  await expect(demand).toBeHidden()
  // The forced click skips Playwright's wait for an enabled button, which could otherwise hold the
  // test up here. The press must bring up the demand for a day, not make a promise.
  await promise.click({ force: true })
  await expect(demand).toBeVisible()
  // Enter in a half typed field must not submit the dialog either, so it has to stay open.
  await day.press('Enter')
  await expect(dialog).toBeVisible()

  await time.pressSequentially('1830')
  // This order of digits suits a field that shows the month first, then the day, then the year.
  await day.pressSequentially(inThreeDays.format('MMDDYYYY'))
  await expect(time).toHaveValue('18:30')
  await expect(demand).toBeHidden()
  await confirmDialog(page, 'Promise')
  const { trysts } = await actAs(page, 'member', 'GET', '/tryst')
  // The list may hold other handovers, so it is enough that one of them falls on the chosen day.
  expect(trysts).toContainEqual(
    expect.objectContaining({
      arrangedfor: expect.stringContaining(inThreeDays.format('YYYY-MM-DD')),
    }),
  )
})

test('a member corrects a post, lists its takers and marks it as taken', async ({ page }) => {
  await signIn(page, 'member', '/myposts')
  const card = await showCard(page, 172)
  const dialog = page.getByRole('dialog')
  await button(card, 'Edit').click()
  await dialog.getByLabel('Please give a few details:').fill('Cherry tomatoes 🍅')
  // A partial postcode is refused, whereas an empty field, tried next, means that the post keeps
  // its present place.
  await dialog.getByLabel('Postcode:').fill('SB9')
  await button(dialog, 'Save').click()
  await expect(dialog.getByText('Please choose a postcode.')).toBeVisible()
  await dialog.getByLabel('Postcode:').fill('')
  await expect(dialog.getByText('The post stays at SB1 1AA')).toBeVisible()
  // The moderator renames the item while the edit dialog is open. Saving the dialog must not put
  // the old name back, which is why the new name is expected below along with the member's text.
  await actAs(page, 'moderator', 'PATCH', '/message', { id: 172, item: 'Tomato seedlings' })
  await confirmDialog(page, 'Save')
  // The double backslash stands for a single one in the stored text: the tomato is kept as its
  // code point 1f345 in escaped form, not as the character itself.
  expect(await fetchPost(page, 172)).toMatchObject({
    item: { name: 'Tomato seedlings' },
    textbody: 'Cherry tomatoes \\u{1f345}',
    availableinitially: 5,
    availablenow: 2,
  })

  await button(card, 'Mark as TAKEN').click()
  // Two were left. User 8 takes one, so the card must show one left.
  await dialog.getByLabel('Who took some?').selectOption('8')
  await confirmDialog(page, 'Mark as TAKEN')
  await expect(card).toContainText('1 left')

  await button(card, 'Mark as TAKEN').click()
  await expect(dialog.getByRole('listitem')).toHaveCount(3)
  // Nothing has been changed in the reopened dialog yet, so there is nothing to submit.
  await expect(button(dialog, 'Mark as TAKEN')).toBeDisabled()
  const takers = dialog.getByRole('listitem')
  await button(takers.last(), 'Fewer').click()
  // Four of the five are given away at this point. "Fewer" on the last taker makes that three, and
  // the two clicks on "More" make it five, which leaves the stored availablenow at 0.
  await button(takers.first(), 'More').click({ clickCount: 2 })
  await takers
    .last()
    .getByRole('button', { name: /thumbs down/ })
    .click()
  // The thumbs down opens a second dialog above the first. The locator matches both, so the upper
  // one is addressed with last() until it is closed.
  await expect(dialog).toHaveCount(2)
  await button(dialog.last(), 'Close').first().click()
  await button(dialog, 'Happy').click()
  await confirmDialog(page, 'Mark as TAKEN')
  // With none left the post is finished and leaves the open ones. The button for old OFFERs has to
  // be pressed before its card can be found again.
  await expect(card).toBeHidden()
  expect(await fetchPost(page, 172)).toMatchObject({ availablenow: 0, outcomes: [{ outcome: 'Taken' }] })
  await page.getByRole('button', { name: /^\+\d+ old OFFER/ }).click()
  await expect((await showCard(page, 172)).getByText('Taken', { exact: true })).toBeVisible()
})

test('a post from another device is there when its member comes back to the page', async ({ page }) => {
  await signIn(page, 'member', '/myposts')
  await showCard(page, 172)
  // Leaves through a link and returns with goBack, so the page is revisited rather than opened
  // anew. A list kept from the first visit would lack the new post.
  await followLink(page, '/about')
  const post = { msgtype: 'Offer', item: 'Footstool', textbody: 'Soft', location: 'SB1 1AA' }
  const { id } = await actAs(page, 'member', 'PUT', '/message', post)
  const joining = { action: 'JoinAndPost', id, email: 'member@sandbox.test' }
  // The PUT creates the post and yields its id, which this second call needs to submit it.
  await actAs(page, 'member', 'POST', '/message', joining)
  await page.goBack()
  // Attached is enough, since the card may lie outside the visible part of the list.
  await expect(page.getByText('Footstool')).toBeAttached()
})

test('a member reposts a post elsewhere, and resends a rejected one', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 900 })
  await signIn(page, 'member', '/myposts')
  const card = await showCard(page, 177)
  // The account of its only replier is gone.
  await expect(card).not.toContainText('1 reply')
  await card.getByRole('button', { name: /encyclopaedias/ }).click()
  await expect(card).toContainText('No replies yet.')
  await button(card, 'Repost').click()
  await expect(page.getByLabel('What is it?')).toHaveValue('Set of encyclopaedias')
  // Changing the form leaves a draft behind, and this is what makes "Edit and Resend" ask below
  // whether to discard it.
  await page.getByLabel('What is it?').fill('Atlas')

  await page.goBack()
  await button(await showCard(page, 174), 'Edit and Resend').click()
  await confirmDialog(page, 'Discard draft')
  await expect(page.getByLabel('What is it?')).toHaveValue('Half a bag of cement')
  await sendTo(1)
  // toMatchObject compares the length of arrays too, so the post must be in exactly one group and
  // wait there for approval.
  expect((await fetchPost(page, 174)).groups).toMatchObject([{ groupid: 1, collection: 'Pending' }])

  await page.goto('/mypost/177/repost')
  await sendTo(2)
  expect((await fetchPost(page, 177)).groups).toMatchObject([{ groupid: 2, collection: 'Pending' }])

  async function sendTo(groupid: number) {
    await button(page, 'Next').click()
    // The form proposes community 1 in both runs. Sending to 2 therefore shows that the member's
    // choice is stored and not the proposal.
    await expect(page.getByLabel('Community')).toHaveValue('1')
    await page.getByLabel('Community').selectOption(String(groupid))
    await button(page, 'Next').click()
    await button(page, 'Trovana it!').click()
    await expect(page.getByRole('heading', { name: 'Thanks for trovaning!' })).toBeVisible()
  }
})

test('a link from a mail asks for a sign-in, opens its dialog once, and ends with a request to donate', async ({
  page,
}) => {
  await signInThroughDialog(page, 'member', '/mypost/173/completed')
  const dialog = page.getByRole('dialog', { name: /Wheelbarrow/ })
  await expect(dialog).toHaveCount(1)
  // Once the dialog is open, the action is gone from the address, so that loading this address
  // again does not ask for the dialog a second time.
  await expect(page).toHaveURL('/mypost/173')
  await button(dialog, 'Mark as RECEIVED').click()
  await expect(page.getByRole('dialog', { name: /Please help keep/ })).toBeVisible()
})

test('a link tells a failure, a missing post and a post of another account apart', async ({ page }) => {
  // Has to be in place before the sign-in, because that already opens the link and loads the post.
  await page.route('**/api/message?*', crash)
  await signIn(page, 'newcomer', '/mypost/171/withdraw')
  await expect(button(page, 'Try again')).toBeVisible()
  // With the failure gone, the same link gives a different answer: the post exists but belongs to
  // another account, and the message names the account that is signed in.
  await page.unroute('**/api/message?*')
  await button(page, 'Try again').click()
  await expect(page.getByText("That post wasn't made from newcomer@sandbox.test.")).toBeVisible()
  await page.goto('/mypost/99999')
  await expect(page.getByText("we couldn't find that message")).toBeVisible()
})

test('unread counts and saved searches do not wait for the last page of posts', async ({ page }) => {
  // A handler that neither answers nor continues leaves the request hanging. Later pages of posts,
  // whose requests carry a context, thus stay pending for the whole test.
  await page.route(/\/api\/messages\?.*context/, () => {})
  await page.route('**/api/usersearch?*', async (route) => {
    const json = await (await route.fetch()).json()
    // A slash and a question mark would change the meaning of an address, so the link must carry
    // them escaped: "a/b?c" becomes "a%2Fb%3Fc".
    json.usersearches[0].term = 'a/b?c'
    await route.fulfill({ json })
  })
  await signIn(page, 'member', '/myposts')
  await expect(cardOf(page, 176)).toContainText('2 unread')

  const searches = page.getByRole('region', { name: 'Your Searches' }).getByRole('link')
  // An array here demands exactly three links in this order, the most recent search first.
  await expect(searches).toHaveText([/0 days ago/, /1 day ago/, /90 days ago/])
  await expect(searches.first()).toHaveAttribute('href', '/browse/a%2Fb%3Fc')
  await button(page, 'Delete this search: cot').click()
  await expect(searches).toHaveCount(2)
})

for (const path of ['/myposts', '/mypost/173'])
  test(`a first reply shows on ${path} while that is open`, async ({ page }) => {
    await page.setViewportSize({ width: 390, height: 4000 })
    // The clock is installed before the page loads, so that the page's own timers run on it and
    // can be moved forward later.
    const clock = await installClock(page)
    await signIn(page, 'member', path)
    const card = page.getByRole('article').filter({ hasText: 'Wheelbarrow' })
    // Waits until the unread counts have arrived. Without this, the next check would also pass on
    // a page that had not loaded them yet.
    await expect(page.getByRole('link', { name: /^Chats, \d+ unread/ })).toBeVisible()
    await expect(card).not.toContainText('unread')

    const room = { userid: 5, chattype: 'User2User' }
    const { id: roomid } = await actAs(page, 'newcomer', 'PUT', '/chat/rooms', room)
    // refmsgid ties the chat message to post 173, and without that tie the card would have no
    // reply to count.
    const reply = { roomid, message: 'Mine has no tyre at all', refmsgid: 173 }
    await actAs(page, 'newcomer', 'POST', '/chatmessages', reply)
    // Moves the page's clock on by 31 seconds instead of waiting that long, which must be enough
    // for the page to look for news by itself.
    await clock.skip(31_000)
    await expect(card).toContainText('1 unread')
    // The two addresses show a reply differently, either as a count or with its text, so one of
    // them suffices.
    await expect(card).toContainText(/1 reply|no tyre/)
  })

test('an outcome whose answer was lost is recorded once', async ({ page }) => {
  await signIn(page, 'member', '/mypost/173/received')
  const dialog = page.getByRole('dialog', { name: /Wheelbarrow/ })
  await button(dialog, 'Happy').click()
  // Reads of the post are cut off from inside the handler, hence only once the outcome is being
  // sent. The dialog can then neither see the answer nor look up whether the outcome was stored.
  await page.route('**/api/message', async (route) => {
    // The connection stays broken for a while.
    await page.route('**/api/message?*', (reading) => reading.abort())
    await loseAnswer(route)
  })
  await button(dialog, 'Mark as RECEIVED').click()
  await expect(dialog.getByRole('alert')).toBeVisible()
  await page.unrouteAll()
  // The outcome may already be stored from the first press. Pressing again must end with one
  // outcome on the post, not two.
  await button(dialog, 'Mark as RECEIVED').click()
  await expect(dialog).toBeHidden()
  expect((await fetchPost(page, 173)).outcomes).toHaveLength(1)
})

// The second entry names the button that confirms the dialog. It falls back to the action itself,
// so "Withdraw" is confirmed with "Withdraw", but "Edit" with "Save".
for (const [action, ok = action] of [
  ['Mark as TAKEN'],
  ['Withdraw'],
  ['Promise'],
  ['Unpromise'],
  ['Edit', 'Save'],
] as const)
  test(`${action} does nothing about an item that was given away on another device`, async ({ page }) => {
    // Only "Unpromise" needs a promise to act on. It is made before the sign-in, so that the page
    // already knows of it when it loads.
    const promised = action === 'Unpromise' ? [{ userid: 22 }] : []
    for (const { userid } of promised) {
      await actAs(page, 'member', 'POST', '/message', { id: 171, action: 'Promise', userid })
    }
    await signIn(page, 'member', '/myposts')
    const card = await showCard(page, 171)
    await card.getByRole('button', { name: /Standing lamp/ }).click()
    await button(card, action).first().click()
    const dialog = page.getByRole('dialog')
    if (action === 'Mark as TAKEN') await dialog.getByRole('combobox').selectOption('Someone else')
    // The item is given away after the dialog was opened and before it is confirmed, so the dialog
    // works from an outdated view of the post.
    await actAs(page, 'member', 'POST', '/message', { id: 171, action: 'Outcome', outcome: 'Taken' })
    await button(dialog, ok).click()
    await expect(dialog.getByRole('alert')).toHaveText('This post has been marked as TAKEN meanwhile.')
    // Arrays must match in length. A second outcome from "Withdraw", a new promise from "Promise"
    // or a missing one after "Unpromise" would therefore fail here.
    expect(await fetchPost(page, 171)).toMatchObject({ outcomes: [{ outcome: 'Taken' }], promises: promised })
  })

test('Mark as TAKEN asks for a sign-in that ends while it is sent, and then goes on', async ({ page }) => {
  await signIn(page, 'member', '/myposts')
  await button(await showCard(page, 171), 'Mark as TAKEN').click()
  const dialog = page.getByRole('dialog', { name: 'Standing lamp' })
  await dialog.getByRole('combobox').selectOption('Someone else')
  // Marking as taken sends the taker first and the outcome afterwards. The handler lets the AddBy
  // request through, ends the session before handing back its answer, and so makes the step after
  // it fail. Other requests fall through unchanged.
  await page.route('**/api/message', async (route) => {
    if (!route.request().postData()?.includes('AddBy')) return route.fallback()
    const response = await route.fetch()
    await endSession(page)
    return route.fulfill({ response })
  })
  await button(dialog, 'Mark as TAKEN').click()
  await signInThroughDialog(page, 'member', '/myposts')
  // The route is still installed, so another AddBy would run endSession again. The second press
  // has to go on from the outcome, with the taker it has already recorded.
  await button(dialog, 'Mark as TAKEN').click()
  await expect(dialog).toBeHidden()
  expect(await fetchPost(page, 171)).toMatchObject({ outcomes: [{ outcome: 'Taken' }] })
})

test('a promise that was taken back is made again, though its time could not be saved before', async ({
  page,
}) => {
  await signIn(page, 'member', '/myposts')
  const card = await showCard(page, 171)
  await card.getByRole('button', { name: /Standing lamp/ }).click()
  const reply = card.getByRole('listitem').filter({ hasText: 'Dana Crook' })
  const dialog = page.getByRole('dialog')
  await button(reply, 'Promise').click()
  await dialog.getByLabel('Handover on:').fill(dayjs().add(3, 'day').format('YYYY-MM-DD'))
  await dialog.getByLabel('at:').fill('14:30')
  // Requests with a body fail and reads pass. The promise itself is saved through another address,
  // so it stands although its time does not.
  await page.route('**/api/tryst', (route) => (route.request().postData() ? crash(route) : route.continue()))
  await button(dialog, 'Promise').click()
  await expect(dialog.getByRole('alert')).toBeVisible()
  await page.unroute('**/api/tryst')
  await button(dialog, 'Cancel').click()

  // The card offers "Unpromise" although the dialog was cancelled, because the promise had already
  // gone through.
  await button(reply, 'Unpromise').click()
  await confirmDialog(page, 'Unpromise')
  await button(reply, 'Promise').click()
  await confirmDialog(page, 'Promise')
  expect((await fetchPost(page, 171)).promises).toHaveLength(1)
})

// Priya Nair has a handover, so her time is filled in. After it is edited to 15:30, switching to
// Dana Crook must empty the field, or his promise would carry a time agreed with somebody else.
test('a changed time is not proposed to a member with whom none was arranged', async ({ page }) => {
  await signIn(page, 'member', '/mypost/171/promise')
  const dialog = page.getByRole('dialog')
  const member = dialog.getByLabel('...to:')
  const time = dialog.getByLabel('at:')
  await member.selectOption('Priya Nair')
  await expect(time).not.toHaveValue('')
  await time.fill('15:30')
  await member.selectOption('Dana Crook')
  await expect(time).toHaveValue('')
})

test('a promise can be taken back after its post was withdrawn', async ({ page }) => {
  await actAs(page, 'member', 'POST', '/message', { id: 176, action: 'Outcome', outcome: 'Withdrawn' })
  const { promises } = await fetchPost(page, 176)
  await signIn(page, 'member', '/chats')
  const { dialog, open, messages } = chatParts(page)
  await open('Wendy Marsh')
  await button(messages, 'Unpromise').first().click()
  await button(dialog, 'Unpromise').click()
  await expect(dialog).toBeHidden()
  // Compared with the count read before, so the test does not depend on how many promises the post
  // had.
  expect((await fetchPost(page, 176)).promises).toHaveLength(promises.length - 1)
})

test('Repost does not offer an item again that was given away on another device', async ({ page }) => {
  await signIn(page, 'member', '/myposts')
  const card = await showCard(page, 177)
  await card.getByRole('button', { name: /encyclopaedias/ }).click()
  // The card was drawn before the item was given away, so it still offers "Repost". The press has
  // to check the post's present state and stay on this page.
  await expect(button(card, 'Repost')).toBeVisible()
  await actAs(page, 'member', 'POST', '/message', { id: 177, action: 'Outcome', outcome: 'Taken' })
  await button(card, 'Repost').click()
  await expect(page.getByText('This post has been marked as TAKEN meanwhile.')).toBeVisible()
  await expect(page).toHaveURL('/myposts')
})

test('a taker whose answer was lost can be replaced by another', async ({ page }) => {
  await signIn(page, 'member', '/mypost/171/taken')
  const dialog = page.getByRole('dialog', { name: /Standing lamp/ })
  const chooser = dialog.getByLabel('Please tell us who took this item:')
  // Takes the second option by position, since the test does not care who it is, only that this
  // person is replaced later.
  await chooser.selectOption({ index: 1 })
  // The request reaches the server and only its answer is lost, so the first taker may be stored
  // although the dialog reports a failure.
  await page.route('**/api/message', loseAnswer)
  await button(dialog, 'Mark as TAKEN').click()
  await expect(dialog.getByRole('alert')).toBeVisible()
  await page.unroute('**/api/message')
  await button(dialog, 'Change').click()
  await chooser.selectOption('Someone else')
  await button(dialog, 'Mark as TAKEN').click()
  await expect(dialog).toBeHidden()
  // Exactly one entry may remain. "Someone else" is stored with a null userid, and the first taker
  // must be gone.
  expect((await fetchPost(page, 171)).by).toMatchObject([{ userid: null, count: 1 }])
})

test('takers that were listed on another device stay', async ({ page }) => {
  const take = (id: number, userid: number, count: number) =>
    actAs(page, 'member', 'POST', '/message', { id, action: 'AddBy', userid, count })
  // Turns the list of takers into an object from userid to count, which makes comparisons
  // independent of order. A null userid becomes the key "null", as in the last check of this test.
  const takersOf = async (id: number) =>
    Object.fromEntries(
      (await fetchPost(page, id)).by.map((taker: { userid: number; count: number }) => [
        taker.userid,
        taker.count,
      ]),
    )
  await signIn(page, 'member', '/mypost/172/taken')
  // Matches the titles of both posts, because the same locator serves post 172 here and post 171
  // in the step below.
  const dialog = page.getByRole('dialog', { name: /Tomato plants|Standing lamp/ })
  const before = await takersOf(172)
  await dialog.getByLabel('Who took some?').selectOption('8')
  await take(172, 25, 1)
  await button(dialog, 'Mark as TAKEN').click()
  await expect(dialog).toBeHidden()
  // The taker added from the other device while the dialog was open must be kept beside the one
  // chosen in it. Two were left, so there is room for both.
  expect(await takersOf(172)).toEqual({ ...before, 8: 1, 25: 1 })

  await test.step('and show where there were not that many', async () => {
    await page.goto('/mypost/171/taken')
    await dialog.getByLabel('Please tell us who took this item:').selectOption('Someone else')
    await take(171, 25, 1)
    await button(dialog, 'Mark as TAKEN').click()
    await expect(dialog.getByRole('alert')).toBeVisible()
    // The one item has already gone to user 25, so the choice cannot be stored. The dialog lists
    // both, the stored taker and the unsaved one, and leaves the member to sort it out.
    await expect(dialog.getByRole('listitem')).toHaveCount(2)
    expect(await takersOf(171)).toEqual({ 25: 1 })
    await button(dialog, 'Change').first().click()
    await dialog.getByLabel('Please tell us who took this item:').selectOption('Someone else')
    await button(dialog, 'Mark as TAKEN').click()
    await expect(dialog).toBeHidden()
    expect(await takersOf(171)).toEqual({ null: 1 })
  })
})

test('takers who could not be taken off are still listed', async ({ page }) => {
  await signIn(page, 'member', '/mypost/172/taken')
  const dialog = page.getByRole('dialog', { name: /Tomato plants/ })
  const takers = dialog.getByRole('listitem')
  await expect(takers).toHaveCount(2)
  // A dialog that a link has opened takes no presses at first.
  await expect(button(takers, 'Fewer').first()).toBeEnabled()
  // all() takes the matches as they are at that moment and does not wait, so the count above has
  // to be settled first. Each taker is then lowered until the button is disabled, that is, down to
  // none.
  for (const fewer of await button(takers, 'Fewer').all()) while (await fewer.isEnabled()) await fewer.click()
  await page.route('**/api/message', (route) =>
    route.request().postData() ? crash(route) : route.continue(),
  )
  await button(dialog, 'Mark as TAKEN').click()
  await expect(dialog.getByRole('alert')).toBeVisible()
  // The removal failed, so both takers must still be shown for the second attempt, which is
  // expected to leave the stored list empty.
  await expect(takers).toHaveCount(2)
  await page.unroute('**/api/message')
  await button(dialog, 'Mark as TAKEN').click()
  await expect(dialog).toBeHidden()
  expect((await fetchPost(page, 172)).by).toEqual([])
})

test('an edit whose answer was lost can be taken back', async ({ page }) => {
  await signIn(page, 'member', '/myposts')
  const before = await fetchPost(page, 172)
  await button(await showCard(page, 172), 'Edit').click()
  const dialog = page.getByRole('dialog')
  const details = dialog.getByLabel('Please give a few details:')
  const text = await details.inputValue()
  await details.fill('Cherry tomatoes')
  await button(dialog, 'Fewer').click()
  await page.route('**/api/message', loseAnswer)
  await button(dialog, 'Save').click()
  await expect(dialog.getByRole('alert').filter({ hasText: 'may have gone through' })).toBeVisible()
  await page.unroute('**/api/message')
  // Shows that the edit was stored in spite of the alert: the text is new, and one press on
  // "Fewer" took the count from 2 to 1.
  expect(await fetchPost(page, 172)).toMatchObject({ textbody: 'Cherry tomatoes', availablenow: 1 })

  // Puts the form back to what it held when it was opened. A dialog that compared only with that
  // first state would find no change and send nothing, and the lost edit would stay.
  await details.fill(text)
  await button(dialog, 'More').click()
  await confirmDialog(page, 'Save')
  const { textbody, availablenow, availableinitially } = before
  expect(await fetchPost(page, 172)).toMatchObject({ textbody, availablenow, availableinitially })
})

test('those who took some stay listed when the sign-in ends before another is added', async ({ page }) => {
  const takers = async () => (await fetchPost(page, 172)).by.map(({ userid }: Taker) => userid)
  await signIn(page, 'member', '/mypost/172/taken')
  const before = await takers()
  const dialog = page.getByRole('dialog', { name: /Tomato plants/ })
  await dialog.getByLabel('Who took some?').selectOption('25')
  // The session ends around this press, so the dialog has to survive the new sign-in with the
  // chosen taker still in it.
  await pressAsSessionEnds(page, button(dialog, 'Mark as TAKEN'))
  await signInThroughDialog(page, 'member', '/mypost/172')
  await button(dialog, 'Mark as TAKEN').click()
  await expect(dialog).toBeHidden()
  // The earlier takers must be there in their old order with the new one at the end, each listed
  // once.
  expect(await takers()).toEqual([...before, 25])
})

test('an edit of a post that waits for approval is saved after a new sign-in', async ({ page }) => {
  // Sent back before the member signs in, so the page loads the post in its waiting state.
  await actAs(page, 'moderator', 'POST', '/message', { id: 172, action: 'BackToPending' })
  await signIn(page, 'member', '/myposts')
  await button(await showCard(page, 172), 'Edit').click()
  const dialog = page.getByRole('dialog', { name: /Tomato plants/ })
  await dialog.getByLabel('Please give a few details:').fill('Cherry tomatoes')
  await pressAsSessionEnds(page, button(dialog, 'Save'))
  await signInThroughDialog(page, 'member', '/myposts')
  await confirmDialog(page, 'Save')
  expect(await fetchPost(page, 172)).toMatchObject({ textbody: 'Cherry tomatoes' })
})

test('of two photos for a post, the one that failed is there to be tried again', async ({ page }) => {
  await signIn(page, 'member', '/myposts')
  await button(await showCard(page, 171), 'Edit').click()
  const dialog = page.getByRole('dialog')
  const photos = button(dialog, 'Remove this photo')
  await expect(photos).toHaveCount(1)
  await button(dialog, 'Add more photos').click()
  await expect(button(dialog, 'Browse')).toBeInViewport({ ratio: 0.98 })
  // Fails a single upload and lets the next through. With one photo there already, two are shown
  // after the first round and three after the retry.
  await page.route('**/api/image', crash, { times: 1 })
  // The wait starts before the click and is awaited after it, since the event could otherwise fire
  // before anyone listens.
  const chooser = page.waitForEvent('filechooser')
  await button(dialog, 'Browse').click()
  await (await chooser).setFiles([PHOTO, PHOTO])
  await expect(photos).toHaveCount(2)
  // No progress bar means both uploads have ended, so the failed one can now be judged.
  await expect(dialog.getByRole('progressbar')).toHaveCount(0)
  await expect(button(dialog, 'Try again')).toBeInViewport({ ratio: 0.98 })
  await button(dialog, 'Try again').click()
  await expect(photos).toHaveCount(3)
  await expect(button(dialog, 'Browse')).toBeHidden()
})

test('posts that fail to load are not shown as empty lists, and can be asked for again', async ({ page }) => {
  await page.route('**/api/messages?*', crash)
  await signIn(page, 'member', '/myposts')
  const offers = page.getByRole('region', { name: 'Your OFFERs' })
  // Waiting for the button first gives the next check its meaning, because the region would also
  // be hidden while the page was still loading.
  await expect(button(page, 'Try again')).toBeVisible()
  await expect(offers).toBeHidden()
  await page.unroute('**/api/messages?*')
  await button(page, 'Try again').click()
  await expect(offers).toContainText('Office chair')
})
