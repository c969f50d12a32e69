/*
 * Plays out what happens when somebody else changes a record between the moment a page shows it
 * and the moment a button is pressed. The page belongs to the user under test, while the other
 * person's changes go in as requests through actAs. The usual course is to open the page, change
 * the record, press, meet a reason or a question, and then press again for good. Simple decisions
 * share one loop over a table; edits, chats, hand-overs and notes have tests of their own. The
 * order of steps matters, since a change that the page has already read no longer comes meanwhile.
 */
import type { Page } from '@playwright/test'
import type { Tryst } from '../src/records/chat'
import { actAs, expect, signIn, test, type SignIn } from './helpers/app'
import { button } from './helpers/buttons'
import { chatParts } from './helpers/chat'
import { setVisibility } from './helpers/clock'
import { readAgain } from './helpers/readAgain'
import { beforeRereading, gate, loseAnswer, pressAsSessionEnds } from './helpers/requests'

/**
 * The hour is set in the time zone of the test process after whole days are added, so inDays(3) is
 * 14:00 local time three days on. The checks for 14:00 further down rest on that default and on
 * the browser sharing the time zone.
 */
const inDays = (days: number, hour = 14) => {
  const time = new Date(Date.now() + days * 86_400_000)
  time.setHours(hour, 0, 0, 0)
  return time
}
const arrange = (page: Page, id: number, time: Date) =>
  actAs(page, 'member', 'PATCH', '/tryst', { id, arrangedfor: time.toISOString() })

/**
 * One row of the table below. The loop runs ready, meanwhile and press, looks for reason, then
 * runs press and done, so press has to find its button both before and after the change.
 */
interface Decision {
  who: SignIn
  path: string
  /** The card or the page is there. */
  ready: (page: Page) => Promise<unknown>
  meanwhile: (page: Page) => Promise<unknown>
  press: (page: Page) => Promise<unknown>
  reason: string
  /** What only the second press does. */
  done: (page: Page) => Promise<unknown>
}

/**
 * hasText matches any part of the text and ignores case, so a short beginning can find a reply
 * before and after it is reworded.
 */
const reply = (page: Page, text: string) => page.locator('[id^=reply-]').filter({ hasText: text })
const comment = (page: Page) => page.getByRole('textbox', { name: 'Comment' })

const DECISIONS: Record<string, Decision> = {
  'the deletion of a reply that its author has corrected': {
    who: 'moderator',
    path: '/chitchat/2',
    ready: async (page) => {
      await actAs(page, 'member', 'POST', '/newsfeed', {
        message: 'Call me a liar',
        replyto: 2,
        threadhead: 2,
      })
      await page.reload()
      await expect(reply(page, 'Call me a liar')).toBeVisible()
    },
    meanwhile: async (page) => {
      const { newsfeed } = await actAs(page, 'member', 'GET', '/newsfeed', { id: 2 })
      // Takes the last reply of the thread for the one that ready has posted, so nothing else may
      // reply to post 2 in between.
      const { id } = newsfeed.replies.at(-1)
      await actAs(page, 'member', 'PATCH', '/newsfeed', { id, message: 'Call me on Sunday' })
    },
    press: async (page) => {
      // Looks for 'Call me' because this runs twice: at first the reply says 'Call me a liar', the
      // second time 'Call me on Sunday'.
      await button(reply(page, 'Call me'), 'Delete').click()
      await button(page.getByRole('dialog'), 'Confirm').click()
    },
    reason: 'The text has changed meanwhile. Please read this reply again.',
    // A deleted reply stays in the thread with its text struck through, so the reply can still be
    // found by its new wording.
    done: (page) =>
      expect(reply(page, 'Call me on Sunday').locator('.text')).toHaveCSS(
        'text-decoration-line',
        'line-through',
      ),
  },
  'a yes to another time': {
    who: 'member',
    path: '/handover/1',
    ready: (page) => expect(button(page, 'Yes, still OK')).toBeVisible(),
    meanwhile: (page) => arrange(page, 1, inDays(3)),
    press: (page) => button(page, 'Yes, still OK').click(),
    reason: 'The time has changed meanwhile. Please read this handover again.',
    done: (page) => expect(page.getByText('Great. Hope it goes smoothly!')).toBeVisible(),
  },
  'a no to another time': {
    who: 'member',
    path: '/handover/2',
    ready: (page) => expect(button(page, 'Yes, still OK')).toBeVisible(),
    meanwhile: (page) => arrange(page, 2, inDays(3)),
    press: (page) => button(page, "No, it's not").click(),
    reason: 'The time has changed meanwhile. Please read this handover again.',
    done: (page) => expect(page).toHaveURL('/chats/2'),
  },
}

