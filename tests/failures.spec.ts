/*
 * Breaks requests on purpose and checks what people are told and what they keep. Routes answer
 * with errors, drop answers, expire the sign-in or return odd data. A route is set after the
 * sign-in where the screen should first load properly, and before it where the loading itself is
 * to go wrong. Two helpers serve the queue's tests: one loses the first answer to an action and
 * counts the attempts, the other opens a rejection and leaves its letter half written.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, signInThroughDialog, test } from './helpers/app'
import { crash, expireSignIn, loseAnswer } from './helpers/requests'

const QUEUE = '/tendrix/messages/pending'

/** Lets the server do every such action, and loses the answer to the first. */
async function loseFirstAnswer(page: Page, action: string) {
  // An object, so the caller can read the count after later requests; a returned number would stay
  // 0.
  const sent = { count: 0 }
  await page.route('**/api/message', async (route) => {
    // Other actions pass without being counted. The first matching request raises the count to 1
    // and loses its answer; a second raises it to 2 and goes through, so a repeated sending shows
    // up in the count.
    if (route.request().postDataJSON()?.action !== action || ++sent.count > 1) return route.fallback()
    await loseAnswer(route)
  })
  return sent
}

async function beginRejection(page: Page) {
  await signIn(page, 'moderator', QUEUE)
  await page.locator('#post-101').getByRole('button', { name: 'More' }).click()
  await page.getByRole('button', { name: 'No selling' }).click()
  const letter = page.getByRole('dialog').getByLabel('Message')
  // Waits for the prepared text, which could otherwise arrive late and replace what is typed next.
  await expect(letter).toHaveValue(/^Hi Priya/)
  await letter.fill('Half written')
  return letter
}

test('an approval whose answer is lost is not called undone', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  await loseFirstAnswer(page, 'Approve')
  await page.locator('#post-101').getByRole('button', { name: 'Approve', exact: true }).click()
  // The server has done the approval, so the page may only say that the result is uncertain, and
  // the card must not come back.
  await expect(page.getByText('this may have gone through')).toBeVisible()
  await expect(page.locator('#post-101')).toHaveCount(0)
})

test('a mail whose answer is lost is not sent again', async ({ page }) => {
  await beginRejection(page)
  const sent = await loseFirstAnswer(page, 'Reject')
  await page.getByRole('button', { name: 'Send and Reject' }).click()
  await expect(page.getByText('may have gone through')).toBeVisible()
  // A repeated request would have raised this to 2, and the member would get the same mail twice.
  expect(sent.count).toBe(1)
})

test('maintenance opens its page from a screen that catches its own failures', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  // The code 111 has to lead to the maintenance page, even though this screen shows other failures
  // in a message of its own.
  await page.route('**/api/message', (route) => route.fulfill({ json: { ret: 111, status: 'Back soon' } }))
  await page.locator('#post-101').getByRole('button', { name: 'Approve', exact: true }).click()
  await expect(page).toHaveURL('/maintenance')
})

test('a half-written rejection outlasts an expired sign-in', async ({ page }) => {
  const letter = await beginRejection(page)
  // Only the first sending meets an expired sign-in; the one after signing in again reaches the
  // server.
  await page.route('**/api/message', expireSignIn, { times: 1 })
  await page.getByRole('button', { name: 'Send and Reject' }).click()
  await page.getByLabel('Email address').click()
  await signInThroughDialog(page, 'moderator', QUEUE)
  // The same dialog has to be there still, with the typed text and not the prepared one.
  await expect(letter).toHaveValue('Half written')
  await page.getByRole('button', { name: 'Send and Reject' }).click()
  await expect(page.locator('#post-101')).toHaveCount(0)
})

