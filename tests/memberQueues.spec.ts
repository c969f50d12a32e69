/*
 * Walks through the queues in which moderators and support decide about members: review, related
 * accounts, stories, feedback, notes and spammers. Most steps press a button on a card and then
 * check both the card and the number beside the queue in the menu. Several tests change the same
 * member elsewhere, on another page or as another user through actAs, and come back to see whether
 * the review takes that as news. The person's own changes must not get in the way, while a
 * colleague's must be reported.
 */
import type { Locator, Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { followLink } from './helpers/followLink'
import { gate } from './helpers/requests'

/**
 * Matches by heading, so a name that is merely mentioned in another card's text doesn't count. The
 * locator is looked up again at each use and still works after the list has been redrawn.
 */
const cardOf = (page: Page, name: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name }) })
const menuEntry = (page: Page, path: string) =>
  page.locator(`#console-menu a[href="/tendrix/members/${path}"]`)

test('a moderator clears the member review, and its cards stay', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/review')
  await expect(menuEntry(page, 'review')).toContainText('3')
  await button(page, 'Hide Help').click()

  const rosa = cardOf(page, 'Rosa Lind')
  await expect(rosa).toContainText('Private location: SB1 1AA')
  await button(rosa, 'Map').click()
  await expect(rosa.locator('.leaflet-container')).toBeVisible()
  // The two regions are found by community name and not by position, so they stay right if their
  // order changes. The exclamation marks below only tell TypeScript that both elements exist.
  const [birchley, ashcombe] = [/Birchley/, /Ashcombe/].map((name) => rosa.getByRole('region', { name }))
  await button(birchley!, 'Ignore').click()
  await expect(rosa.getByRole('region').first()).toContainText('Ignored')
  await button(ashcombe!, 'Remove').click()
  await button(page.getByRole('dialog'), 'Confirm').click()
  await expect(ashcombe!).toContainText('Removed')

  for (const name of ['Una Petrov', 'Ned Farr']) {
    await button(cardOf(page, name), 'Release').click()
    // Waits until the card no longer speaks of releasing, so that Ignore is pressed on a card that
    // has taken in the release.
    await expect(cardOf(page, name)).not.toContainText('before releasing')
    await button(cardOf(page, name), 'Ignore').click()
  }
  // toHaveText compares the whole text, so a number left beside the entry would fail;
  // toContainText would let it pass.
  await expect(menuEntry(page, 'review')).toHaveText('Member Review')
  const query = { collection: 'Approved', groupid: 1, search: 'Una Petrov' }
  // Asks the server itself whether the hold is gone, not just the page. The array also demands
  // exactly one member found.
  expect((await actAs(page, 'moderator', 'GET', '/memberships', query)).members).toMatchObject([
    { heldby: null },
  ])

  await button(page, 'Postcode Tester').click()
  await page.getByLabel('Postcode', { exact: true }).fill('SB1 1AA')
  await expect(page.getByRole('region', { name: 'Postcode Tester' })).toContainText('Community: Ashcombe')
})

test("what a moderator has chosen on a member's own card is no news in the review", async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/review')
  const rosa = cardOf(page, 'Rosa Lind')
  await rosa.getByRole('link', { name: 'Go to membership' }).first().click()
  await button(rosa, 'Settings').click()
  // Begins waiting before the choice is made. The request is recognised by the value that the
  // option "Can't Post" sends.
  const saved = page.waitForResponse((response) => !!response.request().postData()?.includes('PROHIBITED'))
  await rosa.getByLabel('Posting status').selectOption("Can't Post")
  // The change has to be stored before going back, or the review might load the old state and the
  // test would prove nothing.
  await saved
  await page.goBack()
  // The membership differs now from what the review first showed. Ignore still has to work,
  // without the notice about a review meanwhile that a colleague's decision brings.
  await button(rosa, 'Ignore').first().click()
  await expect(rosa).toContainText('Ignored')
})

test('somebody who was reviewed for one community is not new in the review when one comes back to it', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/members/review')
  const rosa = cardOf(page, 'Rosa Lind')
  const [birchley, ashcombe] = [/Birchley/, /Ashcombe/].map((name) => rosa.getByRole('region', { name }))
  await button(birchley!, 'Ignore').click()
  await expect(birchley!).toContainText('Ignored')
  await ashcombe!.getByRole('link', { name: 'Go to membership' }).click()
  await expect(button(rosa, 'Settings')).toBeVisible()
  // Set up before going back, so that the reload of the list can't slip past. The next press then
  // acts on fresh data and not on what was on the page before.
  const listed = page.waitForResponse('**/api/memberships?*')
  await page.goBack()
  await listed
  await button(ashcombe!, 'Ignore').click()
  await expect(ashcombe!).toContainText('Ignored')
  // With one community already dealt with, the return of the other must not make the person look
  // new.
  await expect(page.getByText('new member')).toHaveCount(0)
})

