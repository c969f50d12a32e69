/*
 * These browser tests read a community's stories, tell a new one with a photo and vote for the
 * newsletter, then open a council's stories and a story that has gone. The first three run at two
 * viewport widths, so their locators must match in both layouts. The page is driven as a person
 * would use it; the telling test also asks the API as a moderator, to see that the story has
 * reached the review queue.
 */
import { actAs, expect, signIn, test } from './helpers/app'
import { crash } from './helpers/requests'

for (const width of [390, 1280]) {
  test.describe(`at ${width} pixels`, () => {
    test.use({ viewport: { width, height: 844 } })

    test("a visitor reads a community's stories, and is asked to sign in to tell one", async ({ page }) => {
      await page.goto('/stories/1')
      await expect(page.getByRole('heading', { level: 1 })).toHaveText(
        'Stories from Trovanars on Ashcombe Trovana',
      )
      // Given a list, toHaveText checks number and order too: exactly these three headings, from
      // top to bottom.
      await expect(page.getByRole('article').getByRole('heading')).toHaveText([
        /jam jars/,
        /"My "new" kitchen"/,
        /piano/,
      ])
      await expect(page.getByRole('button', { name: 'Love this' })).toHaveCount(0)

      await page.getByRole('link', { name: '#1', exact: true }).click()
      await expect(page).toHaveTitle(/Trovana Story: A piano for the school/)
      await page.getByRole('button', { name: 'Photo of the story' }).click()
      await page.getByRole('dialog', { name: 'Story Photo' }).getByRole('button', { name: 'OK' }).click()
      await page.getByRole('button', { name: 'Tell us your story!' }).click()
      await expect(page.getByLabel('Email address')).toBeVisible()
    })

    test('a member tells a story with a photo, which waits for the moderators', async ({ page }) => {
      // Read before and after the telling, so that the test doesn't depend on how many stories are
      // waiting at the start.
      const waiting = async () =>
        (await actAs(page, 'moderator', 'GET', '/session', { components: ['work'] })).work.stories
      const before = await waiting()
      await signIn(page, 'member', '/stories')
      await page.getByRole('button', { name: 'Tell us your story!' }).click()
      const dialog = page.getByRole('dialog')
      // The empty form is sent first: the refusal must leave the dialog open for the fields filled
      // in below.
      await dialog.getByRole('button', { name: 'Add Your Story' }).click()
      await expect(dialog.getByText('Please give us a summary.')).toBeVisible()

      await dialog.getByLabel('quick summary').fill('A bike for Sam')
      await dialog.getByLabel('tell us why').fill('He rides it every day.')
      await dialog.getByRole('button', { name: 'Add a photo' }).click()
      await dialog.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
      await dialog.getByRole('button', { name: 'Rotate left' }).click()
      await dialog.getByLabel('Yes, you can share this').check()
      // One request crashes and the next gets through. The second press sends the same fields
      // without refilling them, and the count of before + 1 shows that two presses made one story.
      await page.route('**/api/stories', crash, { times: 1 })
      await dialog.getByRole('button', { name: 'Add Your Story' }).click()
      await expect(dialog.getByRole('alert')).toContainText('Please send your story again.')
      await dialog.getByRole('button', { name: 'Add Your Story' }).click()
      await expect(dialog.getByText('Happy trovaning!')).toBeVisible()

      expect(await waiting()).toBe(before + 1)
      const { stories } = await actAs(page, 'moderator', 'GET', '/stories', { reviewed: 0 })
      expect(stories[0]).toMatchObject({
        headline: 'A bike for Sam',
        public: 1,
        photo: { id: expect.any(Number) },
      })

      await dialog.getByRole('button', { name: 'Close' }).last().click()
      await expect(dialog).toBeHidden()
      await page.getByRole('button', { name: 'Tell us your story!' }).click()
      // The next story starts with an empty summary, while the consent to share stays ticked.
      await expect(dialog.getByLabel('quick summary')).toHaveValue('')
      await expect(dialog.getByLabel('Yes, you can share this')).toBeChecked()
    })

    test('a member votes for the newsletter, and the list stays in its order', async ({ page }) => {
      await signIn(page, 'member', '/stories/fornewsletter')
      const links = page.getByRole('article').getByRole('link')
      await expect(links).toHaveCount(2)
      // allInnerTexts doesn't wait, hence the check for two links before it.
      const order = await links.allInnerTexts()
      const kitchen = page.getByRole('article').filter({ hasText: 'kitchen' })
      // The names must be exact, because "Unlove this" contains "love this" and names otherwise
      // match by part, whatever the case. Loving, unloving and loving again leaves one vote, which
      // the heading's final 1 confirms.
      for (const name of ['Love this', 'Unlove this', 'Love this']) {
        await kitchen.getByRole('button', { name, exact: true }).click()
        await expect(kitchen.getByRole('button', { name, exact: true })).toBeHidden()
        await expect(kitchen.locator('[aria-busy=true]')).toBeHidden()
        expect(await links.allInnerTexts()).toEqual(order)
      }
      await expect(kitchen.getByRole('heading')).toHaveText(/1$/)
    })
  })
}

test("a council's stories, and a story that has gone", async ({ page }) => {
  await page.goto('/stories/authority/2')
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Midshire County Council')
  await expect(page.getByRole('article')).toHaveCount(2)
  await page.goto('/story/999')
  await expect(page.getByText("Sorry, that story isn't around any more.")).toBeVisible()
})