for (const [name, { who, path, ready, meanwhile, press, reason, done }] of Object.entries(DECISIONS)) {
  test(`the first press holds back ${name}`, async ({ page }) => {
    await signIn(page, who, path)
    await ready(page)
    // The change and the press run in one callback with nothing between them, so the press is made
    // on what the page showed before the change.
    await beforeRereading(page, async () => {
      await meanwhile(page)
      await press(page)
    })
    await expect(page.getByText(reason).first()).toBeVisible()
    await readAgain(page)
    await press(page)
    await done(page)
  })
}

test('whoever edits a text that somebody else has changed sees theirs first', async ({ page }) => {
  await signIn(page, 'member', '/chitchat/2')
  await comment(page).fill('Call 0117 496 0000')
  await comment(page).press('Enter')
  await button(reply(page, 'Call 0117'), 'Edit').click()
  const text = page.getByPlaceholder('Edit your post...')
  await text.fill('Call 0117 496 0000 after six')
  const { newsfeed } = await actAs(page, 'moderator', 'GET', '/newsfeed', { id: 2 })
  const { id } = newsfeed.replies.at(-1)
  await actAs(page, 'moderator', 'PATCH', '/newsfeed', { id, message: 'Call (number removed)' })

  await button(page, 'Save').click()
  const question = page.getByRole('dialog', { name: 'Somebody else has changed this post' })
  await expect(question).toContainText('They changed the text too.“Call (number removed)”')
  await button(question, 'Cancel').click()
  // Cancel only closes the question. The member's own wording has to stay in the field, ready for
  // another Save.
  await expect(text).toHaveValue('Call 0117 496 0000 after six')

  await test.step("a lost answer is not taken for somebody else's change", async () => {
    await text.fill('Call (number removed) after six')
    await button(page, 'Save').click()
    // The pattern matches the address without a query string, so a read such as /api/newsfeed?id=2
    // still gets its answer.
    await page.route('**/api/newsfeed', loseAnswer)
    await button(question, 'Confirm').click()
    await expect(page.getByRole('dialog').getByRole('alert')).toContainText('may have gone through')
    await page.unroute('**/api/newsfeed')
    await text.fill('Call (number removed) after seven')
    // The server may now hold 'after six', which the member wrote. If the page took that for
    // somebody else's text, it would ask again and the field would not close.
    await button(page, 'Save').click()
    await expect(text).toBeHidden()
    await expect(reply(page, 'after seven')).toBeVisible()
  })
})

test('a reply to a post that was marked as taken meanwhile goes with the second press', async ({ page }) => {
  await signIn(page, 'member', '/profile/35')
  const card = page.getByRole('article').filter({ hasText: 'Camping set' })
  await button(card, 'See details and reply').click()
  const dialog = page.getByRole('dialog', { name: /Camping set/ })
  await dialog.getByLabel('Your reply:').fill('We would love the tent')
  await actAs(page, 'moderator', 'POST', '/message', { id: 144, action: 'Outcome', outcome: 'Taken' })
  const send = dialog.getByRole('button', { name: /^Send (your )?reply/ })
  // A double click has to count as one press. If its second click were taken as the confirmation,
  // the reply would go out, and the alert and the text would not be there to check.
  await send.dblclick()
  await expect(dialog.getByRole('alert')).toHaveText('This post has been marked as TAKEN meanwhile.')
  await expect(dialog.getByLabel('Your reply:')).toHaveValue('We would love the tent')
  await readAgain(page)
  await send.click()
  await expect(page).toHaveURL(/\/chats\/\d+$/)
})