test("a moderator's own decision on one community hides no colleague's on another", async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/review')
  const rosa = cardOf(page, 'Rosa Lind')
  const [birchley, ashcombe] = [/Birchley/, /Ashcombe/].map((name) => rosa.getByRole('region', { name }))
  await button(birchley!, 'Ignore').click()
  await expect(birchley!).toContainText('Ignored')
  // A colleague decides on Ashcombe behind the page's back. The page's own decision on Birchley
  // just before must not lead it to take this one for its own as well.
  await actAs(page, 'backup', 'PATCH', '/memberships', { action: 'SpamIgnore', userid: 18, groupid: 1 })
  await button(ashcombe!, 'Remove').click()
  await button(page.getByRole('dialog'), 'Confirm').click()
  // The removal was confirmed on the basis of an old state, so the page has to say so instead of
  // showing it as done.
  await expect(page.getByText('This member has been reviewed meanwhile.')).toBeVisible()
})

test('what support has decided in the list of spammers is no news in the review', async ({ page }) => {
  await actAs(page, 'moderator', 'POST', '/spammers', {
    userid: 18,
    collection: 'PendingAdd',
    reason: 'Scam',
  })
  // Support has to join the community before it can be given a role there. As a moderator of it,
  // support then finds the same person in the review and in the list of spammers.
  await actAs(page, 'support', 'PUT', '/memberships', { userid: 3, groupid: 1 })
  await actAs(page, 'admin', 'PATCH', '/memberships', { userid: 3, groupid: 1, role: 'Moderator' })
  await signIn(page, 'support', '/tendrix/members/review')
  const rosa = cardOf(page, 'Rosa Lind')
  await expect(rosa).toContainText('Unconfirmed Spammer')
  await followLink(page, '/tendrix/spammers')
  await button(rosa, 'Confirm add to spammer list').click()
  // The card leaves this list once confirmed. Waiting for that makes sure the decision has been
  // taken in before going back.
  await expect(rosa).toBeHidden()
  await page.goBack()
  await button(rosa, 'Ignore').first().click()
  await expect(rosa).toContainText('Ignored')
})

test("the moderator's own communities come first, also when they arrive after the list", async ({ page }) => {
  const session = gate()
  // Has to be in place before signing in, so that the session's answer is held while the list
  // arrives.
  await page.route('**/api/session*', session.hold)
  await signIn(page, 'moderator', '/tendrix/members/review')
  const first = cardOf(page, 'Rosa Lind').getByRole('region').first()
  await expect(first).toBeVisible()
  // The card is shown early, but without the button, as the page doesn't know yet which
  // communities are the moderator's.
  await expect(button(first, 'Ignore')).toBeHidden()
  session.open()
  // first is looked up again here, so it may now be another region than before: the one that has
  // moved to the front.
  await expect(first).toContainText('Birchley')
  await expect(button(first, 'Ignore')).toBeVisible()
})

test('a moderator decides about related accounts', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/related')
  await expect(menuEntry(page, 'related')).toContainText('2')
  await button(page, 'Hide Help').click()
  await button(page.getByRole('region', { name: /Oscar Finch/ }), 'Ignore').click()
  const pair = page.getByRole('region', { name: /Melanie Green/ })
  await expect(pair).toContainText('Probably the same')
  // Two pairs less the ignored one leave 1. After the second decision the entry must stand without
  // a number.
  await expect(menuEntry(page, 'related')).toContainText('1')
  await button(pair, 'Ask member what they want').click()
  await expect(page.getByText('There are no related members at the moment.')).toBeVisible()
  await expect(menuEntry(page, 'related')).toHaveText('Related')
})

test('a moderator reviews stories, and a second tap does not land on the next one', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/stories')
  const cards = page.getByRole('article')
  await expect(cards).toHaveCount(3)
  await expect(button(cardOf(page, 'Only for you'), 'Good for publicity')).toBeHidden()

  // Both clicks go to the same place on the screen. If the next card moved up in between, it would
  // take the second one.
  await button(cards.first(), 'Good for publicity').dblclick()
  // Three stories less one make 2; a second click that had counted would leave 1.
  await expect(menuEntry(page, 'stories')).toContainText('2')

  await button(cardOf(page, 'Only for you'), 'Hide').click()
  await expect(cards).toHaveCount(1)
  await button(cardOf(page, 'Goodbye'), 'Hide').click()
  await expect(page.getByText('There are no stories to review at the moment.')).toBeVisible()
  await expect(menuEntry(page, 'stories')).toHaveText('Stories')
})

