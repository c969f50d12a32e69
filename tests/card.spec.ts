/*
 * Drives the queue of pending posts as a moderator sees it, checking that buttons stay reachable
 * on several screens and that nothing is done to a post, photo or member on the strength of stale
 * knowledge. The browser is signed in as `moderator`, while `actAs` makes a second account,
 * `backup`, change the same data behind the page's back. The order of the two is the point of
 * these tests: a change made after the page has loaded is one that it can't know of yet.
 * Listeners, routes and waits are therefore set up before the click whose request they concern,
 * and a clock is installed before signing in.
 */
import type { Locator, Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { installClock } from './helpers/clock'
import { followLink } from './helpers/followLink'
import { beforeRereading } from './helpers/requests'

const QUEUE = '/tendrix/messages/pending'

/**
 * The search stays inside one card, and `exact` keeps a short name from matching a longer one. A
 * locator is looked up anew at each use, so once "More" has turned into "Less" the locator for
 * "More" finds nothing.
 */
const button = (page: Page, id: number, name: string) =>
  page.locator(`#post-${id}`).getByRole('button', { name, exact: true })

/** Nothing lies over the middle of any of them. A trial click would scroll until that is so. */
async function expectFree(...targets: Locator[]) {
  for (const target of targets) {
    // Runs in the browser. Both calls use viewport coordinates, so they fit together. For a point
    // outside the viewport `elementFromPoint` gives null, and `contains(null)` is false, so a
    // target off the screen does not count as free. An icon inside a button does, because the
    // button contains it.
    const isFree = (element: Element) => {
      const { x, y, width, height } = element.getBoundingClientRect()
      return element.contains(document.elementFromPoint(x + width / 2, y + height / 2))
    }
    // Polls because an overlay or a scroll may still be moving. The second argument names the
    // locator in the failure, which would otherwise just say that false is not true.
    await expect.poll(() => target.evaluate(isFree), String(target)).toBe(true)
  }
}

/** Scrolls through the first screens of the queue, and lists each position where a thumb could go wrong. */
async function findMisplacedButtons() {
  // This function is handed to `page.evaluate` and runs in the browser, so it can use browser
  // globals but no constant or helper of this module.
  const faults: string[] = []
  // Visits 50 positions, from 0 to 3430 in steps of 70.
  for (let y = 0; y < 3500; y += 70) {
    scrollTo(0, y)
    // Scroll handlers run before the animation frame callbacks of the same frame, so after this
    // wait a bar that reacts to scrolling has had its chance to move.
    await new Promise(requestAnimationFrame)
    // The filter does two jobs: it notes each bar that lies over its own card's text, and it keeps
    // the cards whose bar is within reach of a thumb.
    const near = [...document.querySelectorAll('article')].filter((card) => {
      const bar = card.querySelector('.action-bar')?.getBoundingClientRect()
      // Skips a card without a bar, one whose bar takes up no height, and one whose bar is still
      // below the screen.
      if (!bar?.height || bar.top > innerHeight) return false
      if (card.querySelector('.text')!.getBoundingClientRect().bottom > bar.top)
        faults.push(`${y}: covers text`)
      // Bars in the top quarter are left out of the count. On a screen 640 high, a bar at 150 is
      // ignored and one at 170 counts.
      return bar.top > innerHeight / 4
    })
    if (near.length > 1) faults.push(`${y}: two bars`)
  }
  return faults
}

for (const viewport of [
  { width: 390, height: 844 },
  { width: 360, height: 640 },
]) {
  test(`at ${viewport.width} pixels, buttons follow their post and stay where they are`, async ({ page }) => {
    await page.setViewportSize(viewport)
    await signIn(page, 'moderator', QUEUE)
    await expect(page.locator('#post-101').getByText('Solid oak')).toBeInViewport({ ratio: 0.98 })
    await expect(page.locator('#post-101').getByAltText('Photo').first()).toBeInViewport()

    const approve = button(page, 101, 'Approve')
    // Positions are measured against the viewport, and a click scrolls if its target is out of
    // view. Scrolling first keeps the page from moving between the two measurements.
    await approve.scrollIntoViewIfNeeded()
    const place = await approve.boundingBox()
    await button(page, 101, 'More').click()
    await expect(button(page, 101, 'Spam')).toBeInViewport()
    // Compares x, y, width and height, so opening the list may neither shift nor resize the button
    // beside it.
    expect(await approve.boundingBox()).toEqual(place)
    await button(page, 101, 'Less').click()

    // Near the top of the screen the list opens below the bar.
    const more = button(page, 102, 'More')
    // Puts the button's top edge 150 pixels below the top of the screen: from 900 it scrolls by
    // 750, from 100 it scrolls back by 50.
    await more.evaluate((element) => scrollBy(0, element.getBoundingClientRect().top - 150))
    const { y } = (await more.boundingBox())!
    await more.click()
    // "Less" has to stand exactly where "More" was, so that a second tap on the same spot closes
    // the list.
    expect((await button(page, 102, 'Less').boundingBox())!.y).toBe(y)
    await button(page, 102, 'Less').click()

    // Near the bottom it covers the card, and a tap beside it closes it.
    await more.evaluate((element) => element.scrollIntoView({ block: 'end', behavior: 'instant' }))
    // The scroll before this is `instant`, so the button is already in its final place at the foot
    // of the screen, even if the page's styles ask for smooth scrolling.
    await more.click()
    await expect(button(page, 102, 'Less')).toBeVisible()
    await page.mouse.click(2, 300)
    await expect(more).toBeVisible()

    // Comparing with an empty list, not just its length, makes a failure print each position and
    // what was wrong there.
    expect(await page.evaluate(findMisplacedButtons)).toEqual([])

    // Measured where the sweep has left the page, which is far down. The arrow's right edge may
    // touch the forum button's left edge but not pass it: at x 200 and 48 wide, the forum button
    // must start at 248 or later.
    const top = (await page.getByRole('button', { name: 'Top', exact: true }).boundingBox())!
    const forum = (await page.getByRole('button', { name: "Volunteers' forum" }).boundingBox())!
    expect(top.x + top.width, 'the arrow to the top covers the forum button').toBeLessThanOrEqual(forum.x)
  })
}

test('a long link wraps, and hides nothing of the text after it', async ({ page }) => {
  // Two hundred letters without a space or hyphen offer no ordinary place to break, so the line
  // has to be broken inside the word. The words after it show whether the rest of the text is
  // still laid out in view.
  const textbody = `https://shop.example.test/${'a'.repeat(200)} I am asking 50 pounds`
  // Changed before signing in, so the queue loads with this text and has no news to tell.
  await actAs(page, 'backup', 'PATCH', '/message', { id: 101, textbody })
  await signIn(page, 'moderator', QUEUE)
  await expect(page.getByText('I am asking 50 pounds')).toBeInViewport({ ratio: 0.98 })
  // A positive difference would mean that the page can be scrolled sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth - innerWidth)).toBe(0)
})

/**
 * Compared as the complete text of the status line, by two tests.
 */
const NEWS = 'The text has changed meanwhile. Please read this post again.'

test('a post whose text has changed is not approved before it was read again', async ({ page }) => {
  const clock = await installClock(page)
  await signIn(page, 'moderator', QUEUE)
  await expect(button(page, 101, 'Approve')).toBeVisible()
  // The first loading must be over before the colleague's edit. Otherwise the page might load the
  // new text straight away, and there would be no change to report.
  await page.waitForLoadState('networkidle')
  await actAs(page, 'backup', 'PATCH', '/message', { id: 101, textbody: 'Now for sale, 50 pounds' })
  // Ages what the page knows by 15 seconds before the press.
  await clock.skip(15_000)
  await button(page, 101, 'Approve').click()
  await expect(page.locator('#post-101').getByRole('status')).toHaveText(NEWS)
  await expect(page.locator('#post-101')).toContainText('50 pounds')
  // Pressed again without moving the clock on: the notice has just appeared, so this press is not
  // accepted as coming from somebody who has read the new text.
  await button(page, 101, 'Approve').click()
  await expect(page.locator('#post-101')).toBeVisible()

  // Two seconds later the same press goes through, and the card leaves the queue.
  await clock.skip(2000)
  await button(page, 101, 'Approve').click()
  await expect(page.locator('#post-101')).toHaveCount(0)
})

test('a moderator is told at once of a post that changed just before they approved it', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await signIn(page, 'moderator', QUEUE)
  const approve = (id: number) => button(page, id, 'Approve')
  const toast = page.locator('.toast')
  async function expectApproved(id: number) {
    await expect(page.locator(`#post-${id}`)).toHaveCount(0)
    // The toast names the first post in both uses of this function. The second use thus shows that
    // approving another post does not wipe out the news about the first.
    await expect(toast).toHaveText(/approved a post that has changed.*Oak bookcase.*The text has changed/)
    // A tap just after something has come or gone would count as meant for what was there before.
    await page.waitForTimeout(500)
  }
  await expect(approve(101)).toBeVisible()
  // The edit and the press share one callback, in this order, so the approval is pressed on a text
  // that the server has already replaced.
  await beforeRereading(page, async () => {
    await actAs(page, 'backup', 'PATCH', '/message', { id: 101, textbody: 'Now for sale, 50 pounds' })
    await approve(101).click()
  })
  await expectApproved(101)
  await approve(102).click()
  await expectApproved(102)
  await button(page, 103, 'Reject').click()
  const letter = page.getByRole('dialog')
  await letter.getByLabel('Message').fill('Typed meanwhile')
  // The toast is still on the screen while the dialog is open, and on 360 by 640 pixels there is
  // little room for both. It must not cover the buttons that end the dialog.
  await expectFree(letter.getByText('Cancel'), letter.getByText('Send and Reject'))
  await page.keyboard.press('Escape')
  await expect(letter).toBeHidden()
  // A tap at once, so near to the last one, would count as meant for the dialog.
  await page.waitForTimeout(500)
  await toast.getByRole('link').click()
  await expect(page).toHaveURL('/tendrix/message/101')
  await expect(page.getByText('Now for sale, 50 pounds')).toBeVisible()
  // Following the link to the post is what finishes the toast.
  await expect(toast).toHaveCount(0)
})