test.describe('a message that comes meanwhile', () => {
  // The room is asked for before each message. The later counts of 2 and 3 unread need every call
  // in a test to return the same room.
  async function writeToMember(page: Page, message: string) {
    const { id } = await actAs(page, 'moderator', 'PUT', '/chat/rooms', { userid: 5, chattype: 'User2User' })
    await actAs(page, 'moderator', 'POST', '/chatmessages', { roomid: id, message })
    return id
  }

  test('stays unread when all chats are marked as read, and keeps its chat in the list', async ({ page }) => {
    await signIn(page, 'member', '/chats')
    await writeToMember(page, 'Hello')
    await page.reload()
    const { rows } = chatParts(page)
    const chat = rows.filter({ hasText: 'Morwenna' })
    await expect(chat).toContainText('1 unread')
    // The list is kept up to date, and would show the next message before the press.
    await page.route(/\/api\/chat(rooms\?count|\/rooms\?)/, gate().hold)
    // Nothing opens the gate again, so the held requests can't bring this message, and the press
    // is made while the row says 1 unread.
    await writeToMember(page, 'One more thing')
    await button(page, 'Mark all read').click()
    // An array in toHaveText also fixes the number of rows, so exactly one chat may still be
    // unread. Both of its messages stay so, even the one that was on the screen. The s flag lets
    // the dot cross line breaks.
    await expect(rows.filter({ hasText: 'unread' })).toHaveText([/Morwenna.*2 unread/s])

    await button(page, 'Hide all chats').click()
    await writeToMember(page, 'And another')
    await button(page.getByRole('dialog'), 'Confirm').click()
    await expect(rows).toHaveText([/Morwenna.*3 unread/s])
  })

  test('keeps a chat from being hidden', async ({ page }) => {
    await signIn(page, 'member', '/chats')
    const id = await writeToMember(page, 'Hello')
    await page.goto(`/chats/${id}`)
    await button(page, 'Hide chat').click()
    await writeToMember(page, 'One more thing')
    const confirm = button(page.getByRole('dialog'), 'Confirm')
    await confirm.click()
    await expect(page.getByRole('alert')).toContainText('The messages have changed meanwhile.')
    await readAgain(page)
    await confirm.click()
    await expect(page).toHaveURL('/chats')
  })
})

/** Opens the dialog with the time that a member has arranged with another. */
async function openHandover(page: Page) {
  await signIn(page, 'member', '/chats/1')
  await page.getByTitle('Promise an item to this person').click()
  const dialog = page.getByRole('dialog', { name: 'Promise something to someone' })
  const time = dialog.getByLabel('at:')
  // Waits until the field holds a time such as 14:00. Callers type into it straight away, and a
  // time that arrived later could overwrite theirs.
  await expect(time).toHaveValue(/:/)
  return { dialog, time }
}

test('a new time for a hand-over replaces that of the other member only after a question', async ({
  page,
}) => {
  const { dialog, time } = await openHandover(page)
  await dialog.getByLabel("You're promising:").selectOption({ index: 1 })
  await time.fill('18:15')
  await beforeRereading(page, async () => {
    await arrange(page, 1, inDays(3))
    await button(dialog, 'Promise').click()
  })
  const question = page.getByRole('dialog', { name: 'Somebody else has changed this handover' })
  await expect(question).toContainText('14:00 pm')
  await button(question, 'Cancel').click()
  // Only requests with a body lose their answer. Reads of the same address have none and go
  // through.
  await page.route('**/api/tryst', (route) =>
    route.request().postData() ? loseAnswer(route) : route.continue(),
  )
  await button(dialog, 'Promise').click()
  await button(question, 'Confirm').click()
  await expect(dialog.getByRole('alert')).toBeVisible()
  await page.unroute('**/api/tryst')
  await time.fill('18:30')
  // No question is expected here: the 18:15 that the server may hold came from this dialog, so
  // 18:30 replaces it straight away.
  await button(dialog, 'Promise').click()
  await expect(dialog).toBeHidden()
  const { trysts } = await actAs(page, 'member', 'GET', '/tryst')
  // The minutes tell the three times apart: 0 for the other member's 14:00, 15 for 18:15 and 30
  // for the last one.
  expect(new Date(trysts[0].arrangedfor).getMinutes()).toBe(30)
})

