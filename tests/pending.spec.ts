/*
 * Drives the queue of pending posts as a moderator sees it: approving, rejecting, holding, editing
 * and deciding for two communities. A test signs in on a page, finds a card by its heading or its
 * post id, acts on it, and then checks the page, the request that went out or what the server now
 * stores. Calls through actAs bypass the page, to prepare a state or to let a colleague act at the
 * same time. Where the order of answers matters, a gate keeps a call back until the test opens it,
 * so its route has to be in place before the press that sends the call.
 */
import type { Locator, Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { loadAll } from './helpers/pending'
import { gate } from './helpers/requests'

const QUEUE = '/tendrix/messages/pending'

/**
 * The page is a parameter because the test about holding looks for the same subject in two
 * sessions. A string name matches part of a heading, so "Oak bookcase" also finds a subject with a
 * type before it and a place after it. The locator is looked up afresh at each use, which is why
 * it can later be expected to have a count of 0.
 */
const cardOf = (page: Page, subject: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name: subject }) })

test('a volunteer approves a post: it goes, the next takes its place, and the counts fall', async ({
  page,
}) => {
  await signIn(page, 'moderator', QUEUE)
  const cards = page.getByRole('article')
  // The list of headings below is read at once, without waiting. Two cards must be there first, or
  // "second" could be undefined.
  await expect(cards.nth(1)).toBeVisible()
  const [first, second] = await cards.getByRole('heading').allTextContents()
  const menu = page.getByRole('button', { name: 'Menu' })
  // The number is read only once, so a digit must have appeared by then. An empty text would give
  // 0, and any other text NaN.
  await expect(menu).toHaveText(/\d/)
  const before = Number(await menu.innerText())

  await cards.first().getByRole('button', { name: 'Approve' }).click()
  // With "exact", a longer subject that merely contains this one does not count as the post still
  // being there.
  await expect(page.getByRole('heading', { name: first, exact: true })).toHaveCount(0)
  await expect(cards.getByRole('heading').first()).toHaveText(second!)
  // Being first in the list is not enough: the next card must also be where the moderator is
  // looking.
  await expect(cards.first()).toBeInViewport()
  // A string has to match the whole text, so a count of 7 must become exactly "6".
  await expect(menu).toHaveText(String(before - 1))
})

test('a phone shows the warnings about a poster without a tap', async ({ page }) => {
  // The real answer is fetched and only post 101 is altered, so the rest of the queue stays as the
  // server gave it. The route has to be set before the sign-in, which opens the queue.
  await page.route('**/api/messages?*', async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    const today = new Date().toISOString()
    for (const { id, fromuser } of answer.messages) {
      if (id !== 101) continue
      // A deletion and memberships dated now give the card something to say for both "Left" and
      // "Joined".
      fromuser.deleted = today
      for (const membership of fromuser.memberof) membership.added = today
    }
    await route.fulfill({ response, json: answer })
  })
  await signIn(page, 'moderator', QUEUE)
  // The flag "s" lets the dots run across line breaks. The three warnings must come in this order,
  // and are expected with no press on the card before.
  await expect(page.locator('#post-101')).toContainText(/3 ModMails.*Joined .*Left /s)
})

test('a double tap does not act on the next post', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  // The script in the page looks for this button without waiting, so it must have been drawn
  // before.
  await expect(page.locator('#post-102').getByRole('button', { name: 'Approve' })).toBeVisible()
  const approved: number[] = []
  page.on('request', (request) => {
    // The quotes are part of the search, so only the JSON value "Approve" counts and not a longer
    // word. A request without a body has null here and is passed over.
    if (request.postData()?.includes('"Approve"')) approved.push(request.postDataJSON().id)
  })
  // The second tap has to come from inside the page. The observer is called right after the change
  // that takes post 101 away, sooner than a command from the test could arrive.
  await page.evaluate(() => {
    function approve() {
      const buttons = [...document.querySelectorAll('#post-102 button')]
      const button = buttons.find(({ textContent }) => textContent?.includes('Approve'))!
      for (const type of ['mousedown', 'click']) {
        // A detail of 2 marks the second press of a double click, which is what tells these events
        // from a fresh, single press.
        button.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, detail: 2 }))
      }
    }
    new MutationObserver((_, observer) => {
      // Changes come in while post 101 is still there, and they are ignored. Once it has gone, the
      // observer disconnects first, so that the tap happens only once.
      if (document.getElementById('post-101')) return
      observer.disconnect()
      approve()
    }).observe(document.body, { childList: true, subtree: true })
  })
  // This is set up before the click, so that a quick answer is not missed. Answers that arrive
  // before an approval was sent don't count, because "approved" is still empty then.
  const counted = page.waitForResponse(
    (answer) => approved.length > 0 && /components.*work/.test(answer.url()),
  )
  await page.locator('#post-101').getByRole('button', { name: 'Approve' }).click()
  await counted
  await expect(page.locator('#post-101')).toHaveCount(0)
  // By now the second tap has happened and the counts have been fetched again, so an approval of
  // 102 would be in the list.
  expect(approved).toEqual([101])
  // A normal press afterwards must work: the button may ignore the double tap, but not stay dead.
  await page.locator('#post-102').getByRole('button', { name: 'Approve' }).click()
  await expect(page.locator('#post-102')).toHaveCount(0)
})

