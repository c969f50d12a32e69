/*
 * Checks how pages behave when the connection, the server or a script is lost, and how soon they
 * recover. Switching the context offline cuts off the whole browser, while an aborting route
 * affects just the matching requests of one page, so actAs can still change things on the server
 * meanwhile. Tests about long waits move a fake clock instead of waiting.
 */
import type { Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { installClock, setVisibility } from './helpers/clock'
import { gate } from './helpers/requests'

const QUEUE = '/tendrix/messages/pending'
const OFFLINE = 'You seem to be offline'

/**
 * Aborts the page's API requests, while its documents and scripts still load. findServer has to
 * use the same pattern, because a route is removed by the pattern it was registered with.
 */
const loseServer = (page: Page) => page.route('**/api/**', (route) => route.abort())
const findServer = (page: Page) => page.unroute('**/api/**')

async function openFromMenu(page: Page, entry: RegExp) {
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('link', { name: entry }).click()
}

test('without a connection a page stays with its text, and the link works again later', async ({
  page,
  context,
}) => {
  await signIn(page, 'member', '/chitchat')
  const post = page.getByLabel('Chat to nearby trovanars!')
  await post.fill('Half written')
  await context.setOffline(true)
  await openFromMenu(page, /^Settings/)
  await expect(page.getByText(OFFLINE)).toBeVisible()
  // The failed change of page must leave the old one in place, together with the text that has not
  // been sent.
  await expect(post).toHaveValue('Half written')

  await context.setOffline(false)
  await page.getByRole('link', { name: /^Settings/ }).click()
  await expect(page.getByText('Your Public Profile')).toBeVisible()
  await page.goBack()
  await expect(post).toHaveValue('Half written')
})

test('without a connection a dialog and a decision ask whether one is online', async ({ page, context }) => {
  await signIn(page, 'moderator', QUEUE)
  const post = page.locator('#post-101')
  const reject = post.getByRole('button', { name: 'Reject' })
  // A trial click waits until the button can be pressed but does not press it. The page is thus
  // ready before the connection goes, and the real press fails for want of a line alone.
  await reject.click({ trial: true })
  await context.setOffline(true)
  await reject.click()
  await expect(page.getByText(OFFLINE)).toBeVisible()
  await post.getByRole('button', { name: 'Approve', exact: true }).click()
  await expect(page.getByText(/Oak bookcase.*Are you online?/)).toBeVisible()

  await context.setOffline(false)
  await reject.click()
  await expect(page.getByRole('dialog')).toContainText('Reject')
})

test('a login whose code hangs and is lost says so, and opens once the code can be had', async ({ page }) => {
  const line = gate()
  // The request for the login's code first hangs and, once the gate is opened, fails. This gives
  // the two messages in turn.
  await page.route('**/assets/login-*', (route) => line.opened.then(() => route.abort()))
  await page.goto('/message/144')
  await page.getByRole('button', { name: 'Log in or Register' }).click()
  await expect(page.getByText('This takes longer than usual.')).toBeVisible()
  line.open()
  await expect(page.getByText(OFFLINE)).toBeVisible()

  await page.unroute('**/assets/login-*')
  // Nobody presses the button again: the page itself keeps asking for the code and opens the
  // dialog.
  await expect(page.getByRole('dialog')).toBeVisible()
})

test('a login whose code is asked for in vain is asked for once more', async ({ page }) => {
  await page.clock.install()
  let requests = 0
  // The counter is read before it is raised. The first request sees 0 and is left without an
  // answer; the second sees 1 and goes through.
  await page.route('**/assets/login-*', async (route) => requests++ && route.continue())
  await page.goto('/message/144')
  await page.getByRole('button', { name: 'Log in or Register' }).click()
  await expect.poll(() => requests).toBe(1)
  // The clock may move only after the first request has gone out. The jump of 31 seconds then
  // stands in for the wait after which the page gives up and asks again.
  await page.clock.fastForward(31_000)
  await expect(page.getByRole('dialog')).toBeVisible()
})

test('a first visit that loses its line offers to load the page again', async ({ page }) => {
  await page.route('**/*.js', (route) => route.abort())
  await page.goto('/message/144')
  const again = page.getByRole('link', { name: 'Try again' })
  await expect(again).toBeVisible()
  await page.unroute('**/*.js')
  await again.click()
  await expect(page.getByLabel('Your reply:')).toBeVisible()
  await expect(again).toHaveCount(0)
})

test('a queue is right soon after a late connection, and its old card does nothing', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  const [post, other] = [101, 102].map((id) => page.locator(`#post-${id}`))
  await expect(other!).toBeVisible()
  await setVisibility(page, 'hidden')
  await loseServer(page)
  // Both posts are approved by somebody else while the page is hidden and cut off, so its cards
  // are out of date when it is shown again.
  for (const id of [101, 102])
    await actAs(page, 'backup', 'POST', '/message', { id, groupid: 1, action: 'Approve' })
  await setVisibility(page, 'visible')
  await post!.getByRole('button', { name: 'More' }).click()
  await button(post!, 'Delete').click()
  // Lets the page fail for four real seconds. It then has five more to drop the other card, which
  // a long pause between its tries would exceed.
  await page.waitForTimeout(4000)
  await findServer(page)
  await expect(other!).toHaveCount(0, { timeout: 5000 })

  // This dialog was opened from the old card. Confirming must report the approval instead of
  // deleting a post that is live by now.
  await button(page.getByRole('dialog'), 'Confirm').click()
  await expect(page.getByText('This post has been approved meanwhile.')).toBeVisible()
  await expect(post!).toHaveCount(0)
})