test('a hand-over with a new time is cancelled only after that time was shown', async ({ page }) => {
  const { dialog, time } = await openHandover(page)
  await beforeRereading(page, async () => {
    await arrange(page, 1, inDays(3))
    await button(dialog, 'Cancel handover').click()
  })
  await expect(page.getByText(/The time has changed to .* 14:00 pm meanwhile/)).toBeVisible()
  await expect(time).toHaveValue('14:00')
  await button(dialog, 'Cancel handover').click()
  await expect(time).toHaveValue('')
  const { trysts } = await actAs(page, 'member', 'GET', '/tryst')
  expect(trysts.map(({ id }: Tryst) => id)).not.toContain(1)
})

test('a new time for a hand-over that was cancelled meanwhile counts after a question', async ({ page }) => {
  const { dialog, time } = await openHandover(page)
  await dialog.getByLabel("You're promising:").selectOption({ index: 1 })
  await time.fill('18:15')
  const { trysts } = await actAs(page, 'member', 'GET', '/tryst')
  await actAs(page, 'member', 'DELETE', '/tryst', { id: trysts[0].id })
  await setVisibility(page, 'hidden')
  // The wait is set up before the page becomes visible, since that starts the reading and a quick
  // answer could otherwise be missed.
  const reread = page.waitForResponse('**/api/tryst?*')
  await setVisibility(page, 'visible')
  await reread

  await button(dialog, 'Promise').click()
  await button(page.getByRole('dialog', { name: 'Somebody else has changed' }), 'Confirm').click()
  await expect(dialog).toBeHidden()
  const { trysts: now } = await actAs(page, 'member', 'GET', '/tryst')
  expect(new Date(now.at(-1).arrangedfor).getMinutes()).toBe(15)
})

test('a note that was left half-edited stays when a colleague has deleted it, until the text is thrown away', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/members/notes')
  const card = page.locator('[id^=note-]').first()
  // Cuts the prefix off the element's id, so 'note-12' would give the number 12 for the API.
  const id = Number((await card.getAttribute('id'))!.slice('note-'.length))
  const dialog = page.getByRole('dialog')
  const line = dialog.getByLabel('Line 1', { exact: true })
  await button(card, 'Edit').click()
  await line.fill('Half a thought')
  await page.keyboard.press('Escape')

  await actAs(page, 'moderator', 'DELETE', '/comment', { id })
  // Another card may have moved under the finger.
  const words = await card.locator('.line').first().innerText()
  // The words were read from whichever card is first now. The dialog has to quote the same ones,
  // so that it asks about the card that was pressed.
  await button(card, 'Delete').click()
  await expect(dialog).toContainText(words)
  await button(dialog, 'Confirm').click()
  await expect(card).toContainText('This note has been deleted.')
  await button(card, 'Edit').click()
  await expect(line).toHaveValue('Half a thought')
  await button(dialog, 'Save').click()
  await expect(dialog.getByRole('alert')).toHaveText("This note isn't there any more.")
  await button(dialog, 'Discard my changes').click()
  await expect(button(card, 'Edit')).toBeHidden()
})

test('a sign-in that has ended is asked for, and makes no member look changed', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/approved/search/1/10')
  const card = page.getByRole('article').first()
  // These come last, in either order.
  for (const part of ['on Ashcombe', '0 RSVPs']) await expect(card).toContainText(part)
  // Taken once the late parts are in, so that the comparison at the end isn't upset by text that
  // was still loading.
  const text = await card.innerText()
  await button(card, 'More').click()
  await button(page, 'Remove').click()
  await pressAsSessionEnds(page, button(page.getByRole('dialog'), 'Confirm'))
  await expect(page.getByRole('dialog').getByLabel('Email address')).toBeVisible()
  await expect(page.getByText('That was not done')).toHaveCount(0)
  expect(await card.innerText()).toBe(text)
})
