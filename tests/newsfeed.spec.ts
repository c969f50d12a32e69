/*
 * Drives the newsfeed in a browser as members, moderators and support: reading, posting, replying,
 * reporting, and following notifications. Besides the plain paths, the tests stage awkward timing
 * by holding requests, faking or losing answers, or changing data through a second account while
 * the page is open. What they mostly guard is that typed text survives and that nothing is sent
 * twice. Waits for a request are set up before the step that triggers it, and API calls made
 * between page steps have to stay in that order.
 */
import type { Locator, Page, Route } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { followLink } from './helpers/followLink'
import { gate, loseAnswer } from './helpers/requests'
import { expectSaved } from './helpers/savedState'

const PHOTO = 'tests/pictures/turned.jpg'
const GONE = "Sorry, this thread isn't around any more."

const thread = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text })
/**
 * The text filter accepts a part of the text in any case. An assertion on one element fails if
 * several replies match, so the texts passed in have to be distinctive.
 */
const reply = (page: Page, text: string) => page.locator('[id^=reply-]').filter({ hasText: text })
const commentBox = (page: Page | Locator) => page.getByRole('textbox', { name: 'Comment' })
/**
 * Matches by the start of the name, because the unread count is part of it, as in "Notifications,
 * 6 unread".
 */
const bell = (page: Page) => page.getByRole('button', { name: /^Notifications/ })

async function choose(page: Page, entry: string) {
  await button(page, 'Thread options').click()
  await button(page, entry).click()
}

async function scrollToEnd(page: Page, lastText: string) {
  // More threads can arrive after each scroll and move the end further down, so scrolling and
  // checking are repeated together. The short timeout makes the next scroll come soon instead of
  // spending the whole wait at one position.
  await expect(async () => {
    await page.evaluate(() => scrollTo(0, document.body.scrollHeight))
    await expect(thread(page, lastText)).toBeVisible({ timeout: 500 })
  }).toPass()
}

