/*
 * Checks that photos survive a lost connection. Each entry of TASKS fills in one kind of form up
 * to its file chooser, and one shared test then goes offline, adds the photo, tries to send and
 * comes back online. A last test loses the connection during the first request for an upload
 * address and expects the picture to show later.
 */
import type { Page, Route } from '@playwright/test'
import { expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'

/** What somebody writes, with a photo, up to the button that sends it. */
const TASKS: {
  what: string
  path: string
  write: (page: Page) => Promise<void>
  send: string
  photo?: string
}[] = [
  {
    // The code that reads such a photo can't be loaded, either.
    photo: 'photo.heic',
    what: 'a new post',
    path: '/give',
    send: 'Next',
    async write(page) {
      await page.getByLabel('What is it?').fill('Jam jars')
      await page.getByLabel('Please give a few details:').fill('Any colour')
      await button(page, 'Add photos').click()
    },
  },
  {
    what: 'an edited post',
    path: '/mypost/172',
    send: 'Save',
    async write(page) {
      await button(page, 'Edit').click()
      await button(page, 'Add photos').click()
    },
  },
  {
    what: 'a story',
    path: '/stories',
    send: 'Add Your Story',
    async write(page) {
      await button(page, 'Tell us your story!').click()
      await page.getByLabel('quick summary').fill('A bike for Sam')
      await page.getByLabel('tell us why').fill('He rides it every day.')
      await button(page, 'Add a photo').click()
    },
  },
  {
    what: 'a thread of the newsfeed',
    path: '/chitchat',
    send: 'Post it!',
    async write(page) {
      await page.getByLabel('Chat to nearby trovanars!').fill('Whose cat is this?')
      await button(page, 'Add photo').click()
    },
  },
]

// An entry without a photo of its own uses turned.jpg.
for (const { what, path, write, send, photo = 'turned.jpg' } of TASKS) {
  test(`${what} does not go out without its photo, which is sent once the connection is back`, async ({
    page,
    context,
  }) => {
    await signIn(page, 'member', path)
    await write(page)
    const chooser = page.locator('input[type=file]')
    // A file input is often hidden behind a button, so it is only required to exist. It must be
    // there before the connection goes, as the form could no longer load afterwards.
    await chooser.waitFor({ state: 'attached' })
    await context.setOffline(true)
    await chooser.setInputFiles(`tests/pictures/${photo}`)
    await expect(page.getByText('Are you online?')).toBeVisible()
    // Pressing the button must explain itself: the reason comes into view and the focus moves to
    // the button that helps.
    await button(page, send).click()
    const reason = page.getByText('The photo is not uploaded yet.')
    await expect(reason).toBeInViewport()
    await expect(button(page, 'Try again')).toBeFocused()

    // Nobody presses "Try again" here; the upload has to resume by itself.
    await context.setOffline(false)
    await expect(reason).toBeHidden()
    await expect(page.locator('img[src*="/upload/"]')).toBeVisible()
    await expect(button(page, send)).toBeEnabled()
  })
}

test('a photo that was sent just before the connection was lost shows once it is back', async ({
  page,
  context,
}) => {
  await signIn(page, 'member', '/give')
  await button(page, 'Add photos').click()
  const loseConnection = async (route: Route) => {
    // The connection goes first and the request fails second, so that an immediate retry fails as
    // well.
    await context.setOffline(true)
    await route.abort()
  }
  await page.route('**/upload/**', loseConnection, { times: 1 })
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  // An image that has not loaded has a natural width of 0. This is a function because it is
  // measured again and again below.
  const widthOf = () =>
    page.getByRole('img', { name: 'Photo' }).evaluate((img: HTMLImageElement) => img.naturalWidth)
  await expect(page.getByText('You seem to be offline')).toBeVisible()
  expect(await widthOf()).toBe(0)
  await context.setOffline(false)
  await expect.poll(widthOf).toBeGreaterThan(0)
})