test('a post shows its location, its nearest community and the reviews of members', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  await loadAll(page)
  const misplaced = page.locator('#post-116')
  // Cards are drawn only near the screen, so the text can't be expected before the card has been
  // scrolled to.
  await misplaced.scrollIntoViewIfNeeded()
  await expect(misplaced).toContainText('Possibly should be on Ashcombe Trovana but group not on TN')

  const reviewed = page.locator('#post-109')
  await reviewed.scrollIntoViewIfNeeded()
  await reviewed.getByText("shouldn't be here").scrollIntoViewIfNeeded()
  await expect(reviewed).toContainText("Joan Pike (joan@example.test) thinks this post shouldn't be here")
  await reviewed.getByRole('button', { name: 'Map' }).click()
  const map = reviewed.locator('.leaflet-container')
  await map.scrollIntoViewIfNeeded()
  // Rounding keeps fractions of a pixel from mattering: a box at x 100 with a width of 301 has its
  // centre at 250.5, which becomes 251. An element that isn't visible has no box, and the test
  // then fails here.
  const centreOf = async (place: Locator) => {
    const { x, y, width, height } = (await place.boundingBox())!
    return [Math.round(x + width / 2), Math.round(y + height / 2)]
  }
  // A tile of this zoom level shows that the map has been drawn. Measuring earlier could catch it
  // before it has its place.
  await expect(map.locator('img[src*="/tile/14/"]').first()).toBeVisible()
  // The ring has to sit in the middle of the map, whatever the size of the two.
  expect(await centreOf(map.locator('.ring'))).toEqual(await centreOf(map))
  await map.getByRole('button', { name: 'Zoom out' }).click()
  await expect(map.locator('img[src*="/tile/13/"]').first()).toBeVisible()
})

test('a post is rejected with a standard message, filled in and still edited', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  const card = cardOf(page, 'Oak bookcase')
  await card.getByRole('button', { name: 'More' }).click()
  await card.getByRole('button', { name: 'No selling' }).click()

  const letter = page.getByRole('dialog').getByLabel('Message')
  // No dollar sign may stand between the greeting and the signature, so a placeholder left
  // unfilled there would fail the match. The class also matches line breaks, so the letter may
  // have several paragraphs.
  await expect(letter).toHaveValue(/^Hi Priya Nair,[^$]+Morwenna Ash, volunteer for Ashcombe Trovana/)
  await letter.fill('Hi Priya, this one has to stay out.')
  // The wait begins before the click, as the request could otherwise be over before anybody
  // listens.
  const sent = page.waitForRequest((request) => !!request.postData()?.includes('"Reject"'))
  await page.getByRole('button', { name: 'Send and Reject' }).click()
  // The id of the standard message goes along although its text was replaced, and the body is the
  // edited text. Other fields in the request are allowed.
  expect((await sent).postDataJSON()).toMatchObject({
    id: 101,
    groupid: 1,
    stdmsgid: 2,
    body: 'Hi Priya, this one has to stay out.',
  })
  await expect(card).toHaveCount(0)
})

test('whoever holds a post is named to the others, who then leave it alone', async ({ page, openAs }) => {
  await signIn(page, 'moderator', QUEUE)
  const subject = 'Oak bookcase'
  await cardOf(page, subject).getByRole('button', { name: 'More' }).click()
  // Without "exact", any button whose name contains "hold" would match too.
  await cardOf(page, subject).getByRole('button', { name: 'Hold', exact: true }).click()
  await expect(cardOf(page, subject)).toContainText('You held this.')

  const other = await openAs('backup', QUEUE)
  await expect(cardOf(other, subject)).toContainText('Held by Morwenna Ash')
  // A count of 0 would also hold for a card that isn't drawn yet. The line above rules that out,
  // as it has found the card and its text.
  await expect(cardOf(other, subject).getByRole('button', { name: 'Approve' })).toHaveCount(0)
})