// Every test in this block runs twice, once in a narrow and once in a wide window.
for (const width of [390, 1280]) {
  test.describe(`at ${width} pixels`, () => {
    test.use({ viewport: { width, height: 844 } })

    test('a member reads the feed to its end, changes the area and starts a thread', async ({ page }) => {
      await signIn(page, 'member', '/chitchat')
      await scrollToEnd(page, 'Three things left our loft')
      await expect(page.locator('[id^=thread-]')).toHaveCount(25)
      await expect(page.locator('#thread-18')).toBeAttached()

      await page.getByLabel('Area', { exact: true }).selectOption('Show chitchat within 2 miles')
      await expect(page.locator('#thread-18')).not.toBeAttached()
      await scrollToEnd(page, 'Three things left our loft')
      // Checked again at the end of the feed: further up, the thread could be absent merely
      // because the feed had not got that far.
      await expect(page.locator('#thread-18')).not.toBeAttached()

      const box = page.getByLabel('Chat to nearby trovanars!')
      await box.fill('Looking for the owner of this 🎈')
      await expect(page.getByRole('tooltip')).toContainText('Looking for an item?')

      // The thread is posted while its photo is still on the way.
      const upload = gate()
      await page.route('**/api/image*', upload.hold)
      await button(page, 'Add photo').click()
      await page.locator('input[type=file]').setInputFiles(PHOTO)
      await button(page, 'Post it!').dblclick()
      // Another area would replace what waits for its photo.
      const area = page.getByLabel('Area', { exact: true })
      await expect(area).toBeDisabled()
      // Set up before the gate opens, because waitForRequest sees only requests that start after
      // the call. Requests without a body have null as post data, which the optional chaining
      // turns into false.
      const posted = page.waitForRequest((request) => !!request.postData()?.includes('the owner'))
      upload.open()
      expect((await posted).postDataJSON().message).toBe('Looking for the owner of this \\u{1f388}')
      await expect(box).toHaveValue('')
      await expect(area).toBeEnabled()
      await page.locator('[id^=thread-]').first().scrollIntoViewIfNeeded()
      await button(thread(page, 'this 🎈'), 'ZizuVivo Photo').click()
      await expect(page.getByRole('dialog', { name: 'ZizuVivo Photo' })).toBeVisible()
    })

    test('a member replies with a mention, loves the thread, and edits and deletes the reply', async ({
      page,
    }) => {
      await signIn(page, 'member', '/chitchat/2')
      await commentBox(page).pressSequentially('Thanks 🎈 @pr')
      await expect(page.getByRole('option')).toHaveText(['Priya Nair'])
      // With the list of names open, Enter picks the name and sends nothing. The next Enter, with
      // the list gone, sends the comment.
      await commentBox(page).press('Enter')
      await expect(commentBox(page)).toHaveValue('Thanks 🎈 @Priya Nair ')
      await commentBox(page).press('Enter')
      await expect(reply(page, 'Thanks').locator('.highlight')).toHaveText('@Priya Nair')

      await button(page, 'Love this').first().click()
      await button(page, 'This comment has 4 loves. Who loves this?').click()
      const lovers = page.getByRole('dialog', { name: '4 trovanars love this' })
      await expect(lovers.getByRole('listitem').first()).toContainText('Priya Nair')
      await button(lovers, 'Close').last().click()

      await button(reply(page, 'Thanks'), 'Edit').click()
      await expect(page.getByPlaceholder('Edit your post...')).toHaveValue(/^Thanks 🎈/)
      await page.getByPlaceholder('Edit your post...').fill('Many thanks 🚲')
      const saved = page.waitForRequest((request) => !!request.postData()?.includes('Many thanks'))
      await button(page, 'Save').click()
      expect((await saved).postDataJSON().message).toBe('Many thanks \\u{1f6b2}')

      await button(reply(page, 'Many thanks 🚲'), 'Delete').click()
      await button(page.getByRole('dialog', { name: 'Delete reply from Mel Green' }), 'Confirm').click()
      await expect(reply(page, 'Many thanks')).toBeHidden()
    })

    test('the bell leads to a reply, to the introduction, and marks all as read', async ({ page }) => {
      await signIn(page, 'member', '/chitchat/2')
      await expect(bell(page)).toHaveAccessibleName('Notifications, 6 unread')
      await bell(page).click()
      await page.getByRole('button', { name: /Wendy Marsh commented/ }).click()
      await expect(page).toHaveURL('/chitchat/103')
      await expect(reply(page, 'Come early')).toHaveAttribute('aria-current', 'true')
      await expect(reply(page, 'Come early')).toBeInViewport()

      await bell(page).click()
      await button(page, 'Mark all read').click()
      // A plain string has to equal the whole name, so this fails while any unread count is left.
      await expect(bell(page)).toHaveAccessibleName('Notifications')

      await bell(page).click()
      await page.getByRole('button', { name: /Tell us about yourself!/ }).click()
      await expect(page.getByRole('dialog').getByRole('textbox')).toBeVisible()
    })

    test('a moderator refers a thread and sees deleted replies; support unhides a thread', async ({
      page,
      openAs,
    }) => {
      await signIn(page, 'moderator', '/chitchat/1')
      // The moderator still gets the deleted reply, and only the line through its text tells it
      // from the others.
      await expect(reply(page, 'I sell bicycles').locator('.text')).toHaveCSS(
        'text-decoration-line',
        'line-through',
      )
      await choose(page, 'Refer to WANTED')
      await expect(page.getByRole('link', { name: 'Post a WANTED' })).toHaveAttribute('href', '/find')
      await expect(button(page, 'Delete this warning.')).toBeHidden()

      // A second page with its own account; the moderator's page stays signed in beside it.
      const support = await openAs('support', '/chitchat/12')
      await expect(support.getByText('This has been hidden')).toBeVisible()
      await choose(support, 'Unhide post')
      await expect(support.getByText('This has been hidden')).toBeHidden()

      // The warning is the one the moderator's referral put on thread 1. The moderator had no
      // button to delete it, but support has.
      await support.goto('/chitchat/1')
      await button(support, 'Delete this warning.').click()
      await button(support, 'Confirm').click()
      await expect(support.getByRole('link', { name: 'Post a WANTED' })).toBeHidden()
    })
  })
}

test('a link shows its thread, or says that it is gone', async ({ page }) => {
  await signIn(page, 'member', '/chitchat/104')
  await expect(thread(page, 'mends bicycles')).toBeVisible()
  await expect(page.getByText('I sell bicycles')).toBeHidden()

  // Number-like keys are visited in ascending order, not as written: 7, 9, 10, 12, 16, 17.
  const shows = {
    12: GONE,
    17: GONE,
    7: 'twenty years old',
    9: 'Gwen Holt put up a poster',
    10: 'Unknown item type Hologram',
    16: 'Goodbye everybody',
  }
  for (const [id, text] of Object.entries(shows)) {
    await page.goto(`/chitchat/${id}`)
    await expect(page.getByText(text)).toBeVisible()
    // Each goto starts with a fresh window, so a global of this name could only have been set by
    // something that ran while this thread was shown.
    expect(await page.evaluate(() => 'hacked' in window)).toBe(false)
  }
})

