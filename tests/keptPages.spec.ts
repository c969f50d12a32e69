import type { Page } from '@playwright/test'
import { expect, signIn, signInThroughDialog, test, type SignIn } from './helpers/app'
import { followLink } from './helpers/followLink'

const positionNow = (page: Page) =>
  page.evaluate(() => {
    const card = document.elementFromPoint(innerWidth / 2, innerHeight / 2)!.closest('[id]')!
    return `${card.id} at ${Math.round(card.getBoundingClientRect().top)}`
  })

/** Which card is in the middle of the screen, and where it stands, once the page has come to rest. */
async function positionOf(page: Page) {
  let last = ''
  const isAtRest = async () => last === (last = await positionNow(page))
  await expect.poll(isAtRest, { intervals: [400] }).toBe(true)
  return last
}

test.describe('with long lists', () => {
  test.use({ scale: 20 })

  const LISTS: [SignIn, string, string][] = [
    ['moderator', '/tendrix/members/approved/1', '/browse'],
    ['member', '/explore/Ashcombe', '/about'],
  ]
  for (const [who, list, next] of LISTS) {
    test(`Back returns to where one was in ${list}`, async ({ page }) => {
      await signIn(page, who, list)
      await page.waitForLoadState('networkidle')
      for (let turns = 0; turns < 5; turns++) {
        // On a busy machine a turn of the wheel may count only later.
        await page.evaluate(() => scrollBy(0, 900))
        await page.waitForTimeout(200)
      }
      await page.waitForLoadState('networkidle')
      const before = await positionOf(page)
      expect(await page.evaluate(() => scrollY)).toBeGreaterThan(3000)

      await followLink(page, next)
      await expect(page.locator('main')).toBeVisible()
      await page.goBack()
      await page.waitForLoadState('networkidle')
      expect(await positionOf(page)).toEqual(before)
    })
  }
})

test('a page that was left sets no title and asks for nothing, and the next person doesn’t find it', async ({
  page,
}) => {
  await page.clock.install()
  await signIn(page, 'member', '/chitchat')
  const box = page.getByPlaceholder("What's going on in your world?")
  await box.fill('Half a thought')
  await followLink(page, '/about')
  await expect(page).toHaveTitle(/About/)

  const asked: string[] = []
  page.on('request', (request) => asked.push(request.url()))
  await page.clock.runFor(5 * 60_000)
  // The header goes on counting what is new.
  const isOfPage = (url: string) => /newsfeed|message/.test(url) && !url.includes('count=true')
  expect(asked.filter(isOfPage)).toEqual([])
  await expect(page).toHaveTitle(/About/)

  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('button', { name: 'Logout' }).or(page.getByText('Logout')).first().click()
  await signInThroughDialog(page, 'newcomer', '/chitchat')
  await expect(box).toHaveValue('')
})