// The second one has no item and no place, so its subject is edited.
for (const [id, field] of [
  [101, 'Text'],
  [102, 'Subject'],
] as const) {
  // `as const` keeps each entry a pair, so `field` is a string here and not a string or a number,
  // and can be passed to `getByLabel`.
  test(`a ${field} that a moderator has corrected on a page of its own is no news in the queue`, async ({
    page,
  }) => {
    await signIn(page, 'moderator', QUEUE)
    const card = page.locator(`#post-${id}`)
    await expect(card).toBeVisible()
    await followLink(page, `/tendrix/message/${id}`)
    const post = page.getByRole('article').filter({ visible: true })
    await post.getByTitle('Edit', { exact: true }).click()
    await post.getByLabel(field).fill('WANTED: Cot (Ashcombe)')
    await post.getByRole('button', { name: 'Save' }).click()
    // The text box disappears when the editor closes, so from here on the page shows the saved
    // post.
    await expect(post.getByRole('textbox')).toHaveCount(0)
    await expect(post).not.toContainText('meanwhile')
    await page.goBack()
    // Comes before the negative check on purpose: it waits until the card has the new wording.
    // Checked the other way round, the old card would pass as well. The moderator's own correction
    // must not be announced as somebody else's.
    await expect(card).toContainText('WANTED: Cot (Ashcombe)')
    await expect(card).not.toContainText('meanwhile')
  })
}

