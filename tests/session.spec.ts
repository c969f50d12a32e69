import { expect, signIn, test } from './app'

test('a volunteer signs in, closes the app, and is still signed in', async ({ page, context }) => {
  await signIn(page)
  await expect(page.getByText('Morwenna')).toBeVisible()
  await page.close()

  const again = await context.newPage()
  await again.goto('/')
  await expect(again).toHaveURL('/tendrix')
  await expect(again.getByText('Morwenna')).toBeVisible()
})

test('a wrong password says so, keeps the address, and the next try works', async ({ page }) => {
  await page.goto('/tendrix')
  await page.getByLabel('Email address').fill('moderator@sandbox.test')
  await page.getByLabel('Password').fill('wrong')
  await page.getByRole('dialog').getByRole('button', { name: 'Sign in' }).click()
  await expect(page.getByRole('alert')).toContainText('password is wrong')
  await expect(page.getByLabel('Email address')).toHaveValue('moderator@sandbox.test')

  await page.getByLabel('Password').fill('sandbox')
  await page.getByRole('dialog').getByRole('button', { name: 'Sign in' }).click()
  await expect(page.getByText('Morwenna')).toBeVisible()
})