test('a subject is corrected, and typed text is never lost meanwhile', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  const card = page.locator('#post-103')
  await card.getByTitle('Edit').click()
  await card.getByLabel('Post type').selectOption('Offer')
  await card.getByLabel('Subject').fill('OFFER: Café chairs (Ashcombe)')

  // Opening and closing a dialog is the first of two disturbances that the open form has to
  // survive. The second is scrolling far away from it.
  await card.getByRole('button', { name: 'View Email Source' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).last().click()
  await page.getByRole('article').last().scrollIntoViewIfNeeded()
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight))
  // This proves that the scrolling did its work: the content of a card that is far away is taken
  // out of the page. The card being edited must be spared, or its typed text would go with it.
  await expect(page.locator('#post-101').getByRole('article')).toHaveCount(0)
  await expect(card.getByLabel('Subject')).toHaveValue('OFFER: Café chairs (Ashcombe)')

  await card.getByRole('button', { name: 'Save' }).click()
  await expect(card.getByRole('heading')).toHaveText('OFFER: Café chairs (Ashcombe)')
  await expect(card.getByLabel('Subject')).toHaveCount(0)
})

test('who changes the type of a post, and with it the subject, is not told of it as news', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/message/113')
  const card = page.getByRole('article').filter({ hasText: 'Paving slabs' })
  await card.getByTitle('Edit').click()
  await card.getByLabel('Post type').selectOption('Wanted')
  await card.getByRole('button', { name: 'Save' }).click()
  await expect(card.getByRole('heading')).toContainText('WANTED: Paving slabs')
  // A negative check passes at once, so it comes after the new heading, when the result of saving
  // is already on the card.
  await expect(card).not.toContainText('changed meanwhile')
})

test("an edit is saved over one's own hold, with the place that was typed, and can't be cancelled then", async ({
  page,
}) => {
  await signIn(page, 'moderator', QUEUE)
  const card = page.locator('#post-101')
  const press = (name: string) => card.getByRole('button', { name, exact: true }).click()
  // The hold is kept back while the form is opened, so that its answer arrives in the middle of
  // the edit. Only one call is caught; later ones to the same address pass until the next route is
  // set.
  const holding = gate()
  await page.route('**/api/message', holding.hold, { times: 1 })
  await press('More')
  await press('Hold')
  await press('Less')
  await press('Edit')
  holding.open()
  await expect(card).toContainText('You held this.')

  const lookup = gate()
  // Now the lookup of the postcode is kept back, so that Save is pressed before the place is
  // known.
  await page.route('**/api/locations?*', lookup.hold)
  await card.getByLabel('Postcode').fill('SB1 2BB')
  await press('Save')
  const saving = gate()
  // This route must be there before the lookup is let go, or the save that follows it could slip
  // through and Cancel would be disabled too briefly to be seen.
  await page.route('**/api/message', saving.hold)
  lookup.open()
  await expect(card.getByRole('button', { name: 'Cancel' })).toBeDisabled()
  saving.open()
  await expect(card.getByLabel('Postcode')).toHaveCount(0)
  // The place is asked from the server as another user, so the check does not rest on what the
  // page shows.
  const { message } = await actAs(page, 'backup', 'GET', '/message', { id: 101 })
  expect(message.location.name).toBe('SB1 2BB')
})

test('two moderators at once keep each other’s work, and are told', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  const card = page.locator('#post-101')
  await card.getByTitle('Edit').click()
  await card.getByLabel('Item').fill('Oak shelves')
  // The colleague changes the text while only the item is being edited here. Saving must send the
  // one without putting the old text back over the other.
  await actAs(page, 'backup', 'PATCH', '/message', { id: 101, textbody: 'Solid oak, five shelves.' })
  await card.getByRole('button', { name: 'Save' }).click()
  await expect(card.getByRole('heading')).toContainText('Oak shelves')
  await expect(card).toContainText('Solid oak, five shelves.')

  await card.getByTitle('Edit').click()
  await card.getByLabel('Text').fill('Mine')
  // This time both change the same field, which can't be merged, so the moderator has to be asked.
  await actAs(page, 'backup', 'PATCH', '/message', { id: 101, textbody: 'Theirs' })
  await card.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('dialog')).toContainText('They changed the text too.')
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  // Cancelling the question returns to the form with the typed text in it. The Cancel below then
  // gives up the edit itself.
  await expect(card.getByLabel('Text')).toHaveValue('Mine')
  await card.getByRole('button', { name: 'Cancel' }).click()

  const menu = page.getByRole('button', { name: 'Menu' })
  const waiting = Number(await menu.innerText())
  await actAs(page, 'backup', 'POST', '/message', { id: 101, action: 'Approve', groupid: 1 })
  const approve = card.getByRole('button', { name: 'Approve' })
  const isTold = page.getByText(/This post has been (dealt with already|approved meanwhile)\./)
  // The first press may only show their new text.
  await expect(async () => {
    // The card may leave between two attempts. The button is then not found within 100 ms, which
    // counts as not enabled, and only the message is looked for. The block is repeated until that
    // message shows.
    if (await approve.isEnabled({ timeout: 100 }).catch(() => false)) await approve.click()
    await expect(isTold).toBeVisible({ timeout: 1500 })
  }).toPass()
  await expect(card).toHaveCount(0)
  // Two people approved the same post, but the count may fall only once.
  await expect(menu).toHaveText(String(waiting - 1))
})