/**
 * The noun serves twice: as the start of the card ids, such as thread- or post-, and as the word
 * on the button. The literal types kept by "as const" let the fields be passed on as exact values.
 */
const OVERNIGHT = [
  {
    path: '/chitchat',
    by: 'newcomer',
    request: '/newsfeed',
    data: { message: 'Good morning' },
    noun: 'thread',
  },
  {
    path: '/browse',
    by: 'moderator',
    request: '/message',
    data: { id: 101, groupid: 1, action: 'Approve' },
    noun: 'post',
  },
] as const

for (const { path, by, request, data, noun } of OVERNIGHT) {
  test(`${path} offers what came overnight`, async ({ page }) => {
    const { skip } = await installClock(page)
    await signIn(page, 'member', path)
    const cards = page.locator(`[id^=${noun}-]`)
    await expect(cards.nth(2)).toBeVisible()
    const first = await cards.first().getAttribute('id')
    await setVisibility(page, 'hidden')
    await actAs(page, by, 'POST', request, data)
    // Eight hours pass on the page's clock while it is hidden: 8 × 3,600,000 milliseconds.
    await skip(8 * 3_600_000)
    await setVisibility(page, 'visible')
    await page.getByRole('button', { name: `Show 1 new ${noun}` }).click()
    await expect(cards.first()).not.toHaveId(first!)
    await expect(cards.first()).toBeInViewport()
  })
}

test('an open chat asks a server that is gone less and less, and is soon up to date again', async ({
  page,
}) => {
  const { skip } = await installClock(page)
  const { id } = await actAs(page, 'newcomer', 'PUT', '/chat/rooms', { chattype: 'User2User', userid: 5 })
  const write = (message: string) => actAs(page, 'newcomer', 'POST', '/chatmessages', { roomid: id, message })
  await write('Hello')
  await signIn(page, 'member', `/chats/${id}`)
  const chat = page.getByRole('main')
  await expect(chat.getByText('Hello').last()).toBeVisible()
  await loseServer(page)
  let sent = 0
  // Counts requests as they are sent, so those that the route aborts are included.
  page.on('request', (request) => (sent += Number(request.url().includes('/api/'))))

  // Ten minutes pass in 120 steps of five seconds, which gives the page time to stretch its
  // pauses. The counter is then reset, and the next two minutes may hold one to eight requests, so
  // on average at least 15 seconds lie between them.
  for (let passed = 0; passed < 10 * 60; passed += 5) await skip(5000)
  sent = 0
  for (let passed = 0; passed < 2 * 60; passed += 5) await skip(5000)
  expect(sent).toBeGreaterThan(0)
  expect(sent).toBeLessThanOrEqual(8)

  await findServer(page)
  await write('Back again')
  // The long pauses must not delay the recovery: the new message has to appear within 30 seconds
  // of the page's clock.
  for (let passed = 0; passed < 30; passed += 5) await skip(5000)
  await expect(chat.getByText('Back again').last()).toBeVisible()
})
