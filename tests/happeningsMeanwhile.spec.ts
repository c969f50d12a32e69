/*
 * Lets a colleague change, approve or delete an event while a moderator has it open, and checks
 * that nobody's work is lost or approved unread. The page is loaded first and the colleague acts
 * afterwards through the API, so the page holds an older copy when its button is pressed. What the
 * page shows is then compared with what the server has stored. Tests on the toy library mostly
 * work in the moderators' queue, and those on the repair café work on the event's own page.
 */
import type { Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { readAgain } from './helpers/readAgain'
import { loseAnswer } from './helpers/requests'

/**
 * These are ids in the sample network. The toy library still waits for approval, and the repair
 * café begins with four dates.
 */
const TOY_LIBRARY = 11
const REPAIR_CAFE = 1

const review = (page: Page, id: number) => page.getByRole('region', { name: `Event ${id}` })

/** Changes an event as somebody else does. */
const colleague = (page: Page, id: number, change: object) =>
  actAs(page, 'support', 'PATCH', '/communityevent', { id, ...change })

/**
 * Reads the event from the server as support, so a check doesn't depend on what the moderator's
 * page believes.
 */
const stored = async (page: Page, id: number) =>
  (await actAs(page, 'support', 'GET', '/communityevent', { id })).communityevent

test('a moderator reads what has changed in an event before approving it', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/communityevents')
  const card = review(page, TOY_LIBRARY)
  await expect(card).toContainText('Toy library')
  await colleague(page, TOY_LIBRARY, { title: 'Toys for sale' })

  await button(card, 'Approve').click()
  const reason = 'The title has changed meanwhile. Please read this event again.'
  await expect(card.getByRole('status')).toHaveText(reason)
  await expect(card).toContainText('Toys for sale')
  // The first press only showed the new title; the approval must not have reached the server.
  expect((await stored(page, TOY_LIBRARY)).pending).toBe(true)

  await readAgain(page)
  await button(card, 'Approve').click()
  await expect(card).toBeHidden()
  expect((await stored(page, TOY_LIBRARY)).pending).toBe(false)
})

test('Delete leaves an event that a colleague has approved', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/communityevents')
  const card = review(page, TOY_LIBRARY)
  await expect(card).toBeVisible()
  // This approves the event while the card still offers Delete.
  await colleague(page, TOY_LIBRARY, { pending: false })
  await button(card, 'Delete').click()
  await expect(page.getByText('This event has been approved meanwhile.')).toBeVisible()
  await expect(card).toBeHidden()
  // The card has gone because the event is approved, and the record itself is still there.
  expect(await stored(page, TOY_LIBRARY)).toMatchObject({ title: 'Toy library' })
})

test("Delete in an event's form first shows what a colleague has changed, and keeps what was typed", async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/communityevents')
  await button(review(page, TOY_LIBRARY), 'Edit').click()
  const dialog = page.getByRole('dialog')
  // This is typed but not saved, so it exists only in the form when the colleague's change comes
  // in.
  await dialog.getByLabel('Contact phone').fill('0117 496 0123')
  await colleague(page, TOY_LIBRARY, { title: 'Toys for sale', description: 'For money' })

  await button(dialog, 'Delete').click()
  await expect(dialog.getByRole('status')).toHaveText(/^The title and the description have changed meanwhile/)
  await expect(dialog).toContainText('For money')
  // Going back to the form has to bring both together: the colleague's description and the phone
  // number typed here.
  await button(dialog, 'Edit').click()
  await expect(dialog.getByLabel('What is it?')).toHaveValue('For money')
  await expect(dialog.getByLabel('Contact phone')).toHaveValue('0117 496 0123')

  await readAgain(page)
  await button(dialog, 'Delete').click()
  await expect(dialog).toBeHidden()
  await expect(review(page, TOY_LIBRARY)).toBeHidden()
})

test('an event that a colleague has deleted during its edit leaves the queue', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/communityevents')
  const card = review(page, TOY_LIBRARY)
  await button(card, 'Edit').click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Contact phone').fill('0117 496 0123')
  await actAs(page, 'support', 'DELETE', '/communityevent', { id: TOY_LIBRARY })
  // Saving can't succeed any more. The dialog stays open to say so, and the card leaves the queue
  // after Cancel.
  await button(dialog, 'Save Changes').click()
  await expect(dialog).toContainText("isn't there any more.")
  await button(dialog, 'Cancel').click()
  await expect(dialog).toBeHidden()
  await expect(card).toBeHidden()
})