test('a letter quotes a post as it is by now, until somebody writes in it', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  await page.waitForLoadState('networkidle')
  await button(page, 101, 'Reject').click()
  const letter = page.getByRole('dialog').getByLabel('Message')
  for (const [textbody, quoted] of [
    ['Now for free', '> Now for free'],
    ['Now for sale', 'Written by hand'],
  ]) {
    // In the first round nobody has typed, so the refused letter is refilled with a quotation of
    // "Now for free". Then it is overwritten by hand, and in the second round the refusal comes
    // again but the words "Written by hand" stay.
    await actAs(page, 'backup', 'PATCH', '/message', { id: 101, textbody })
    await page.getByRole('button', { name: 'Send and Reject' }).click()
    await expect(page.getByRole('dialog').getByRole('alert')).toContainText('The text has changed meanwhile.')
    // The `!` is for the type checker: both pairs have a second entry.
    await expect(letter).toHaveValue(quoted!)
    await letter.fill('Written by hand')
  }
})

test('the post on the screen stays fresh while somebody reads it, and only then', async ({ page }) => {
  const clock = await installClock(page)
  const requests: string[] = []
  // Notes the `action` of each request to the message API, or "read" if it has no body or no
  // action. What the page asks for can then be compared in order.
  page.on('request', (request) => {
    if (request.url().includes('/api/message')) requests.push(request.postDataJSON()?.action ?? 'read')
  })
  await signIn(page, 'moderator', QUEUE)
  await page.waitForLoadState('networkidle')
  await actAs(page, 'backup', 'PATCH', '/message', { id: 101, textbody: 'Now for sale, 50 pounds' })
  // Empties the array in place, since the listener goes on writing to this same one.
  requests.length = 0
  await clock.skip(25_000)
  // Nobody has touched the page for 25 seconds, so it has not asked the server for anything.
  expect(requests).toEqual([])

  // Moving the mouse is the sign that somebody is there. It brings the colleague's change to the
  // screen, at the cost of a single read.
  await page.mouse.move(100, 300)
  await expect(page.locator('#post-101').getByRole('status')).toHaveText(NEWS)
  await clock.skip(2000)
  expect(requests).toEqual(['read'])
  const approve = button(page, 101, 'Approve')
  await approve.scrollIntoViewIfNeeded()
  // On a slow machine the next read may be due by now.
  requests.length = 0
  await approve.click()
  await expect(page.locator('#post-101')).toHaveCount(0)
  // The approval goes out first, without another read before it, because the post was fresh. Later
  // entries are left open, as reads may follow.
  expect(requests[0]).toBe('Approve')
})