test('what members write never becomes markup', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 844 })
  await signIn(page, 'moderator', QUEUE)
  await loadAll(page)
  const card = page.locator('#post-115')
  await card.scrollIntoViewIfNeeded()
  // The tag has to be readable as text, which it would not be if the browser had taken it for an
  // image.
  await expect(card.getByRole('heading')).toContainText('<img src=x onerror="window.hacked = true"> Lamp')
  await expect(card).toContainText('Works <b>fine</b>, but the shade is torn. 💡')
  await card.getByRole('button', { name: 'Reject' }).click()
  await expect(page.getByRole('dialog')).toContainText('<img src=x')
  // The broken image would set this property through its onerror. Asking with "in" notices it
  // whatever its value is.
  expect(await page.evaluate(() => 'hacked' in window)).toBe(false)
})

test('a post that waits on two communities is decided for one after the other', async ({ page }) => {
  const { messages } = await actAs(page, 'moderator', 'GET', '/messages', {
    collection: 'Pending',
    limit: 100,
  })
  // The post is picked by being on more than one community, not by a fixed number.
  const { id } = messages.find(({ groups }: { groups: unknown[] }) => groups.length > 1)
  // No community is named here, so the post goes back on all it belongs to and has two decisions
  // ahead.
  await actAs(page, 'moderator', 'POST', '/message', { id, action: 'BackToPending' })
  await signIn(page, 'moderator', QUEUE)
  await loadAll(page)
  const card = page.locator(`#post-${id}`)
  await card.scrollIntoViewIfNeeded()
  // The first approval must leave the card and name the community that still waits. The second
  // round has no text to expect, and there the card must go.
  for (const next of [/This post now waits on \w+ Trovana\./, undefined]) {
    await card.getByRole('button', { name: 'Approve' }).click()
    if (next) await expect(page.getByText(next)).toBeVisible()
    else await expect(card).toHaveCount(0)
  }
})

test('a post that goes back to Pending on two communities is not called live on the other', async ({
  page,
}) => {
  // Approved on community 2 as well, the post is live on both before it is sent back.
  await actAs(page, 'moderator', 'POST', '/message', { id: 110, groupid: 2, action: 'Approve' })
  await signIn(page, 'moderator', '/tendrix/messages/approved')
  const card = page.locator('#post-110')
  await card.getByRole('button', { name: 'Back to Pending' }).click()
  const sent = page.waitForResponse((response) => !!response.request().postData()?.includes('BackToPending'))
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click()
  await sent
  await expect(card).toHaveCount(0)
  // This check would pass at once if made too early. It therefore follows the server's answer and
  // the removal of the card, when a message would have had its cause.
  await expect(page.getByText('This post is still on')).toHaveCount(0)
})

// The second value is the collection in which the post must remain on community 2 after it was
// deleted from community 1.
for (const [elsewhere, left] of [
  ['waits on another', 'Pending'],
  ['is live on another', 'Approved'],
]) {
  test(`a live post that ${elsewhere} community is deleted from the one that its card names`, async ({
    page,
  }) => {
    const staysLive = left === 'Approved'
    if (staysLive)
      await actAs(page, 'moderator', 'POST', '/message', { id: 110, groupid: 2, action: 'Approve' })
    await signIn(page, 'moderator', '/tendrix/messages/approved')
    const card = page.locator('#post-110')
    await expect(card).toContainText('Ashcombe Trovana')
    await expect(card.getByRole('button', { name: 'Approve' })).toBeHidden()
    await card.getByRole('button', { name: 'More' }).click()
    await card.getByRole('button', { name: 'Delete', exact: true }).click()
    await page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click()
    if (staysLive) await expect(page.getByText('This post is still on Birchley Trovana.')).toBeVisible()
    // A post still live on community 2 keeps a card in this list; one that only waits there has
    // none.
    await expect(card).toHaveCount(staysLive ? 1 : 0)
    const { message } = await actAs(page, 'moderator', 'GET', '/message', { id: 110 })
    // Arrays must have the same length to match, so this also proves that community 1 is gone from
    // the post.
    expect(message.groups).toMatchObject([{ groupid: 2, collection: left }])
  })
}