test('a moderator reads the feedback and marks the rest as seen', async ({ page }) => {
  // A card that stays in view is marked as seen, and would not be new any more in the next list.
  const marks = gate()
  // Only the address without a query is held, so a list asked for with parameters still loads
  // while the marks wait.
  await page.route('**/api/memberships', marks.hold)
  await signIn(page, 'moderator', '/tendrix/members/feedback')
  await expect(menuEntry(page, 'feedback')).toContainText('7')
  await expect(page.getByText('over the last year across your communities.')).toBeVisible()
  await button(page, 'Hide Help').click()

  await page.getByLabel('Kind of feedback').selectOption('Unhappy')
  // The array demands exactly one card, and the pattern that it is still marked as new.
  await expect(page.getByRole('article')).toHaveText([/New.*Three people said/])
  marks.open()
  await page.getByRole('article').scrollIntoViewIfNeeded()
  // Any number from 1 to 6 will do: it has to fall below 7, but how many cards have been in view
  // isn't fixed.
  await expect(menuEntry(page, 'feedback')).toContainText(/[1-6]/)

  await page.getByRole('tab', { name: 'Thumbs Up/Down (7)' }).click()
  await expect(page.getByText('NoShow: "Waited an hour for him."')).toBeVisible()
  await button(page, 'Mark all as seen').click()
  // The number goes although the cards stay in the list, as the next lines check.
  await expect(menuEntry(page, 'feedback')).toHaveText('Feedback')
  await expect(page.getByRole('article').first()).toContainText('gave a thumbs up to')
  await expect(page.getByText('New', { exact: true })).toHaveCount(0)
})

test('a note shows what the moderator has made of it on another page', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/notes')
  // Returns only when the card shows the new text, so the caller can leave the page without losing
  // the change.
  async function edit(card: Locator, text: string) {
    await button(card, 'Edit').first().click()
    await page.getByRole('dialog').getByRole('textbox').first().fill(text)
    await button(page.getByRole('dialog'), 'Save').click()
    await expect(card).toContainText(text)
  }
  // Found by the address in it and not by the note's text, which the test changes twice.
  const note = page.locator('[id^=note-]').filter({ hasText: 'wendy@example.test' }).first()
  await edit(note, 'Rings at the back')
  await followLink(page, '/tendrix/members/approved/search/1/25')
  await edit(cardOf(page, 'Wendy Marsh'), 'Rings at the front')
  await page.goBack()
  // The note was last changed on the member's card. It has to show that text, and without a remark
  // that somebody changed it meanwhile, since it was the same moderator.
  await expect(note).toContainText('Rings at the front')
  await expect(note).not.toContainText('meanwhile')
})

test('a moderator reads the notes and the micro-volunteers', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/notes')
  await button(page, 'Hide Help').click()
  const first = page.locator('[id^=note-]').first()
  await expect(first).toContainText('wendy@example.test')
  await page.getByLabel('Community').selectOption({ label: 'Birchley Trovana' })
  await expect(first).toContainText('on Birchley')
  await button(first, 'Delete').click()
  await button(page.getByRole('dialog'), 'Confirm').click()
  // The deleted note keeps its place, so first still finds it and not the next one.
  await expect(first).toContainText('This note has been deleted.')

  await page.goto('/tendrix/members/microvolunteering')
  await expect(page.getByText('Please choose a community.')).toBeVisible()
  await page.getByLabel('Community').selectOption({ label: 'Ashcombe Trovana' })
  await button(page.getByRole('row', { name: /Sam Okoro.*50% from 12/ }), 'View').click()
  await expect(page.getByRole('dialog', { name: 'Microvolunteering for Sam Okoro' })).toContainText(
    'marked as related',
  )
})

test('support confirms a spammer, removes a disputed one, and chooses a story', async ({ page }) => {
  await signIn(page, 'support', '/tendrix/spammers')
  await button(page, 'Hide Help').click()
  await button(cardOf(page, 'Kurt Wild'), 'More').click()
  await button(cardOf(page, 'Kurt Wild'), 'Hold').click()
  await expect(cardOf(page, 'Kurt Wild')).toContainText('You held this member.')
  // Undoes the hold, so that the confirmation below starts from a member nobody holds.
  await button(cardOf(page, 'Kurt Wild'), 'Release').click()
  await button(cardOf(page, 'Kurt Wild'), 'Confirm add to spammer list').click()
  await expect(cardOf(page, 'Kurt Wild')).toBeHidden()

  await page.getByRole('tab', { name: 'Pending Remove' }).click()
  await button(cardOf(page, 'Ivo Hart'), 'Remove from spammer list').click()
  await expect(page.getByText('Nothing to show just now.')).toBeVisible()
  // No number may be left on the tab, now that its last card is gone.
  await expect(page.getByRole('tab', { name: 'Pending Remove' })).toHaveText('Pending Remove')

  await page.getByRole('tab', { name: 'Confirmed Spammers' }).click()
  await page.getByRole('searchbox').fill('kurt')
  await page.getByRole('searchbox').press('Enter')
  // The person confirmed above has to be the only one found, now in the list of confirmed
  // spammers.
  await expect(page.getByRole('article')).toHaveText([/Kurt Wild Confirmed Spammer/])

  await page.goto('/tendrix/members/newsletter')
  await button(cardOf(page, 'Forty jam jars'), 'Good for newsletter').click()
  // The chosen story has left the list, and exactly one other remains.
  await expect(page.getByRole('article')).toHaveText([/A desk for two/])
})