for (const name of ['Delete', 'Spam']) {
  // The dialog is opened first and the colleague approves while it waits for its answer, so the
  // confirmation rests on an outdated view.
  test(`${name} leaves a post alone that a colleague has approved meanwhile`, async ({ page }) => {
    await signIn(page, 'moderator', QUEUE)
    await button(page, 101, 'More').click()
    await button(page, 101, name).click()
    await actAs(page, 'backup', 'POST', '/message', { id: 101, action: 'Approve', groupid: 1 })
    await page
      .getByRole('dialog')
      .getByRole('button', { name: /Confirm|Delete|Spam/ })
      .click()

    await expect(page.getByText('This post has been approved meanwhile.')).toBeVisible()
    await expect(page.locator('#post-101')).toHaveCount(0)
    const { message } = await actAs(page, 'backup', 'GET', '/message', { id: 101 })
    // Asks the server and not the page. An array in `toMatchObject` must match in length too, so
    // the post is in one group and still approved there.
    expect(message.groups).toMatchObject([{ collection: 'Approved' }])
  })
}

test("Hold does not take over a colleague's hold", async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  await button(page, 101, 'More').click()
  // The colleague's hold is in place before the press, while the card still offers "Hold".
  await beforeRereading(page, async () => {
    await actAs(page, 'backup', 'POST', '/message', { id: 101, action: 'Hold' })
    await button(page, 101, 'Hold').click()
  })
  await expect(page.getByText('Bashir Reed has held this post meanwhile.')).toBeVisible()
  await expect(page.locator('#post-101')).toContainText('Held by Bashir Reed')
})

test("a half-written rejection outlasts a colleague's hold", async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  await button(page, 101, 'Reject').click()
  const letter = page.getByRole('dialog').getByLabel('Message')
  await letter.fill('Half written')
  await actAs(page, 'backup', 'POST', '/message', { id: 101, action: 'Hold' })
  await page.getByRole('button', { name: 'Send and Reject' }).click()
  await expect(page.locator('#post-101')).toContainText('This message is held by someone else.')
  // The refusal must end the busy state and keep the words, so that the letter can be sent once
  // the hold is lifted.
  await expect(page.getByRole('button', { name: 'Send and Reject' })).toBeEnabled()
  await expect(letter).toHaveValue('Half written')
})

test('removing a photo does not bring back one that a colleague has removed', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  const photos = page.locator('#post-101').getByAltText('Photo')
  await photos.first().click()
  // `attachments` is the complete list of photos to keep, so the colleague leaves just 1001, the
  // photo that is open here.
  await actAs(page, 'backup', 'PATCH', '/message', { id: 101, attachments: [1001] })
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /Remove/ })
    .click()
  // The wait starts before the click and is awaited after it, or a quick request could slip past.
  const sent = page.waitForRequest((request) => !!request.postData()?.includes('attachments'))
  await page.getByRole('button', { name: 'Confirm' }).click()
  // Removing 1001 from the old list would send the other photo along and so restore it. Taken from
  // the current list [1001], nothing remains.
  expect((await sent).postDataJSON().attachments).toEqual([])
  await expect(photos).toHaveCount(0)
})

