/*
 * Drives the hand-over page, a chat and the address book through a real browser, while other
 * people act on the same network through actAs. Most steps come in a fixed order: a listener or a
 * route is set up first, then comes the press or drag that sends the request, then the check.
 * Requests are held or their answers lost on purpose, to see what the page shows in between. The
 * network is fresh for each test, so ids such as 171 or 2 can be relied on.
 */
import { readFile } from 'node:fs/promises'
import dayjs from 'dayjs'
import { actAs, expect, signIn, test } from './helpers/app'
import { installClock } from './helpers/clock'
import { followLink } from './helpers/followLink'
import { dragMarker, moveMarker } from './helpers/marker'
import { gate, loseAnswer } from './helpers/requests'

test('a member confirms a hand-over and adds it to the calendar, and declines another', async ({ page }) => {
  await signIn(page, 'member', '/handover/1')
  await expect(page.getByRole('heading', { name: /^Handover with Priya Nair on/ })).toBeVisible()
  await page.getByRole('button', { name: 'Yes, still OK' }).click()
  await expect(page.getByText('Great. Hope it goes smoothly!')).toBeVisible()
  // The wait starts before the press, because a download that begins earlier would be missed.
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Add to Calendar' }).click()
  expect((await download).suggestedFilename()).toBe('handover.ics')

  await page.goto('/handover/77')
  await expect(page.getByText("Sorry, we couldn't find that handover.")).toBeVisible()

  await page.goto('/handover/2')
  const { hold, open } = gate()
  // While the request is held, the other answer has to be disabled. Without the gate that state
  // could pass before the check sees it.
  await page.route('**/api/tryst', hold)
  await page.getByRole('button', { name: "No, it's not" }).click()
  await expect(page.getByRole('button', { name: 'Yes, still OK' })).toBeDisabled()
  open()
  await expect(page).toHaveURL('/chats/2')
  await page.goBack()
  await expect(page.getByText("You've said that this is no longer OK.")).toBeVisible()
})

test('a member whose answer to a hand-over was lost is asked to give it again', async ({ page }) => {
  await signIn(page, 'member', '/handover/2')
  await page.route('**/api/tryst', loseAnswer)
  const no = page.getByRole('button', { name: "No, it's not" })
  await no.click()
  await expect(page.getByText('Please try again')).toBeVisible()
  // From here the same press reaches the server again, so the second attempt can succeed.
  await page.unroute('**/api/tryst')
  await no.click()
  await expect(page).toHaveURL('/chats/2')
})

test('whoever is promised something learns when the hand-over is, and of each change', async ({ page }) => {
  // The clock has to be there before signIn opens the page, or the app would set its timers on the
  // real one.
  const clock = await installClock(page)
  await signIn(page, 'newcomer', '/message/171')
  await page.getByLabel('Your reply:').fill('May I have the lamp?')
  await page.getByRole('button', { name: 'Send reply' }).click()
  await expect(page).toHaveURL(/\/chats\/\d+$/)
  // The chat gets its number only when the reply is sent, so its path is kept for coming back by a
  // link later.
  const { pathname } = new URL(page.url())

  await actAs(page, 'member', 'POST', '/message', { id: 171, action: 'Promise', userid: 6 })
  await clock.skip(10_000)
  await expect(page.getByText("You've been promised this")).toBeVisible()
  // At noon the UTC day that toISOString writes equals the local day for offsets of up to eleven
  // hours, so the dates compared below don't slip by one.
  const inDays = (days: number) => dayjs().add(days, 'day').hour(12)
  const arrange = (method: string, days: number, fields: object) =>
    actAs(page, 'member', method, '/tryst', { ...fields, arrangedfor: inDays(days).toISOString() })
  const time = page.getByText('Handover arranged for')
  // The id of the new hand-over is what each later PATCH refers to.
  const { id } = await arrange('PUT', 2, { user1: 5, user2: 6 })
  await clock.skip(10_000)
  await expect(time).toContainText(inDays(2).format('dddd D'))

  // Each round moves the hand-over to another day while the chat is not on screen, then returns by
  // history or by a link. Text left over from day 2 can't pass for day 3, as weekday and date both
  // differ.
  for (const [days, comeBack] of [
    [3, () => page.goBack()],
    [4, () => followLink(page, pathname)],
  ] as const) {
    await followLink(page, '/about')
    await arrange('PATCH', days, { id })
    await comeBack()
    await expect(time).toContainText(inDays(days).format('dddd D'))
  }

  // Somebody who stays in the chat sees it too.
  await clock.skip(10_000)
  await arrange('PATCH', 5, { id })
  await clock.skip(10_000)
  await expect(time).toContainText(inDays(5).format('dddd D'))

  // The clock isn't put forward after this change, so the page may still show day 5, but the
  // calendar file must name day 6.
  await arrange('PATCH', 6, { id })
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Add to Calendar' }).click()
  expect(await readFile(await (await download).path(), 'utf8')).toContain(inDays(6).format('YYYYMMDD'))
})