test('a sign-out reaches a second tab', async ({ page, context }) => {
  await signIn(page, 'moderator', QUEUE)
  // A page in the same context shares cookies and storage with the first, as a second tab does.
  const second = await context.newPage()
  await second.goto(QUEUE)
  await expect(second.locator('#post-101')).toBeVisible()

  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByText('Logout').click()
  await expect(second.getByLabel('Email address')).toBeVisible()
  // After a reload the tab depends on the stored session alone, so this shows that the sign-out
  // was more than a change of view.
  await second.reload()
  await expect(second.getByLabel('Email address')).toBeVisible()
})

test('a failure that was closed leaves nothing over the page', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  await page.route('**/api/message', crash)
  await page.locator('#post-101').getByRole('button', { name: 'Approve' }).click()
  const toast = page.locator('.toast')
  await toast.getByRole('button', { name: 'Close' }).click()
  await expect(toast).toHaveCount(0)
  // Asks which element would receive a click 50 pixels from the list's left edge, at half its
  // height. If that is the list itself, the empty container still blocks the page beneath.
  const isCovered = await page.locator('.toasts').evaluate((list) => {
    const { left, top, height } = list.getBoundingClientRect()
    return document.elementFromPoint(left + 50, top + height / 2) === list
  })
  expect(isCovered).toBe(false)
})

test('a queue shows a post without groups, and takes null for an empty page', async ({ page }) => {
  const post = { id: 7, type: 'Offer', subject: 'OFFER: Lamp (Town)', textbody: 'Works', groups: null }
  // The first request takes the only entry. For later ones shift() gives undefined, and spreading
  // that adds nothing, so messages stays null.
  const pages = [{ messages: [post], context: { id: 7 } }]
  const errors: Error[] = []
  // Collects uncaught errors from the start, because null could break the page's code without a
  // visible sign.
  page.on('pageerror', (error) => errors.push(error))
  await page.route('**/api/messages?*', (route) =>
    route.fulfill({ json: { ret: 0, messages: null, ...pages.shift() } }),
  )
  // Only a request for a further page carries the context of the one before, so this waits for the
  // answer with null.
  const lastPage = page.waitForResponse(/api\/messages\?.*context/)
  await signIn(page, 'moderator', QUEUE)
  await lastPage
  await expect(page.locator('#post-7')).toContainText('Works')
  await expect(page.getByText('Loading')).toHaveCount(0)
  await expect(page.getByRole('button', { name: 'Try again' })).toHaveCount(0)
  expect(errors).toEqual([])
})

test("hand-overs that fail to load in the background add no toast to a page's own failure", async ({
  page,
}) => {
  await page.route(/\/api\/(tryst|user)\?/, crash)
  const failed = page.waitForResponse(/\/api\/tryst\?/)
  await signIn(page, 'member', '/profile/9')
  // Waits for the whole failed answer, since a toast could not be ruled out any earlier.
  await (await failed).finished()
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible()
  // Counted once, because a retrying check would pass when the toast has timed out.
  expect(await page.getByText('Sorry, something went wrong').count()).toBe(0)
})

test('a popular post without an address and an event without a start are shown', async ({ page }) => {
  // The address is null, but the subject and the number of views still have to be shown.
  const post = { id: 7, url: null, subject: 'OFFER: Lamp (Town)', views: 3, replies: 1 }
  const event = { id: 7, title: 'Repair morning', earliestDate: { start: null, end: null } }
  await page.route('**/api/dashboard?*PopularPosts*', (route) =>
    route.fulfill({ json: { ret: 0, components: { PopularPosts: [post] } } }),
  )
  await page.route('**/api/communityevent?*', (route) =>
    route.fulfill({ json: { ret: 0, communityevent: event } }),
  )
  // Tall enough for all the dashboard's sections, which load only near the view.
  await page.setViewportSize({ width: 1280, height: 3000 })
  await signIn(page)
  // Steps up to the parent, because the number of views stands beside the subject and not in it.
  await expect(page.getByText(post.subject).locator('..')).toContainText(/7\s*web 3 views/)
  await page.goto('/communityevent/7')
  await expect(page.getByText(event.title).first()).toBeVisible()
})