test('a reply keeps its text when Reply is pressed again and when sending fails', async ({ page }) => {
  await signIn(page, 'member', '/chitchat/2')
  const answer = button(reply(page, 'It looks wonderful.'), 'Reply')
  const box = page.getByRole('textbox', { name: 'Reply' })
  await answer.click()
  // The typing below goes to whatever has the focus, so the box must have it first.
  await expect(box).toBeFocused()
  await page.keyboard.type('come by')
  await answer.click()
  // The second press must neither insert the name again nor drop what was typed after it.
  await expect(box).toHaveValue('@Priya Nair come by')

  // The HTTP status is 200 and only ret in the body reports the failure, so the app has to read
  // the body. After one use the route is gone, and the second Enter reaches the server.
  await page.route('**/api/newsfeed', (route) => route.fulfill({ json: { ret: 2, status: 'Not now.' } }), {
    times: 1,
  })
  await box.press('Enter')
  await expect(page.getByRole('article').getByRole('alert')).toBeVisible()
  await box.press('Enter')
  await expect(reply(page, '@Priya Nair come by')).toBeVisible()
  await expect(box).toBeHidden()
})

test('comments that are written while another is sent wait their turn, and are kept', async ({ page }) => {
  await signIn(page, 'member', '/chitchat/2')
  const comment = commentBox(page)
  const slow = gate()
  // The pattern has no query part, so it catches requests to the bare address and leaves reads
  // with parameters alone.
  await page.route('**/api/newsfeed', slow.hold)
  for (const text of ['Well done!', 'Where is it?', 'I live near.']) {
    await comment.pressSequentially(text)
    await comment.press('Enter')
  }
  // Typed but not sent. The answers to the three earlier comments must not clear it from the box.
  await comment.pressSequentially('I could')
  slow.open()
  await expect(reply(page, 'I live near.')).toBeVisible()
  // A count of exactly 1 rules out both a lost comment and one sent twice.
  for (const text of ['Well done!', 'Where is it?', 'I live near.'])
    await expect(page.getByText(text, { exact: true })).toHaveCount(1)
  await expect(comment).toHaveValue('I could')
  // The draft has to be in the saved state before the reload, or there would be nothing to
  // restore. The escaped quote in front shows that the saved text begins with these words.
  await expectSaved(page, '\\"I could')
  await page.reload()
  await expect(comment).toHaveValue('I could')
  await expect(page.getByText('Where is it?')).toHaveCount(1)
})

test('a comment and a reply stay when what they answer is closed or deleted meanwhile', async ({ page }) => {
  await signIn(page, 'member', '/chitchat/2')
  const comment = commentBox(page)
  const answer = page.getByRole('textbox', { name: 'Reply' })
  await comment.fill('Half a comment')
  await button(reply(page, 'It looks wonderful.'), 'Reply').click()
  await answer.fill('Half a reply')

  // Leaves the thread and comes back, so both texts have to outlive the page that held their
  // boxes.
  async function expectTexts(notice: string) {
    await followLink(page, '/about')
    await page.goBack()
    await expect(page.getByText(notice)).toBeVisible()
    await expect(comment).toHaveValue('Half a comment')
    await expect(answer).toHaveValue('Half a reply')
  }
  const close = async (route: Route) => {
    // The real answer is kept except for two fields. With the replies emptied, the comment that
    // the half-written reply belongs to is gone as well, yet its box must still be shown.
    const answer = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, newsfeed: { ...answer.newsfeed, closed: true, replies: [] } } })
  }
  await page.route('**/api/newsfeed?*id=2*', close)
  await expectTexts('This thread is now closed.')
  // Removed before the deletion, since this route would go on reporting the thread as closed and
  // hide that it is gone.
  await page.unroute('**/api/newsfeed?*id=2*')
  await actAs(page, 'admin', 'DELETE', '/newsfeed', { id: 2 })
  await expectTexts(GONE)
})

test('a comment and a reply that nobody would see are not taken for sent', async ({ page }) => {
  await signIn(page, 'member', '/chitchat/2')
  const comment = commentBox(page)
  const answer = page.getByRole('textbox', { name: 'Reply' })
  await button(reply(page, 'It looks wonderful.'), 'Reply').click()
  const expectUnseen = async (box: typeof comment, text: string) => {
    await box.fill(text)
    await box.press('Enter')
    // The notice from the first call can still be on the page during the second, hence the last
    // one.
    await expect(page.getByText('This has been deleted meanwhile').last()).toBeVisible()
    await expect(box).toHaveValue(text)
    await expect(reply(page, text)).toHaveCount(0)
  }
  // The reply goes before its thread: the first check then has a missing reply in a living thread,
  // the second a missing thread.
  await actAs(page, 'admin', 'DELETE', '/newsfeed', { id: 201 })
  await expectUnseen(answer, 'So it does')
  await actAs(page, 'admin', 'DELETE', '/newsfeed', { id: 2 })
  await expectUnseen(comment, 'Well done')
})

