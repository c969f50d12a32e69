import { expect, signIn, test } from './app'

test('a volunteer approves a post: it goes, the next takes its place, and the counts fall', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  const cards = page.getByRole('article')
  await expect(cards.nth(1)).toBeVisible()
  const [first, second] = await cards.getByRole('heading').allTextContents()
  const menu = page.getByRole('button', { name: 'Menu' })
  const before = Number(await menu.innerText())

  await cards.first().getByRole('button', { name: 'Approve' }).click()
  await expect(page.getByRole('heading', { name: first, exact: true })).toHaveCount(0)
  await expect(cards.getByRole('heading').first()).toHaveText(second)
  await expect(cards.first()).toBeInViewport()
  await expect(menu).toHaveText(String(before - 1), { timeout: 2000 })
})