test('directions in the address book belong to their address', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  await page.getByRole('button', { name: 'Open Address Book' }).click()
  const book = page.getByRole('dialog', { name: 'Address Book' })
  const address = book.getByRole('combobox', { name: 'Address', exact: true })
  const directions = book.getByLabel('Directions')
  // Reading the addresses uses the same URL without a body, so only requests that carry one count.
  // Call it before the action that sends the request.
  const saved = () =>
    page.waitForRequest((request) => request.url().endsWith('/api/address') && !!request.postData())
  await expect(directions).toHaveValue('The blue door beside the bakery.')

  await address.selectOption('2')
  await directions.fill('Ring twice')
  const dragged = saved()
  await moveMarker(page, book.getByRole('button', { name: 'Your address' }))
  // Moving the marker stores the position at once, before Save is pressed.
  expect((await dragged).postDataJSON()).toMatchObject({ id: 2, lat: expect.any(Number) })

  const sent = saved()
  await book.getByRole('button', { name: 'Save' }).click()
  expect((await sent).postDataJSON()).toMatchObject({ id: 2, instructions: 'Ring twice' })

  await book.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('button', { name: 'Confirm' }).click()
  // The first address is selected again, and the directions typed for the second have not spilled
  // over to it.
  await expect(directions).toHaveValue('The blue door beside the bakery.')
  await expect(address.getByRole('option')).toHaveCount(1)
})

test('the last of several quick moves of an address counts', async ({ page }) => {
  const moves: number[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/api/address') && request.postData()) moves.push(request.postDataJSON().lat)
  })
  await signIn(page, 'member', '/settings')
  await page.getByRole('button', { name: 'Open Address Book' }).click()
  const marker = page.getByRole('dialog').getByRole('button', { name: 'Your address' })
  const answer = gate()
  // Only the first write is held; later ones pass.
  await page.route('**/api/address', answer.hold, { times: 1 })
  for (let n = 0; n < 3; n++) await moveMarker(page, marker)
  // The second and third moves have to wait until the first is answered.
  expect(moves).toHaveLength(1)
  const { x } = (await marker.boundingBox())!
  const address = page.getByRole('combobox', { name: 'Address', exact: true })
  await address.selectOption('2')
  await address.selectOption('1')
  // A precision of -1 allows a difference of less than 5 pixels: with x at 300, 304 passes and 306
  // fails. The marker must return to its moved place although nothing has been answered yet.
  await expect.poll(async () => (await marker.boundingBox())?.x ?? 0).toBeCloseTo(x, -1)
  answer.open()
  await expect.poll(() => moves).toHaveLength(3)
})

test('a move of an address whose answer was lost is not repeated over later ones', async ({ page }) => {
  const moves: number[] = []
  await signIn(page, 'member', '/settings')
  await page.route('**/api/address', (route) => {
    const { lng } = route.request().postDataJSON() ?? {}
    if (!lng) return route.fallback()
    moves.push(lng)
    return moves.length === 1 ? loseAnswer(route) : route.fallback()
  })
  const book = page.getByRole('dialog', { name: 'Address Book' })
  // Two moves of 20 are made before the book is closed and one of 70 after it is opened again, so
  // the lost first move could come back after a newer one.
  for (const distances of [[20, 20], [70]]) {
    await page.getByRole('button', { name: 'Open Address Book' }).click()
    for (const distance of distances)
      await moveMarker(page, book.getByRole('button', { name: 'Your address' }), distance)
    await book.getByRole('button', { name: 'Close' }).last().click()
    await expect(book).toHaveCount(0)
  }
  // Three moves give four writes, as one is sent again.
  await expect.poll(() => moves).toHaveLength(4)
  // Each move goes further the same way, so the longitudes may never fall: 1, 2, 2, 3 would pass,
  // and 1, 2, 3, 1 would not.
  expect(moves).toEqual(moves.toSorted((one, other) => one - other))
})

test("an address's marker stays where it is held while its last move is stored", async ({ page }) => {
  await signIn(page, 'member', '/settings')
  await page.getByRole('button', { name: 'Open Address Book' }).click()
  const marker = page.getByRole('dialog').getByRole('button', { name: 'Your address' })
  const answer = gate()
  await page.route('**/api/address', answer.hold, { times: 1 })
  await moveMarker(page, marker)
  // The mouse button stays down until the release below, so the answer to the first move arrives
  // in the middle of this drag.
  await dragMarker(page, marker, 40)
  const reread = page.waitForResponse((response) => response.request().method() === 'GET')
  answer.open()
  await (await reread).finished()
  // Nothing visible tells when the page has acted on the addresses it has read again, so it gets a
  // moment.
  await page.waitForTimeout(100)
  const { addresses } = await actAs(page, 'member', 'GET', '/address')
  const moved = page.waitForRequest((request) => !!request.postDataJSON()?.lng)
  await page.mouse.up()
  // Had the marker jumped back to its stored place, the release would not send a longitude beyond
  // the stored one.
  expect((await moved).postDataJSON().lng).toBeGreaterThan(addresses[0].lng)
})

test('directions stay when their address was deleted on another device', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  await page.getByRole('button', { name: 'Open Address Book' }).click()
  const book = page.getByRole('dialog', { name: 'Address Book' })
  const directions = book.getByLabel('Directions')
  await directions.fill('Ring twice')
  await actAs(page, 'member', 'DELETE', '/address', { id: 1 })
  await book.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('No such address')).toBeVisible()
  await expect(directions).toHaveValue('Ring twice')

  // Deleting an address that is already gone still removes it from the book, and the next one
  // shows its own empty directions.
  await book.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect(book.getByRole('combobox', { name: 'Address', exact: true })).toHaveValue('2')
  await expect(directions).toHaveValue('')
})
