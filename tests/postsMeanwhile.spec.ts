/*
 * Checks what a moderator sees and sends when a post changes under their hands. The page belongs
 * to one moderator, while actAs plays a colleague who changes the same post through the API. Most
 * scenarios load the post first, let the colleague act, and then either press a button or move a
 * controlled clock on until the page reads the post again. A change by others has to be announced
 * before anything is sent, and one's own changes must not be announced. What was stored is read
 * back through the API where the page alone would not prove it.
 */
import type { Locator, Page, Route } from '@playwright/test'
import type { MessageEdit } from '../src/records/message'
import { actAs, expect, signIn, signInThroughDialog, test } from './helpers/app'
import { button, confirmDialog } from './helpers/buttons'
import { installClock } from './helpers/clock'
import { followLink } from './helpers/followLink'
import { readAgain } from './helpers/readAgain'
import { gate, loseAnswer, pressAsSessionEnds } from './helpers/requests'

// Locator.tap, used further down, throws in a context without touch.
test.use({ hasTouch: true })

const PENDING = '/tendrix/messages/pending'
const APPROVED = '/tendrix/message/146'
const EDITS = '/tendrix/messages/edits'

const APPROVED_POST = 146
const EDITED_POST = 131

/** What is pressed in the dialogs that some buttons open. */
const ANSWERS: Record<string, RegExp> = {
  'Back to Pending': /^Confirm$/,
  'Mark as TAKEN': /^Confirm$/,
  Delete: /^Confirm$/,
  Release: /^Confirm$/,
  Reject: /^Send and/,
  Welcome: /^Send and/,
}

/** Presses a button of a card, wherever it is, and then that of its dialog. */
async function press(page: Page, card: Locator, name: string) {
  const dialog = page.getByRole('dialog')
  // A dialog left open by an earlier press is used again, so the same call works for a first try
  // and for a repeat.
  if (!(await dialog.isVisible())) {
    const more = button(card, 'More')
    // The button may show at once or be tucked away behind More, so either will do. If both are
    // there, first() keeps the locator from matching two elements, which waitFor refuses.
    await button(card, name).or(more).first().waitFor()
    if (!(await button(card, name).isVisible())) await more.click()
    await button(card, name).click()
  }
  if (ANSWERS[name]) await dialog.getByRole('button', { name: ANSWERS[name] }).click()
}

// Each row gives a page, the post on it and the button to press. Some of these buttons open a
// dialog and others act at once, and both kinds have to hold back.
for (const [path, id, name] of [
  [PENDING, 101, 'Reject'],
  [PENDING, 101, 'Welcome'],
  [PENDING, 101, 'Hold'],
  [APPROVED, APPROVED_POST, 'Back to Pending'],
  [APPROVED, APPROVED_POST, 'Mark as TAKEN'],
  [EDITS, EDITED_POST, 'Accept Edit'],
  [`/tendrix/message/${EDITED_POST}`, EDITED_POST, 'Delete'],
] as const) {
  test(`${name} on ${path} sends nothing before somebody has read what has changed`, async ({ page }) => {
    await signIn(page, 'moderator', path)
    const card = page.getByRole('article').filter({ hasText: `#${id}` })
    // The page must have finished reading the post before the colleague changes it. Otherwise it
    // could load the new photos straight away and have nothing to announce.
    await page.waitForLoadState('networkidle')
    const actions: string[] = []
    page.on('request', (request) => {
      // Readings carry a query string and so do not end like this. That also keeps requests
      // without a body away from postDataJSON, which gives null for them.
      if (request.url().endsWith('/api/message')) actions.push(request.postDataJSON().action)
    })
    const { attachments } = (await actAs(page, 'backup', 'GET', '/message', { id })).message
    // The existing photos stay and one is added, so the list of photos is what differs.
    const photos = [...attachments.map((photo: { id: number }) => photo.id), 1002]
    await actAs(page, 'backup', 'PATCH', '/message', { id, attachments: photos })

    await press(page, card, name)
    await expect(page.getByText('The photos have changed meanwhile.').first()).toBeVisible()
    // The notice is on screen by now, so the press has been dealt with and an empty list means it
    // was held back.
    expect(actions).toEqual([])
    await readAgain(page)
    await press(page, card, name)
    // After the new reading the same press goes through, and exactly one action is sent for both
    // presses together.
    await expect.poll(() => actions).toHaveLength(1)
  })
}