test("saving an event keeps others' changes, also after a lost answer", async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/communityevents')
  const card = review(page, TOY_LIBRARY)
  await button(card, 'Edit').click()
  const form = page.getByRole('dialog', { name: 'Edit Event' })
  await form.getByLabel('Where is it?').fill('The green')

  // The ids are read before the colleague removes the first date, so that the second can be
  // recognised at the end.
  const [first, second] = (await stored(page, TOY_LIBRARY)).dates
  await colleague(page, TOY_LIBRARY, { contactphone: '0117 496 0123' })
  await colleague(page, TOY_LIBRARY, { action: 'RemoveDate', dateid: first.id })
  await colleague(page, TOY_LIBRARY, {
    action: 'AddDate',
    start: '2031-06-10T10:00Z',
    end: '2031-06-10T12:00Z',
  })

  // The route affects only the page's own requests; stored and colleague still reach the server.
  await page.route('**/api/communityevent', loseAnswer)
  await button(form, 'Save Changes').click()
  await expect(form).toContainText('Please save it again.')
  await page.unroute('**/api/communityevent')
  // The text differs from that of the first attempt, which the server may already have. The second
  // save has to win without taking the first for a colleague's change.
  await form.getByLabel('Where is it?').fill('The village green')
  await button(form, 'Save Changes').click()
  await expect(form).toBeHidden()

  // An array must match in length too, so exactly two dates may remain: the untouched second one
  // and the colleague's new one. The removed first date must not return with the save.
  expect(await stored(page, TOY_LIBRARY)).toMatchObject({
    title: 'Toy library',
    location: 'The village green',
    contactphone: '0117 496 0123',
    dates: [{ id: second.id }, { start: expect.stringContaining('2031-06-10') }],
  })
  // The colleague's changes were not in the form.
  await expect(card.getByRole('status')).toHaveText(/^The contact phone and the dates have changed/)
})

test('who replaces a date that somebody else has replaced sees theirs first', async ({ page }) => {
  await signIn(page, 'moderator', `/communityevent/${REPAIR_CAFE}`)
  await page.getByRole('button', { name: 'More info' }).click()
  // The dialog is called after the event until its form opens, and Edit Event from then on, so the
  // pattern accepts both names.
  const dialog = page.getByRole('dialog', { name: /Repair café|Edit Event/ })
  await button(dialog, 'Edit').click()
  const { dates } = await stored(page, REPAIR_CAFE)
  // The fourth date is also the last one in the form, so both people replace the same date.
  await colleague(page, REPAIR_CAFE, { action: 'RemoveDate', dateid: dates[3].id })
  await colleague(page, REPAIR_CAFE, {
    action: 'AddDate',
    start: '2031-06-10T10:00Z',
    end: '2031-06-10T12:00Z',
  })
  await dialog.getByLabel('Starts at:', { exact: true }).last().fill('2031-07-11')
  await dialog.getByLabel('Ends at:', { exact: true }).last().fill('2031-07-11')

  await button(dialog, 'Save Changes').click()
  const question = page.getByRole('dialog', { name: 'Somebody else has changed this event' })
  await expect(question).toContainText('They changed the dates too.')
  // The times were sent in UTC and are shown in British summer time, one hour ahead: 10:00Z
  // becomes 11:00.
  await expect(question).toContainText('“10th Jun, 2031 11:00 to 10th Jun, 2031 13:00”')
  await button(question, 'Cancel').click()
  // One date removed and one added leave four, so Cancel has stored nothing of the moderator's.
  expect((await stored(page, REPAIR_CAFE)).dates).toHaveLength(4)
  // Cancel doesn't count as consent, so saving again has to ask the same question again.
  await button(dialog, 'Save Changes').click()
  await button(question, 'Confirm').click()
  await expect(dialog).toBeHidden()
  expect((await stored(page, REPAIR_CAFE)).dates.at(-1).start).toContain('2031-07-11')
})

test("Delete doesn't take a half-saved edit for somebody else's", async ({ page }) => {
  await signIn(page, 'moderator', `/communityevent/${REPAIR_CAFE}`)
  await page.getByRole('button', { name: 'More info' }).click()
  const dialog = page.getByRole('dialog')
  await button(dialog, 'Edit').click()
  await dialog.getByLabel('Starts at:', { exact: true }).last().fill('2031-07-11')
  await dialog.getByLabel('Ends at:', { exact: true }).last().fill('2031-07-11')
  // The new date is stored, and the old one stays beside it.
  await page.route('**/api/communityevent', (route) =>
    route.request().postDataJSON().action === 'RemoveDate'
      ? route.fulfill({ json: { ret: 2, status: 'Not just now' } })
      : route.continue(),
  )
  await button(dialog, 'Save Changes').click()
  await expect(dialog).toContainText('Not just now')
  // Four dates and the new one make five, because the removal was refused before it reached the
  // server.
  expect((await stored(page, REPAIR_CAFE)).dates).toHaveLength(5)
  // The extra date comes from this form, so a single press is enough, without a notice of changes
  // to read first.
  await button(dialog, 'Delete').click()
  await expect(dialog).toBeHidden()
})
