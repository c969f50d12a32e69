/*
 * Tests the ways to enter something: photos, postcodes and a form with rules. Each test works
 * within the one section of the page of controls that `section` finds by its heading. For the
 * photos, the image endpoint is watched or replaced, and `look` checks the pixels of the result,
 * since a picture that is turned wrongly still loads without an error.
 */
import { readFileSync } from 'node:fs'
import type { Locator } from '@playwright/test'
import { expect, test } from './helpers/controls'

/**
 * The paths are relative to the folder from which the tests are started.
 */
const pictures = (...names: string[]) => names.map((name) => `tests/pictures/${name}`)

/** The size of a picture, and its colours at the top and at the bottom. */
const look = (picture: Locator) =>
  picture.evaluate(async (image: HTMLImageElement) => {
    // Before the image is decoded, the canvas could be drawn without it.
    await image.decode()
    const { naturalWidth: width, naturalHeight: height } = image
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    const pen = canvas.getContext('2d')!
    pen.drawImage(image, 0, 0)
    // Takes a single pixel in the middle of row `y`. It counts as blue when blue is stronger than
    // both red and green.
    const isBlue = (y: number) => {
      const [red, green, blue] = pen.getImageData(width / 2, y, 1, 1).data
      return blue! > red! && blue! > green!
    }
    // An upside-down photo has its blue at the bottom and fails on `sky`. One lying on its side
    // would be 600 by 800 instead of 800 by 600.
    return { width, height, sky: isBlue(10), grass: !isBlue(height - 10) }
  })

test('photos are uploaded small and upright, whatever phone took them', async ({ page, section }) => {
  const photos = section('Photos')
  let sent = 0
  page.on('request', (request) => (sent += Number(request.url().endsWith('/api/image'))))
  // The second pair has each other's names, as photos that were passed on may have.
  const [jpeg, heic] = pictures('turned.jpg', 'photo.heic').map((path) => readFileSync(path))
  const chosen = [
    { name: 'turned.jpg', mimeType: 'image/jpeg', buffer: jpeg! },
    { name: 'photo.heic', mimeType: '', buffer: heic! },
    { name: 'turned.HEIC', mimeType: 'image/heic', buffer: jpeg! },
    { name: 'photo.jpg', mimeType: 'image/jpeg', buffer: heic! },
  ]
  await photos.locator('input[type=file]').setInputFiles(chosen)
  // Converting four photos in the browser can take long, hence the larger timeout.
  await expect(photos.getByText('Batches done: 1')).toBeVisible({ timeout: 60_000 })
  const uploaded = photos.getByRole('img', { name: 'Uploaded photo' })
  await expect(uploaded).toHaveCount(4)
  for (const photo of await uploaded.all()) {
    expect(await look(photo)).toEqual({ width: 800, height: 600, sky: true, grass: true })
  }
  // One request for each photo, so none was uploaded twice.
  expect(sent).toBe(4)
})

test('a photo that failed can be tried again, and one that takes too long be cancelled', async ({
  page,
  section,
}) => {
  const photos = section('Photos')
  const choose = () => photos.locator('input[type=file]').setInputFiles(pictures('turned.jpg'))

  // An aborted request stands for a lost connection, which gets a different message from a refusal
  // by the server.
  await page.route('**/api/image', (route) => route.abort())
  await choose()
  await expect(photos.getByText('Are you online?')).toBeVisible()

  await page.unroute('**/api/image')
  await page.route('**/api/image', (route) =>
    route.fulfill({ json: { ret: 3, status: 'This photo is too large.' } }),
  )
  await photos.getByRole('button', { name: 'Try again' }).click()
  await expect(photos.getByText('This photo is too large.')).toBeVisible()

  await page.unroute('**/api/image')
  // This handler never answers, so the upload goes on until it is cancelled.
  await page.route('**/api/image', () => {})
  await photos.getByRole('button', { name: 'Try again' }).click()
  await photos.getByRole('button', { name: 'Cancel' }).click()
  await expect(photos.getByRole('progressbar')).toBeHidden()

  await page.unroute('**/api/image')
  await choose()
  // The count is still 1: the attempts that failed or were cancelled did not finish a batch.
  await expect(photos.getByText('Batches done: 1')).toBeVisible()
})

test('a postcode is typed and chosen without a mouse', async ({ section }) => {
  const postcodes = section('Postcodes')
  const field = postcodes.getByRole('combobox', { name: 'Your postcode:' })
  await field.pressSequentially('sb1')
  await expect(postcodes.getByRole('option')).toHaveText(['SB1 1AA', 'SB1 2BB'])
  // The first option is already marked when the list opens, so one step down reaches the second,
  // SB1 2BB.
  await field.press('ArrowDown')
  await field.press('Enter')
  await expect(field).toHaveValue('SB1 2BB')
  await expect(postcodes.getByText('Chosen: SB1 2BB, near')).toBeVisible()

  // Like a phone's keyboard, change the text without a key event.
  await field.evaluate((input: HTMLInputElement) => {
    // One character less than the chosen postcode, as after a backspace. The choice must go with
    // it, or the form would keep a postcode that the field no longer shows.
    input.value = 'SB1 2B'
    input.dispatchEvent(new InputEvent('input', { inputType: 'deleteContentBackward', bubbles: true }))
  })
  await expect(postcodes.getByText('Chosen: nothing')).toBeVisible()

  // The list must stay open during a long press.
  await field.fill('SB1')
  // The button stays down for half a second. If the list closed as soon as the field lost the
  // focus, the release would hit nothing.
  await postcodes.getByRole('option', { name: 'SB1 1AA' }).click({ delay: 500 })
  await expect(postcodes.getByText('Chosen: SB1 1AA, near')).toBeVisible()
})

test("the device's position finds the postcode", async ({ section, context }) => {
  // Granted beforehand, because no one is there to answer the browser's question.
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ latitude: 53.2, longitude: -2.1 })
  const postcodes = section('Postcodes')
  await postcodes.getByRole('button', { name: "Find my device's location" }).click()
  await expect(postcodes.getByText('Chosen: SB5 5EE')).toBeVisible()
})

test('an invalid form focuses its first error', async ({ section }) => {
  const form = section('ValidatedForms')
  await form.getByLabel('Title:').focus()
  await form.getByLabel('Description:').fill('Short')
  // Leaving the empty title does not bring up an error yet. The errors wait for the first attempt
  // to save.
  await expect(form.getByText('Please')).toHaveCount(0)
  await form.getByRole('button', { name: 'Save' }).click()
  // Both fields are invalid, and the focus goes to the first of them, while the other shows its
  // own message.
  await expect(form.getByLabel('Title:')).toBeFocused()
  await expect(form.getByText('Please write at least 10 characters.')).toBeVisible()
  await form.getByLabel('Title:').fill('Swap day')
  await form.getByLabel('Description:').fill('Bring what you do not need.')
  await form.getByLabel('Kind:').selectOption('Swap shop')
  await form.getByRole('button', { name: 'Save' }).click()
  await expect(form.getByRole('img', { name: 'Saved' })).toBeVisible()
})
