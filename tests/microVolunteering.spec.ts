/*
 * Follows the small tasks that a dialog asks of people: how they are answered, when they come back
 * and when they must not open. The page's clock is set ahead so that an ask is due, and some tests
 * move it on further. Others hold requests at a gate, which lets them put typing exactly between
 * an ask, its answer and the loading of the dialog's code. Waits for a request or an answer are
 * set up before the step that lets it happen.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from './helpers/app'
import { chatParts } from './helpers/chat'
import { gate } from './helpers/requests'

/** Presses a button of the dialog once that has opened and covers the page. Until then its buttons move. */
async function press(page: Page, name: string) {
  await page.locator('#app > [inert]').waitFor()
  await page.getByRole('dialog').getByRole('button', { name }).click()
}

/** Opens a page two hours after the sign-in, when the next ask is due. */
async function openLater(page: Page, who: 'member' | 'backup', path: string) {
  // The clock is installed before the first page loads, as that page would otherwise start with
  // the real time, when no ask is due yet.
  await page.clock.install({ time: Date.now() + 2 * 3_600_000 })
  await signIn(page, who, path)
}

/** Leaves Browse and returns to it, which makes the prompt decide again. */
async function browseAgain(page: Page) {
  await page.getByRole('link', { name: 'Events', exact: true }).click()
  const heading = page.getByRole('heading', { name: 'Community Events', exact: true })
  // Waits for Events to be there, since a second click that came too early would lead to a Browse
  // that was never left.
  await expect(heading).toBeVisible()
  await page.getByRole('link', { name: 'Browse', exact: true }).click()
  await expect(heading).toBeHidden()
}

test.use({ viewport: { width: 1280, height: 844 } })

test("a member answers the four kinds of task, and isn't asked again that day", async ({ page, context }) => {
  const answers: object[] = []
  let asked = 0
  let refusePhoto = true
  await page.route('**/api/microvolunteering*', (route) => {
    const answer = route.request().postDataJSON()
    // A request without a body is an ask and is only counted. The answer for photo 1023 is refused
    // until refusePhoto is cleared, and is neither recorded nor passed on. Other answers are
    // recorded and go on their way.
    if (!answer) asked++
    else if (answer.photoid === 1023 && refusePhoto)
      return route.fulfill({ json: { ret: 2, status: 'Busy' } })
    else answers.push(answer)
    return route.fallback()
  })
  // Set on the context because the sharing page opens as a new page, which page.route would not
  // cover.
  await context.route('https://facebook.sandbox.test/**', (route) => route.fulfill({ body: 'Shared' }))
  await openLater(page, 'member', '/browse')

  await press(page, "No, something's not right")
  await page.getByLabel('This could be better').check()
  await page.getByLabel("Please explain what's wrong:").fill('How big is it?')
  await press(page, 'Send your comments')

  await press(page, 'Photo 2')
  await press(page, 'All photos look good')
  await expect(page.getByText('Busy')).toBeVisible()
  refusePhoto = false
  // The expected list holds each photo once, so this press must not repeat an answer that was
  // already accepted.
  await press(page, 'All photos look good')

  for (const term of ['settee', 'sofa', 'bike']) await press(page, term)
  await press(page, 'Submit - these terms are similar')

  await expect(page.getByRole('img', { name: '3 of 5 tasks done' })).toBeVisible()
  const sharePage = context.waitForEvent('page')
  await press(page, 'Share on Facebook')
  await expect(await sharePage).toHaveURL(/posts%2F5001/)
  // Pages under test never lose the focus by themselves.
  for (const type of ['blur', 'focus']) await page.evaluate((name) => dispatchEvent(new Event(name)), type)
  await expect(page.getByRole('dialog')).toBeHidden()

  // toMatchObject ignores further fields in an answer, but needs the same number of answers in the
  // same order.
  expect(answers).toMatchObject([
    { msgid: 144, response: 'Reject', msgcategory: 'CouldBeBetter', comments: 'How big is it?' },
    { photoid: 1021, response: 'Approve', deg: 0 },
    { photoid: 1022, response: 'Reject', deg: 90 },
    { photoid: 1023, response: 'Approve', deg: 0 },
    { searchterm1: 2, searchterm2: 1 },
    { facebook: 1, response: 'Approve' },
  ])
  await browseAgain(page)
  await page.getByRole('article').first().waitFor()
  // Read only after Browse has shown its posts, so that asks made on the return are counted. Five
  // is one more than the four tasks.
  expect(asked).toBe(5)
})