test('a photo that a colleague has turned is not turned again', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  await page.locator('#post-101').getByAltText('Photo').first().click()
  const turn = page.getByRole('dialog').getByRole('button', { name: 'Rotate left' })
  await expect(turn).toBeVisible()
  const turns: string[] = []
  page.on('request', (request) => request.url().endsWith('/api/image') && turns.push(request.postData()!))
  await actAs(page, 'backup', 'POST', '/image', { id: 1001, rotate: 90 })
  await turn.click()
  await expect(page.getByText('Somebody else has turned this photo meanwhile.')).toBeVisible()
  // The colleague's own request to the image address went out after the listener was added, yet
  // the list is empty: requests made through `actAs` are not reported as the page's. The first
  // press has therefore sent no turn.
  expect(turns).toEqual([])
  // By now the page has shown the colleague's turn, so a second press is meant for the photo as it
  // stands, and is sent.
  await turn.click()
  await expect.poll(() => turns.length).toBe(1)
  // Focus is checked when the button is no longer busy, since a keyboard user must still be on it
  // after the turn.
  await expect(turn).toHaveAttribute('aria-busy', 'false')
  await expect(turn).toBeFocused()
})

test('a post is not saved without its item', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  await page.locator('#post-101').getByTitle('Edit').click()
  // A blank is filled in rather than nothing: it has to count as no item.
  await page.getByLabel('Item:').fill(' ')
  await expect(page.getByText('Please say what the item is')).toBeVisible()
  await expect(button(page, 101, 'Save')).toBeDisabled()
})

test('a double tap on a standard message that sends itself sends it once', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  let replies = 0
  // Adds 1 for a request whose body contains "Reply" and 0 for others, including those without a
  // body.
  page.on('request', (request) => (replies += Number(!!request.postData()?.includes('"Reply"'))))
  await button(page, 101, 'More').click()
  const sent = page.waitForResponse((response) => !!response.request().postData()?.includes('"Reply"'))
  // `delay` is the time between pressing and releasing, so the second tap begins while the first
  // may still be under way.
  await button(page, 101, 'Thank you').dblclick({ delay: 60 })
  await sent
  // With nothing busy any more, a second sending would already have been counted.
  await expect(page.locator('#post-101 [aria-busy=true]')).toHaveCount(0)
  expect(replies).toBe(1)
})