test('an edit is not taken for reviewed when the sign-in has ended', async ({ page }) => {
  await signIn(page, 'moderator', EDITS)
  const card = page.getByRole('article').filter({ hasText: `#${EDITED_POST}` })
  await pressAsSessionEnds(page, button(card, 'Accept Edit'))
  await signInThroughDialog(page, 'moderator', EDITS)
  // The interrupted press must neither count as a change by others nor as a review: the edit is
  // still there to be accepted.
  await expect(page.getByText('meanwhile')).toHaveCount(0)
  await press(page, card, 'Accept Edit')
  await expect(card).toHaveCount(0)
  // A card that has gone could merely be hidden, so the stored edits are checked for any that
  // still wait for review.
  const { message } = await actAs(page, 'backup', 'GET', '/message', { id: EDITED_POST })
  expect(message.edits.filter(({ reviewrequired }: MessageEdit) => reviewrequired)).toEqual([])
})

test("one's own changes are never taken for those of others", async ({ page }) => {
  await signIn(page, 'moderator', APPROVED)
  await page.waitForLoadState('networkidle')
  const card = page.getByRole('article').filter({ hasText: `#${APPROVED_POST}` })
  const meanwhile = page.getByText('meanwhile')

  // The pattern has no query string, so readings are left alone. The first two writes go through
  // loseAnswer, and later ones are answered as usual.
  await page.route('**/api/message', loseAnswer, { times: 2 })
  await press(page, card, 'Back to Pending')
  await expect(page.getByText('Please check', { exact: true })).toBeVisible()
  // Holding and releasing change the post too, and both come from this moderator.
  await press(page, card, 'Hold')
  await expect(card).toContainText('You held this.')
  await press(page, card, 'Release')
  await expect(card).not.toContainText('You held this.')

  // Item, text and photos are all changed in one edit, so that a comparison missing one's own
  // change in any of them would show up as "meanwhile".
  await card.getByTitle('Edit', { exact: true }).click()
  await card.getByLabel('Item').fill('Round mirror')
  await card.getByLabel('Text').fill('60 cm')
  await button(card, 'Remove this photo').click()
  await confirmDialog(page, 'Confirm')
  await expect(button(card, 'Remove this photo')).toHaveCount(0)
  await button(card, 'Add photo').click()
  await card.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  await expect(card.locator('img[src*="/upload/"]')).toBeVisible()
  await button(card, 'Save').click()
  await expect(card.getByRole('heading')).toContainText('Round mirror')
  await expect(meanwhile).toHaveCount(0)
  await press(page, card, 'Approve')
  const stored = async () => (await actAs(page, 'backup', 'GET', '/message', { id: APPROVED_POST })).message
  // Approve has to undo the earlier "Back to Pending", and the new text must have been stored
  // along with it.
  await expect.poll(stored).toMatchObject({ textbody: '60 cm', groups: [{ collection: 'Approved' }] })
  await expect(meanwhile).toHaveCount(0)
})