test('somebody is invited, accepts, and then asks not to be asked again', async ({ page }) => {
  await openLater(page, 'backup', '/message/141')
  await expect(page.getByText('This is something members see.')).toBeVisible()
  await press(page, "Yes, I'm happy to do that")
  await expect(page.getByRole('dialog', { name: 'Does this post look OK?' })).toBeVisible()

  const change = page.waitForRequest((request) => !!request.postData()?.includes('trustlevel'))
  await press(page, "Don't ask me again")
  expect((await change).postDataJSON()).toMatchObject({ id: 2, trustlevel: 'Declined' })
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('somebody without a place, whom Browse sends on, is not invited there', async ({ page }) => {
  await openLater(page, 'backup', '/browse')
  await expect(page).toHaveURL('/explore')
  // toBeHidden passes at once on a page that is still empty, so the heading is waited for first.
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('a comment on a post comes back with the next ask', async ({ page }) => {
  await openLater(page, 'member', '/browse')
  await press(page, "No, something's not right")
  const comment = page.getByLabel("Please explain what's wrong:")
  await comment.fill('How big is it?')
  await page.keyboard.press('Escape')
  await expect(comment).toBeHidden()
  // 3,700,000 ms are 1 hour, 1 minute and 40 seconds. That is the pause after Escape, while 'Ask
  // again tomorrow' below is followed by 26 hours.
  await page.clock.fastForward(3_700_000)
  await browseAgain(page)
  await expect(comment).toHaveValue('How big is it?')

  await press(page, 'Ask again tomorrow')
  await expect(comment).toBeHidden()
  await page.clock.fastForward('26:00:00')
  await browseAgain(page)
  await expect(comment).toHaveValue('How big is it?')
})

test('a task does not open over a reply that is being written', async ({ page }) => {
  const asking = gate()
  await page.route('**/api/microvolunteering*', asking.hold)
  const asked = page.waitForRequest('**/api/microvolunteering*')
  await openLater(page, 'member', '/message/144')
  await asked
  const box = page.getByLabel('Your reply')
  await box.fill('We would')
  const task = page.waitForResponse('**/api/microvolunteering*')
  asking.open()
  await task
  // Typed key by key after the task has arrived: a dialog that opened would take the focus, and
  // the text would come out incomplete.
  await box.pressSequentially(' love the tent')
  await expect(box).toHaveValue('We would love the tent')
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('a task waits until the next message in a chat is written', async ({ page }) => {
  const asking = gate()
  await page.route('**/api/microvolunteering*', asking.hold)
  await openLater(page, 'member', '/chats/1')
  const { box, button, dialog } = chatParts(page)
  await box.fill('Perfect')
  const asked = page.waitForRequest('**/api/microvolunteering*')
  await button('Send').click()
  await asked
  await box.pressSequentially('See you ')
  asking.open()
  // Nothing is awaited between opening the gate and this line, so the answer can't come before the
  // wait is set up.
  const task = page.waitForResponse('**/api/message?*')
  await task
  await box.pressSequentially('tomorrow')
  await expect(box).toHaveValue('See you tomorrow')
  await expect(dialog).toBeHidden()
  await button('Send').click()
  await expect(dialog).toBeVisible()
})

test('a task does not open over a message that somebody begins while its dialog loads', async ({ page }) => {
  const code = gate()
  const MODAL = '**/assets/MicroVolunteeringTaskModal-*.js'
  await page.route(MODAL, code.hold)
  await openLater(page, 'member', '/chats/1')
  const { box, button, dialog } = chatParts(page)
  await box.fill('Perfect')
  const loading = page.waitForRequest(MODAL)
  await button('Send').click()
  await loading
  await box.pressSequentially('S')
  const loaded = page.waitForResponse(MODAL)
  code.open()
  await loaded
  await box.pressSequentially('ee you tomorrow')
  await expect(box).toHaveValue('See you tomorrow')
  await expect(dialog).toBeHidden()

  await box.clear()
  // The box was empty for a moment. The full 'Thanks' shows that the waiting dialog did not use it
  // to open and take the keys.
  await box.pressSequentially('Thanks', { delay: 50 })
  await expect(box).toHaveValue('Thanks')
  await button('Send').click()
  await expect(dialog).toBeVisible()
})