test('Refresh asks before it discards a reply whose box has closed', async ({ page }) => {
  await signIn(page, 'member', '/chitchat')
  // Without exact, "Reply" would also match longer names that contain it.
  const answer = page.getByRole('textbox', { name: 'Reply', exact: true })
  await button(reply(page, 'It looks wonderful'), 'Reply').click()
  await answer.fill('Half a reply')
  await page.getByLabel('Area').selectOption('Show chitchat within 50 miles')
  // Changing the area closes the box although the reply it belongs to is still listed, so the text
  // now exists only out of sight. Refresh has to take it into account all the same.
  await expect(answer).toHaveCount(0)
  await expect(reply(page, 'It looks wonderful')).toBeVisible()
  await button(page, 'Refresh').click()
  await button(page.getByRole('dialog', { name: 'Discard your changes?' }), 'Cancel').click()
  await button(reply(page, 'It looks wonderful'), 'Reply').click()
  await expect(answer).toHaveValue('Half a reply')
})

test('a half-written comment is there again after the area was changed', async ({ page }) => {
  await signIn(page, 'member', '/chitchat')
  const comment = commentBox(page.locator('#thread-2'))
  await comment.fill('Half a comment')
  await page.getByLabel('Area').selectOption('Show chitchat within 50 miles')
  await expect(page.locator('#thread-2')).toHaveCount(1)
  await expect(comment).toHaveValue('Half a comment')

  const sending = gate()
  // Holds only the request that carries the comment; other posts to this address go on, so the
  // feed keeps working meanwhile.
  await page.route('**/api/newsfeed', (route) =>
    route.request().postData()?.includes('Half') ? sending.hold(route) : route.continue(),
  )
  await comment.press('Enter')
  await page.getByLabel('Area').selectOption('Show chitchat within 20 miles')
  // The first send has no answer yet, so the text is shown again. The second Enter then falls into
  // an unfinished send, and the count below demands that a single comment comes of both.
  await expect(comment).toHaveValue('Half a comment')
  await comment.press('Enter')
  sending.open()
  await expect(comment).toHaveValue('')
  await expect(reply(page, 'Half a comment')).toHaveCount(1)
})

test('a comment stays in the feed when its thread is deleted meanwhile', async ({ page }) => {
  await signIn(page, 'member', '/chitchat')
  const thread = page.locator('#thread-2')
  await commentBox(thread).fill('Well done')
  await actAs(page, 'admin', 'DELETE', '/newsfeed', { id: 2 })
  await commentBox(thread).press('Enter')
  await expect(thread).toContainText('This has been deleted meanwhile')
  await expect(commentBox(thread)).toHaveValue('Well done')

  // Recording starts after the first attempt, so an empty result means that the second Enter sent
  // nothing: the app already knows that the thread is gone.
  const sent: string[] = []
  page.on('request', (request) => sent.push(request.postData() ?? ''))
  await commentBox(thread).press('Enter')
  await expect(thread).toContainText('This has been deleted meanwhile')
  expect(sent.filter((data) => data.includes('Well done'))).toEqual([])
  // The unsent text was what kept the deleted thread in the feed; once the box is empty, the card
  // goes.
  await commentBox(thread).fill('')
  await expect(thread).not.toBeAttached()
})

test('the feed holds back earlier replies, and a thread is reported and unfollowed', async ({ page }) => {
  // Posted one after the other to fix their order. With four newer replies, the oldest one moves
  // behind the button, which therefore counts 1.
  for (const number of [1, 2, 3, 4])
    await actAs(page, 'moderator', 'POST', '/newsfeed', { message: `Number ${number}`, replyto: 1 })
  await signIn(page, 'member', '/chitchat')
  const card = page.locator('#thread-1')
  await expect(reply(page, 'Number 4')).toBeVisible()
  await expect(reply(page, 'every first Saturday')).toBeHidden()
  await button(card, 'Show earlier reply (1)').click()
  await expect(reply(page, 'every first Saturday')).toBeVisible()

  await button(card, 'Thread options').click()
  await button(card, 'Report this thread or one of its replies').click()
  const submit = button(page, 'Submit Report')
  const reason = page.getByLabel("What don't you like about this?")
  // The dialog takes the focus itself once it has opened.
  await expect(async () => {
    await submit.click()
    // Submitting without a reason leads to the empty field instead of sending. The short timeout
    // lets the click be repeated if the focus went elsewhere.
    await expect(reason).toBeFocused({ timeout: 1000 })
  }).toPass()
  await reason.fill('It is an advertisement')
  await submit.click()
  await expect(page.getByText('One of our volunteers will review it.', { exact: true })).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()

  await button(card, 'Thread options').click()
  await button(card, 'Unfollow this thread').click()
  await expect(card).not.toBeAttached()
})

