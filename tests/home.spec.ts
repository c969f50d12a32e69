/*
 * Checks the ways back to a home page: the Console link for a moderator, the Home link for a
 * member and a visitor, and Back for a visitor who is asked to log in.
 */
import { expect, signIn, test } from './helpers/app'

test('a moderator gets back to the console from pages of every layout', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await signIn(page, 'moderator')

  for (const path of ['/chats', '/stats/authority/2', '/maintenance']) {
    await page.goto(path)
    await page.getByRole('link', { name: 'Console', exact: true }).click()
    await expect(page).toHaveURL('/tendrix')
  }
})

test("a member goes from the console to the members' pages, and Home stays there", async ({ page }) => {
  await signIn(page, 'newcomer')
  await page.getByRole('link', { name: "Go to the members' pages" }).click()
  await expect(page).toHaveURL(/\/(browse|explore)$/)

  await page.goto('/myposts')
  await expect(page.getByRole('link', { name: 'Home' })).toHaveAttribute('href', '/browse')
  await expect(page.getByRole('link', { name: 'Console' })).toHaveCount(0)
})

test('Home takes a visitor to a page that needs no sign-in', async ({ page }) => {
  await page.goto('/maintenance')
  await page.getByRole('link', { name: 'Home' }).click()
  await expect(page.getByRole('heading', { name: 'Trovaning communities across the UK' })).toBeVisible()
  // A count of zero also holds on a page that is still empty, so the heading is awaited first.
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('the login dialog closes when a visitor leaves the page that needed it', async ({ page }) => {
  await page.goto('/what-to-do-with-an-old/chair')
  await page.getByRole('heading', { level: 1 }).waitFor()
  // Changes the address without loading the app anew. pushState fires no event, so popstate is
  // sent by hand to make the router follow. The chair page stays one step back in the history.
  await page.evaluate(() => {
    history.pushState({}, '', '/settings')
    dispatchEvent(new PopStateEvent('popstate'))
  })
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByLabel('Email address')).toBeVisible()
  await expect(dialog.getByRole('button', { name: 'Close' })).toHaveCount(0)

  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})
