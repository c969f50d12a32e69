import { expect, signIn, test } from './app'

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
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(page).toHaveURL(MEMBER_PAGE)
})

test('a member who signs out without a network is signed out on this device', async ({ page }) => {
  await page.route('**/api/session', (route) => route.abort())
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('button', { name: 'Logout' }).click()
  await expect(page).toHaveURL('/tendrix')
  await page.unroute('**/api/session')
  await page.goto(MEMBER_PAGE)
  await expect(page.getByRole('button', { name: 'Log in or Register' })).toBeVisible()
})
