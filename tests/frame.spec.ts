/*
 * Drives the members' layout in a browser: the phone menu, signing out, the badges and a link that
 * switches accounts. Each test starts signed in as the member through the shared set-up, and then
 * works only with what the layout offers. Routes and listeners are set before the click whose
 * requests they concern.
 */
import type { Request } from '@playwright/test'
import { expect, signIn, test } from './helpers/app'
import { expectSaved } from './helpers/savedState'

// The 404 page has the members' layout and needs no data.
const MEMBER_PAGE = '/nowhere'

test.beforeEach(async ({ page }) => {
  await page.goto(MEMBER_PAGE)
  await page.getByRole('button', { name: 'Log in or Register' }).click()
  await signIn(page, 'member', MEMBER_PAGE)
})

test('a member navigates on a phone, and sees the unread count', async ({ page }) => {
  const menu = page.getByRole('navigation', { name: 'Main' })
  await expect(menu).toBeHidden()
  await expect(page).toHaveTitle(/^\(\d+\) /)

  await page.getByRole('button', { name: 'Menu' }).click()
  await expect(menu.getByRole('link')).toHaveCount(10)
  await menu.getByRole('link', { name: 'Help' }).click()
  await expect(page).toHaveURL('/help')
  await expect(menu).toBeHidden()
  await page.getByRole('button', { name: 'Menu' }).click()
  await expect(menu).toBeVisible()
  // With the menu open, going back in the browser closes the menu and stays on /help. Returning to
  // the earlier page takes a second step, here the page's own Back button.
  await page.goBack()
  await expect(menu).toBeHidden()
  await expect(page).toHaveURL('/help')
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(page).toHaveURL(MEMBER_PAGE)
})

test('a member who signs out without a network is signed out on this device', async ({ page }) => {
  await page.route('**/api/session', (route) => route.abort())
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('button', { name: 'Logout' }).click()
  await expect(page).toHaveURL('/tendrix')
  // The failed request must not bring the member back: with the server reachable again, a fresh
  // load still offers the log-in.
  await page.unroute('**/api/session')
  await page.goto(MEMBER_PAGE)
  await expect(page.getByRole('button', { name: 'Log in or Register' })).toBeVisible()
})

test('the badges come with the sign-in', async ({ page }) => {
  await page.getByRole('button', { name: 'Menu' }).click()
  await expect(page.getByRole('link', { name: /My Posts/ })).toContainText(/\d/)
  await expect(page.getByRole('link', { name: /ZizuVivo/ })).toContainText(/\d/)
})

test("a link that changes the account fetches the new person's chats and notifications", async ({ page }) => {
  await expect(page).toHaveTitle(/^\(\d+\) /)
  await expectSaved(page, 'Mel Green')
  await page.goto(`${MEMBER_PAGE}?u=1&k=sandbox`)
  const confirm = page.getByRole('button', { name: 'Confirm' })
  await confirm.waitFor()

  // Waiting starts before the click, or a quick answer could be missed. A request without a body
  // gives null here, hence the optional access.
  const signedIn = page.waitForResponse((answer) => !!answer.request().postDataJSON()?.k)
  const requests: Request[] = []
  page.on('request', (request) => requests.push(request))
  await confirm.click()
  const { token } = (await (await signedIn).json()).persistent
  // Requests of the former account may be in the list too, so only those that carry the new token
  // count.
  const paths = () =>
    requests
      .filter((request) => request.headers().authorization?.includes(token))
      .map((request) => new URL(request.url()).pathname)
  await expect.poll(paths).toEqual(expect.arrayContaining(['/api/chat/rooms', '/api/notification']))
})
