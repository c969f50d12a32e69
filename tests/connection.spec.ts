import type { Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { installClock, setVisibility } from './helpers/clock'

const QUEUE = '/tendrix/messages/pending'
const OFFLINE = 'You seem to be offline'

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
  await reject.click({ trial: true })
  await context.setOffline(true)
  await reject.click()
  await expect(page.getByText(OFFLINE)).toBeVisible()
  await post.getByRole('button', { name: 'Approve', exact: true }).click()
  await expect(page.getByText('Are you online?')).toBeVisible()

  await context.setOffline(false)
  await reject.click()
  await expect(page.getByRole('dialog')).toContainText('Reject')
})

test('a queue is right soon after a late connection, and its old card does nothing', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  const post = page.locator('#post-101')
  await expect(post).toBeVisible()
  await setVisibility(page, 'hidden')
  await loseServer(page)
  await actAs(page, 'backup', 'POST', '/message', { id: 101, groupid: 1, action: 'Approve' })
  await setVisibility(page, 'visible')
  await page.waitForTimeout(4000)
  await expect(post).toBeVisible()
  await findServer(page)
  await expect(post).toHaveCount(0, { timeout: 5000 })
})

test('an open chat asks a server that is gone less and less, and is soon up to date again', async ({
  page,
}) => {
  const { skip } = await installClock(page)
  await signIn(page, 'member', '/chats/1')
  await expect(page.getByRole('textbox', { name: 'Message' })).toBeVisible()
  await loseServer(page)
  let sent = 0
  page.on('request', (request) => (sent += Number(request.url().includes('/api/'))))

  for (let passed = 0; passed < 10 * 60; passed += 5) await skip(5000)
  sent = 0
  for (let passed = 0; passed < 2 * 60; passed += 5) await skip(5000)
  expect(sent).toBeGreaterThan(0)
  expect(sent).toBeLessThanOrEqual(8)
})