test("a story's photo is turned, and an event opens its details", async ({ page }) => {
  await signIn(page, 'member', '/chitchat/6')
  await button(page, 'Story photo').click()
  const photo = page.getByRole('dialog').getByRole('img', { name: 'ZizuVivo Photo' })
  // The address is read before turning, since a turned photo is recognised by its changed address.
  const before = await photo.getAttribute('src')
  await button(page, 'Rotate left').click()
  await expect(photo).not.toHaveAttribute('src', before!)

  await page.goto('/chitchat/4')
  await button(page, 'More info').click()
  await expect(page.getByRole('dialog')).toContainText('Village hall')
})

test('a slow double tap loves a thread once', async ({ page }) => {
  const actions: string[] = []
  // Without the g flag, match returns only the first hit, so each request adds at most one action.
  // The capital letter keeps "Unlove" from counting as "Love".
  page.on('request', (request) => actions.push(...(request.postData()?.match(/Love|Unlove|Unfollow/) ?? [])))
  await signIn(page, 'member', '/chitchat/2')
  await button(page, 'Love this').first().click()
  await expect(button(page, 'Unlove this')).toBeVisible()
  // The mouse still rests where the first click landed, now over "Unlove this". A press with click
  // count 2 is what the browser reports for the second half of a double click, and it must not
  // undo the love.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
  // A later action that does get sent. Once its result is visible, an "Unlove" from the second tap
  // would stand between the two in the list.
  await choose(page, 'Unfollow this thread')
  await expect(page.getByText('You have unfollowed this thread.')).toBeVisible()
  expect(actions).toEqual(['Love', 'Unfollow'])
})

test('a reply and a referral are sent once, though their answers are lost', async ({ page }) => {
  await signIn(page, 'moderator', '/chitchat/2')
  const lost: string[] = []
  await page.route('**/api/newsfeed', async (route) => {
    const sent = /Well done|ReferToOffer/.exec(route.request().postData() ?? '')
    if (!sent) return route.continue()
    // Noted before the answer is dropped, so a repeated request would appear twice in the list
    // compared at the end.
    lost.push(sent[0])
    await loseAnswer(route)
  })
  await commentBox(page).fill('Well done')
  await commentBox(page).press('Enter')
  await expect(reply(page, 'Well done')).toBeVisible()
  await expect(commentBox(page)).toHaveValue('')
  await choose(page, 'Refer to OFFER')
  await expect(page.getByRole('link', { name: 'Post an OFFER' })).toBeVisible()
  // A lost answer must not surface as an error, as both actions did take effect.
  await expect(page.getByRole('alert')).toHaveCount(0)
  expect(lost).toEqual(['Well done', 'ReferToOffer'])
})

test('"Mark all read" reaches the oldest, and leaves one that has just come', async ({ page }) => {
  const { id: threadhead } = await actAs(page, 'member', 'POST', '/newsfeed', {
    message: 'Who has a ladder?',
  })
  // Written by another account, so that each comment gives the member a notification.
  const comment = (message: string) =>
    actAs(page, 'backup', 'POST', '/newsfeed', { message, replyto: threadhead, threadhead })
  for (let i = 0; i < 45; i++) await comment(`Answer ${i}`)
  await signIn(page, 'member', '/chitchat')
  // The 45 answers come on top of the 6 notifications that the member starts with: 45 + 6 = 51.
  await expect(bell(page)).toHaveAccessibleName('Notifications, 51 unread')
  await bell(page).click()
  await expect(button(page, 'Mark all read')).toBeVisible()
  // Arrives after the list was opened but before the button is pressed, so the member has not been
  // shown it and it has to stay unread.
  await comment('One more')
  await button(page, 'Mark all read').click()
  await expect(bell(page)).toHaveAccessibleName('Notifications, 1 unread')
  // Asks the server too, because the bell alone could show a number that was only worked out in
  // the page.
  expect(await actAs(page, 'member', 'GET', '/notification', { count: true })).toMatchObject({ count: 1 })
})