test.describe('a standard message that changes the member', () => {
  test.beforeEach(async ({ page }) => {
    await signIn(page, 'moderator', QUEUE)
    // Leaves the standard message open in its dialog, unsent. Each test then decides what the
    // colleague does before it is sent.
    await button(page, 101, 'More').click()
    await button(page, 101, '+3...').click()
    await button(page, 101, 'Last warning').click()
  })
  const approveAsColleague = (page: Page) =>
    actAs(page, 'backup', 'POST', '/message', { id: 101, action: 'Approve', groupid: 1 })

  test('changes nothing when the post has been dealt with', async ({ page }) => {
    let changes = 0
    page.on('request', (request) => (changes += Number(!!request.postData()?.includes('emailfrequency'))))
    await approveAsColleague(page)
    await page.getByRole('button', { name: 'Send and Reject' }).click()
    // The refusal has to be on the screen before the count is read, or zero would merely mean that
    // nothing had happened yet.
    await expect(page.getByText('This post has been approved meanwhile.')).toBeVisible()
    expect(changes).toBe(0)
  })

  test("asks before it replaces a colleague's new settings of the member", async ({ page }) => {
    const { message } = await actAs(page, 'backup', 'GET', '/message', { id: 101 })
    // The member's id is taken from the post, so the colleague's change surely concerns its
    // author.
    const member = { id: message.fromuser.id, groupid: 1 }
    // The message would leave the frequency as it was when it was opened.
    const settings = { ourPostingStatus: 'PROHIBITED', emailfrequency: 0 }
    await actAs(page, 'backup', 'PATCH', '/user', { ...member, ...settings })
    await page.getByRole('button', { name: 'Send and Reject' }).click()
    const question = page.getByRole('dialog', { name: 'Somebody else has changed this member' })
    await expect(question).toContainText(
      "They changed the posting status and the email frequency too.“Can't Post”",
    )
    await question.getByRole('button', { name: 'Cancel' }).click()
    await expect(page.getByRole('button', { name: 'Send and Reject' })).toBeEnabled()
    await expect(page.locator('#post-101')).toBeVisible()
  })

  test('stays open with the reason when the post has been dealt with', async ({ page }) => {
    const letter = page.getByRole('dialog').getByLabel('Message')
    await letter.fill('Half written')
    await approveAsColleague(page)
    await page.getByRole('button', { name: 'Send and Reject' }).click()
    await expect(page.locator('#post-101')).toHaveCount(0)
    await expect(page.getByRole('dialog')).toContainText('This post has been approved meanwhile.')
    await expect(letter).toHaveValue('Half written')

    // Its card has left, so nothing else would lead back to it.
    const question = page.getByRole('dialog', { name: 'Discard your changes?' })
    await page.keyboard.press('Escape')
    await question.getByRole('button', { name: 'Cancel' }).click()
    // The page-wide search for "Cancel" that follows would find two buttons while this question is
    // open, and a locator that matches two elements can't be clicked.
    await expect(question).toHaveCount(0)
    await expect(letter).toHaveValue('Half written')
    await page.getByRole('button', { name: 'Cancel' }).click()
    await question.getByRole('button', { name: 'Discard' }).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
  })

  test('says what was done when the post is dealt with halfway', async ({ page }) => {
    await page.route('**/api/message', async (route) => {
      // Approves at the moment when the rejection leaves the browser. The change to the member has
      // been made by then and the rejection comes too late, hence the message that names what was
      // done.
      if (route.request().postData()?.includes('"Reject"')) await approveAsColleague(page)
      await route.continue()
    })
    await page.getByRole('button', { name: 'Send and Reject' }).click()
    await expect(page.getByText('That was only partly done')).toBeVisible()
    await expect(page.getByText('The moderation status is now Moderated.')).toBeVisible()
  })
})

test('on a small phone the editor opens at its first field', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await signIn(page, 'moderator', QUEUE)
  const edit = button(page, 101, 'Edit')
  // A page can't scroll past its end, so the next card must be there before the button can be
  // brought up to 150 pixels.
  await expect(page.locator('#post-102')).toBeAttached()
  await edit.evaluate((element) => scrollBy(0, element.getBoundingClientRect().top - 150))
  await edit.click()
  const first = page.locator('#post-101 .editor label').first()
  await expect(first).toBeInViewport({ ratio: 0.98 })
})

for (const viewport of [
  { width: 360, height: 640 },
  { width: 390, height: 844 },
  { width: 1280, height: 800 },
]) {
  test(`at ${viewport.width} pixels, a refusal covers neither the bar nor a card's title and buttons`, async ({
    page,
  }) => {
    await page.setViewportSize(viewport)
    await signIn(page, 'moderator', QUEUE)
    const reject = button(page, 102, 'Reject')
    await expect(reject).toBeVisible()
    // Refuses approvals alone. The refusal is an ordinary answer with a `ret` code in its body,
    // not a failed request.
    await page.route('**/api/message', (route) =>
      route.request().postData()?.includes('"Approve"')
        ? route.fulfill({ json: { ret: 2, status: 'Permission denied' } })
        : route.continue(),
    )
    await button(page, 102, 'Approve').click()
    await expect(page.getByText('That was not done')).toBeVisible()
    const title = page.locator('#post-102').getByRole('heading').first()
    const chats = page.getByRole('link', { name: /Chats/ }).first()
    await title.evaluate((it) => scrollBy(0, it.getBoundingClientRect().top - 80))
    await expectFree(chats, title, reject)
    // The buttons are at the foot of the screen, and then just below the bar.
    await reject.evaluate((it) => scrollBy(0, it.getBoundingClientRect().bottom - innerHeight + 10))
    await expectFree(chats, reject)
    await reject.evaluate((it) => scrollBy(0, it.getBoundingClientRect().top - 80))
    await expectFree(chats, reject)
    // The refusal must still be showing, or the checks before this would have proved nothing.
    await expect(page.getByText('That was not done')).toBeVisible()
  })
}
