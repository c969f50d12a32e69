/*
 * Checks what a moderator can change about the person behind a post: notes, and the posting
 * status. Both are reached by opening the poster's details from a card, and both must hold beyond
 * that card, on another post by the same person or after a reload.
 */
import { expect, signIn, test } from './helpers/app'
import { loadAll } from './helpers/pending'

test('a note on a poster shows on all their posts, and goes again', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  const card = (item: string) => page.getByRole('article').filter({ hasText: `OFFER: ${item}` })
  const dialog = page.getByRole('dialog')

  await card('Oak bookcase').getByRole('button', { name: 'Priya Nair' }).click()
  await card('Oak bookcase').getByRole('button', { name: 'Show actions' }).click()
  await card('Oak bookcase').getByRole('button', { name: 'Add note' }).click()
  // The tags are there on purpose: the card must show them as plain text.
  await dialog.getByLabel('Line 1', { exact: true }).fill('Only answers <b>in the evening</b>')
  await dialog.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(card('Oak bookcase')).toContainText('Only answers <b>in the evening</b>')

  await loadAll(page)
  const other = page.locator('#post-111')
  await other.scrollIntoViewIfNeeded()
  await expect(other).toContainText('Only answers')
  await other.getByRole('button', { name: 'Delete', exact: true }).click()
  await dialog.getByRole('button', { name: 'Confirm' }).click()
  // The card must still be there without the note. Otherwise the next check would pass for the
  // wrong reason.
  await expect(other).toContainText('Child bike')
  await expect(other).not.toContainText('Only answers')
})

test('a posting status that the server refuses goes back, one that it takes stays', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  const card = page.getByRole('article').first()
  await card.getByRole('button', { name: 'Priya Nair' }).click()
  const status = card.getByLabel('Posting status')
  const chosen = status.locator('option:checked')

  // The refusal comes as a normal answer whose "ret" is not 0, so the page can't rely on the HTTP
  // status to notice it.
  await page.route('**/api/user', (route) => route.fulfill({ json: { ret: 2, status: 'Permission denied' } }))
  await status.selectOption("Can't Post")
  await expect(card.getByRole('alert')).toHaveText('Permission denied')
  // The choice returns to what it was before, so the list never shows a status that was not saved.
  await expect(chosen).toHaveText('Group Settings')

  await page.unroute('**/api/user')
  await status.selectOption('Moderated')
  await expect(card.getByLabel('Saved')).toBeVisible()
  // After a reload the status comes from the server, which proves that it was stored.
  await page.reload()
  await card.getByRole('button', { name: 'Priya Nair' }).click()
  await expect(chosen).toHaveText('Moderated')
})