test('a post that a colleague approves while it is read leaves with the reason', async ({ page }) => {
  // The clock goes in before the page is opened, so that timers and times of the app follow it
  // from the start.
  const clock = await installClock(page)
  await signIn(page, 'moderator', PENDING)
  const card = page.locator('#post-101')
  await expect(button(card, 'Approve')).toBeVisible()
  await actAs(page, 'backup', 'POST', '/message', { id: 101, action: 'Approve', groupid: 1 })
  // Time alone is not what is tested here: the post gets old enough, and the mouse movement then
  // has it read again.
  await clock.skip(12_000)
  await page.mouse.move(100, 300)
  await expect(card).toHaveCount(0)
  await expect(page.getByText('This post has been approved meanwhile.')).toBeVisible()

  // The next ones are approved here, which is no news.
  for (const id of [102, 103]) {
    await clock.skip(12_000)
    // The number of the post doubles as a height on the screen. It differs each time, so the mouse
    // really moves.
    await page.mouse.move(100, id)
    await button(page.locator(`#post-${id}`), 'Approve').click()
    await expect(page.locator(`#post-${id}`)).toHaveCount(0)
    await expect(page.getByText('meanwhile')).toHaveCount(0)
  }
})

test('a post that a colleague holds leaves once they have decided, also when nobody touches the page', async ({
  page,
}) => {
  // The hold is placed before the page opens, so the card is already shown as held when the
  // approval comes.
  await actAs(page, 'backup', 'POST', '/message', { id: 101, action: 'Hold' })
  const clock = await installClock(page)
  await signIn(page, 'moderator', PENDING)
  const card = page.locator('#post-101')
  await expect(card).toContainText('Held by Bashir Reed')
  await actAs(page, 'backup', 'POST', '/message', { id: 101, action: 'Approve', groupid: 1 })
  // No mouse movement follows, so the page has to find out by its own timer.
  await clock.skip(31_000)
  await expect(card).toHaveCount(0)
})

test("a moderator's own approval is no news when the post is being read again", async ({ page }) => {
  const clock = await installClock(page)
  await signIn(page, 'moderator', PENDING)
  const card = page.locator('#post-101')
  await expect(button(card, 'Approve')).toBeVisible()
  const reading = gate()
  // The answer is fetched at once, while the post still waits, but handed over when the gate
  // opens. The page thus gets old news after its own approval.
  const answerLate = async (route: Route) => {
    const response = await route.fetch()
    await reading.opened
    await route.fulfill({ response })
  }
  // Just the first reading is delayed. The check after the approval gets its answer normally.
  await page.route('**/api/message?*', answerLate, { times: 1 })
  // Old enough to be read again, but not so old that Approve would wait for it.
  await clock.skip(10_000)
  const request = page.waitForRequest('**/api/message?*')
  await page.mouse.move(100, 300)
  // The reading must be under way before Approve is pressed, or the two would not overlap.
  await request
  await button(card, 'Approve').click()
  await expect(card).toHaveCount(0)
  reading.open()
  // What was approved is checked once more a second later.
  await clock.skip(1000)
  await clock.skip(0)
  // A notice would go by itself, which an assertion that tries again would wait for.
  expect(await page.getByText(/^This post/).count()).toBe(0)
})

test("one's own edit with a standard message is no news", async ({ page }) => {
  // Without an item and a place of its own, this post has only a subject.
  await signIn(page, 'moderator', '/tendrix/message/112')
  const card = page.getByRole('article')
  // The new heading depends on the standard message, so the test compares with the old one and
  // does not spell out the result.
  const before = await card.getByRole('heading').first().innerText()
  await button(card, 'More').click()
  await button(card, 'Tidy up').click()
  await button(page.getByRole('dialog'), 'Save Edit').click()
  await expect(card.getByRole('heading').first()).not.toHaveText(before)
  await expect(card).not.toContainText('has changed meanwhile')
})

