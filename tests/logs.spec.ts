/*
 * Reads logs as a moderator at a narrow and a wide window, once for a community and once for a
 * member. The first test also records the search term of the requests that the page sends, to
 * prove that changing tabs clears it.
 */
import { expect, signIn, test } from './helpers/app'

for (const width of [390, 1280]) {
  test(`a moderator reads and searches a community's logs at ${width} pixels`, async ({ page }) => {
    await page.setViewportSize({ width, height: 800 })
    const searches: (string | null)[] = []
    // Listens before the sign-in opens the page, so no request is missed. Requests with a context
    // are left out, which keeps scrolling from adding entries.
    page.on('request', (request) => {
      const { pathname, searchParams } = new URL(request.url())
      if (pathname === '/api/logs' && !/context/.test(request.url()))
        searches.push(searchParams.get('search'))
    })
    await signIn(page, 'moderator', '/tendrix/logs')
    const rows = page.locator('.log')
    const box = page.getByRole('searchbox')
    await page.getByLabel('Community').selectOption('1')
    await expect(rows.first()).toContainText('Posted 102 WANTED: Cot mattress to Ashcombe currently Pending')

    await box.fill(' chargers ')
    await box.press('Enter')
    await expect(rows.first()).toContainText('Approved message 106 OFFER: Phone chargers')
    await page.getByRole('tab', { name: 'Messages' }).click()
    await expect(box).toHaveValue('')
    await expect(rows.first()).toContainText('Cot mattress')

    await box.fill('nothing like it')
    await box.press('Enter')
    await expect(page.getByText('There are no logs to show.')).toBeVisible()
    await page.getByRole('tab', { name: 'Members' }).click()
    await expect(rows.first()).toContainText('Joined Ashcombe Clicked on Join button')
    // One entry for each load: choosing the community, the search with its spaces trimmed, the
    // Messages tab, the second search, the Members tab. A missing term counts as an empty one.
    expect(searches.map((term) => term ?? '')).toEqual(['', 'chargers', '', 'nothing like it', ''])

    // Loading more logs makes the page longer, so one scroll may not reach the end. The short
    // timeout lets each try give up soon and scroll again.
    await expect(async () => {
      await page.evaluate(() => scrollTo({ top: document.body.scrollHeight, behavior: 'instant' }))
      await expect(page.locator('#log-2 .log')).toBeInViewport({ timeout: 500 })
    }).toPass()
  })

  test(`a moderator reads a member's logs and modmails at ${width} pixels`, async ({ page }) => {
    await page.setViewportSize({ width, height: 800 })
    await signIn(page, 'moderator', '/tendrix/members/approved/search/1/10')
    const dialog = page.getByRole('dialog')
    await page.getByRole('button', { name: /logs/i }).click()
    await expect(dialog.locator('.log').first()).toContainText('Approved message 106 OFFER: Phone chargers')
    await dialog.getByRole('button', { name: 'Close' }).last().click()
    // The same locator serves both dialogs, so the first must be gone before the second is read.
    await expect(dialog).toBeHidden()
    await page.getByRole('button', { name: /Modmail/ }).click()
    await expect(dialog.locator('.log').first()).toContainText(/Rejected|Modmail sent|Mod sent/)
    // Approvals appear in the member's full logs but must not be among the modmails.
    await expect(dialog).not.toContainText('Approved message')
  })
}