// Undefined stands for the form on the card itself, and a name for the dialog of that standard
// message. Both ways of saving must behave alike.
for (const letter of [undefined, 'Tidy up']) {
  test(`${letter ?? 'Save'} puts no text on a post that a colleague has rejected before somebody knows`, async ({
    page,
  }) => {
    await signIn(page, 'moderator', PENDING)
    const card = page.locator('#post-102')
    const form = letter ? page.getByRole('dialog') : card
    if (letter) {
      await button(card, 'More').tap()
      await button(card, letter).tap()
    } else await card.getByTitle('Edit', { exact: true }).tap()
    const text = form.getByLabel(letter ? 'Message:' : 'Text:')
    await text.fill('Tidied up')
    const reject = { id: 102, action: 'Reject', groupid: 1 }
    // The colleague does two things: changes the text, then rejects. The first save meets the
    // rejection, and the second meets the other text.
    await actAs(page, 'backup', 'PATCH', '/message', { id: 102, textbody: 'Theirs' })
    await actAs(page, 'backup', 'POST', '/message', reject)
    const stored = async () => (await actAs(page, 'backup', 'GET', '/message', { id: 102 })).message.textbody

    const save = button(form, letter ? 'Save Edit' : 'Save')
    // A sooner tap could count as the second of a double tap.
    await page.waitForTimeout(600)
    await save.tap()
    await expect(page.getByText('This post has been rejected meanwhile.')).toBeVisible()
    // The first save may announce the rejection but must not have written anything.
    expect(await stored()).toBe('Theirs')
    await page.waitForTimeout(600)
    await save.tap()
    // Now that the moderator knows, saving is allowed, but replacing the colleague's text still
    // takes a confirmation.
    await button(page.getByRole('dialog', { name: /^Somebody else/ }), 'Confirm').click()
    await expect.poll(stored).toBe('Tidied up')
  })
}

test('an edit stays off a post that a colleague rejects while a question about it is open', async ({
  page,
}) => {
  await signIn(page, 'moderator', PENDING)
  const card = page.locator('#post-102')
  await card.getByTitle('Edit', { exact: true }).click()
  await card.getByLabel('Text:').fill('Mine')
  await actAs(page, 'backup', 'PATCH', '/message', { id: 102, textbody: 'Theirs' })
  await button(card, 'Save').click()
  const question = page.getByRole('dialog', { name: /^Somebody else/ })
  await expect(question).toContainText('Theirs')
  // The rejection comes after the question was asked, so what was known when it opened is out of
  // date. Confirm has to look again before it writes.
  await actAs(page, 'backup', 'POST', '/message', { id: 102, action: 'Reject', groupid: 1 })
  await button(question, 'Confirm').click()
  await expect(page.getByText('This post has been rejected meanwhile.')).toBeVisible()
  const { message } = await actAs(page, 'backup', 'GET', '/message', { id: 102 })
  // Confirming covers the difference in text, not the rejection, so the colleague's text stays.
  expect(message.textbody).toBe('Theirs')
})

for (const way of ['Back', 'a link'])
  test(`a letter that was left is there after ${way} when a colleague has approved its post, with the reason`, async ({
    page,
  }) => {
    const clock = await installClock(page)
    await signIn(page, 'moderator', PENDING)
    const reject = button(page.locator('#post-101'), 'Reject')
    const letter = page.getByRole('dialog').getByLabel('Message:')
    await reject.click()
    await letter.fill('Half a thought')
    // The letter is left without being sent or cancelled, which should keep it as a draft.
    await followLink(page, '/about')
    await actAs(page, 'backup', 'POST', '/message', { id: 101, action: 'Approve', groupid: 1 })
    // The wait begins before the move, as the list may be read immediately. The clock goes on once
    // it has arrived.
    const listed = page.waitForResponse('**/api/messages?*')
    await (way === 'Back' ? page.goBack() : followLink(page, PENDING))
    await listed
    await clock.skip(12_000)
    await page.mouse.move(100, 300)
    await clock.skip(12_000)

    // The post is approved by now, yet its button is still there to reach the draft.
    await reject.click()
    await button(page.getByRole('dialog'), 'Send and Reject').click()
    // Sending is refused with the reason inside the dialog, and the text stays, so that it can
    // still be copied or used.
    await expect(page.getByRole('dialog').getByRole('alert')).toHaveText(
      'This post has been approved meanwhile.',
    )
    await expect(letter).toHaveValue('Half a thought')
  })
