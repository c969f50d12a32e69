/*
 * Checks that the card somebody is reading does not move on the screen while others grow, leave or
 * are answered late. The tests note a card's distance from the top of the window, cause the change
 * and measure again, mostly allowing less than 5 pixels of difference. Slow answers are made with
 * a gate, and a colleague's changes are made while the page is set to hidden, so that they arrive
 * when it becomes visible. Short pauses let the page settle before a position is read.
 */
import type { Locator, Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { setVisibility } from './helpers/clock'
import { gate } from './helpers/requests'

// Without touch, the calls of tap() below would throw.
test.use({ hasTouch: true })

async function addEvents(page: Page) {
  for (let n = 0; n < 8; n++) {
    // The event must exist before it can be put on a community, and the second call needs the id
    // from the first.
    const { id } = await actAs(page, 'member', 'POST', '/communityevent', { title: `Apple day ${n}` })
    await actAs(page, 'member', 'PATCH', '/communityevent', { id, action: 'AddGroup', groupid: 1 })
  }
}

async function release(page: Page) {
  // A post held by somebody else shows no Approve button, so any hold on these two is lifted
  // first.
  for (const id of [104, 105]) await actAs(page, 'moderator', 'POST', '/message', { id, action: 'Release' })
}

/**
 * The 24 line breaks make a card much higher once this text is in it.
 */
const LONG_TEXT = 'Ripe\n\nand sweet\n\n'.repeat(6)

/**
 * Both queues go through the same steps. Their calls differ in address, in the method and body of
 * an approval, and in the field that holds the long text; edits are a PATCH in both.
 */
const QUEUES = [
  {
    path: 'messages/pending',
    noun: 'post',
    api: '/message',
    prepare: release,
    method: 'POST',
    approval: { action: 'Approve', groupid: 1 },
    edit: { textbody: LONG_TEXT },
  },
  {
    path: 'communityevents',
    noun: 'event',
    api: '/communityevent',
    prepare: addEvents,
    method: 'PATCH',
    approval: { pending: false },
    edit: { description: LONG_TEXT },
  },
]

for (const { path, noun, api, method, approval, edit, prepare } of QUEUES) {
  test(`what is read in ${path} stays where it is`, async ({ page }) => {
    await prepare(page)
    await signIn(page, 'moderator', `/tendrix/${path}`)
    const cards = page.locator(`[id^="${noun}-"]`)
    await expect(button(cards.nth(1), 'Approve')).toBeVisible()
    // The ids are read once, before a card leaves. An index therefore means the same card in every
    // later step, even when those above it are gone: "post-101" gives 101.
    const ids = await cards.evaluateAll((all) => all.map(({ id }) => Number(id.split('-')[1])))
    const cardOf = (index: number) => page.locator(`#${noun}-${ids[index]}`)

    async function goTo(index: number, top = 100) {
      await expect(cardOf(index).getByRole('button').first()).toBeAttached()
      // A card that is 640 pixels down, with a wanted top of 100, is scrolled by 540.
      await cardOf(index).evaluate((card, top) => scrollBy(0, card.getBoundingClientRect().top - top), top)
      await page.waitForTimeout(300)
    }
    const placeOf = async (index: number) => (await cardOf(index).boundingBox())!.y

    /** While somebody reads one card, another leaves. */
    async function expectToStay(read: number, leaving: number, leave: () => Promise<unknown>) {
      // The reader goes to the card before "leave" is called, so the position is taken at the last
      // moment before the change.
      await goTo(read)
      const before = await placeOf(read)
      await leave()
      await expect(cardOf(leaving)).toHaveCount(0)
      await page.waitForTimeout(300)
      expect(Math.abs((await placeOf(read)) - before)).toBeLessThan(5)
    }

    /** Approves a card, whose answer comes only when the next has been gone to. */
    async function approveSlowly(index: number) {
      // The gate is in place before the tap. The function returned opens it, so the answer comes
      // only when expectToStay calls that function.
      const { hold, open } = gate()
      await page.route(`**/api${api}`, hold, { times: 1 })
      await goTo(index)
      await button(cardOf(index), 'Approve').tap()
      return async () => open()
    }

    /** While the app is in the background, a colleague does something. */
    async function meanwhile(act: () => Promise<unknown>) {
      await setVisibility(page, 'hidden')
      await act()
      await setVisibility(page, 'visible')
    }

    await test.step('when the card above has grown, whose end is still in view', async () => {
      // A top of 200 leaves the end of the card above in view, which is the case where growth
      // would push this one down.
      await goTo(1, 200)
      const before = await placeOf(1)
      await meanwhile(() => actAs(page, 'backup', 'PATCH', api, { id: ids[0], ...edit }))
      await expect(cardOf(0)).toContainText('and sweet')
      await page.waitForTimeout(300)
      expect(Math.abs((await placeOf(1)) - before)).toBeLessThan(5)
    })
    // The argument is awaited first: card 1 is tapped, then expectToStay goes to card 2, and only
    // then is the approval let through.
    await test.step('when a slow approval arrives while a later card is read', async () =>
      expectToStay(2, 1, await approveSlowly(1)))
    // Here the card that leaves is below the one being read.
    await test.step('when it arrives after one has gone back up', async () =>
      expectToStay(0, 2, await approveSlowly(2)))
    await test.step('when somebody comes back to the app after a colleague has approved a card', () =>
      expectToStay(4, 0, () =>
        meanwhile(() => actAs(page, 'backup', method, api, { id: ids[0], ...approval })),
      ))
    // The steps build on each other: cards 0, 1 and 2 have left by now, so card 4 follows directly
    // on card 3.
    await test.step('the next card takes the place of one that a colleague has dealt with', async () => {
      await goTo(3, 150)
      const before = await placeOf(3)
      await meanwhile(() => actAs(page, 'backup', method, api, { id: ids[3], ...approval }))
      await expect(cardOf(3)).toHaveCount(0)
      await expect.poll(() => placeOf(4).then(Math.round)).toBe(Math.round(before))
    })
    await test.step('the next card comes to the top for whoever is still at the one that leaves', async () => {
      await goTo(4)
      await button(cardOf(4), 'Approve').tap()
      await expect(cardOf(4)).toHaveCount(0)
      // Cards 0 to 4 have all left, so the first one is now the card that came after them.
      await expect.poll(async () => Math.round((await cards.first().boundingBox())!.y)).toBe(64)
    })
  })
}

for (const [path, noun, letter] of [
  ['messages/pending', 'post', 'Which size?'],
  ['members/approved/1', 'member', 'How is it going?'],
] as const) {
  test(`a card in ${path} stays where it is after a letter that leaves it`, async ({ page }) => {
    await release(page)
    await signIn(page, 'moderator', `/tendrix/${path}`)
    const card = page.locator(`[id^="${noun}-"]`).nth(2)
    await expect(button(card, 'More')).toBeAttached()
    // Three rounds on the same card would reveal a shift that happens only from the second letter
    // on.
    for (let time = 0; time < 3; time++) {
      await card.evaluate((card) => scrollBy(0, card.getBoundingClientRect().top - 64))
      await page.waitForTimeout(300)
      await button(card, 'More').tap()
      await button(card, letter).tap()
      const send = button(page.getByRole('dialog'), 'Send and Leave')
      await page.waitForTimeout(600)
      await send.tap()
      await expect(send).toBeHidden()
      await page.waitForTimeout(600)
      // The card was put at 64 before the letter and has to be there again, to the pixel.
      expect(Math.round((await card.boundingBox())!.y)).toBe(64)
    }
  })
}

test('a post that is saved or approved slowly does not call back whoever has gone on to the next', async ({
  page,
}) => {
  await release(page)
  // It then waits on two communities, and is still there after the approval on one.
  await actAs(page, 'moderator', 'POST', '/message', { id: 110, action: 'BackToPending' })
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  await button(page.locator('main'), 'Load all').click()
  const post = page.locator('#post-110')
  // The neighbour is found by its position after post 110, so its own id need not be known.
  const next = page.locator('#post-110 + .card-place')
  // Cards are drawn near the screen only, and may then turn out to be higher.
  const goTo = (card: Locator) =>
    expect(async () => {
      await card.evaluate((card) => scrollBy(0, card.getBoundingClientRect().top - 100))
      await page.waitForTimeout(300)
      expect(Math.round((await card.boundingBox())!.y)).toBe(100)
    }).toPass()
  async function expectToStay(name: string, done: () => Promise<void>) {
    const { hold, open } = gate()
    // The call is kept back while the reader goes on to the next card. It is let through only
    // after that card's position was noted.
    await page.route('**/api/message', hold, { times: 1 })
    await button(post, name).tap()
    await goTo(next)
    const before = (await next.boundingBox())!.y
    open()
    // Waiting for a visible sign of the result makes sure that the measurement comes after the
    // change, not before it.
    await done()
    await page.waitForTimeout(300)
    expect(Math.abs((await next.boundingBox())!.y - before)).toBeLessThan(5)
  }

  await goTo(post)
  await button(post, 'Edit').tap()
  const text = post.locator('textarea')
  await text.fill('Corrected')
  await expectToStay('Save', () => expect(text).toHaveCount(0))
  await goTo(post)
  await expectToStay('Approve', () => expect(page.getByText('This post now waits on')).toBeVisible())
})

test("members' views of a post are complete before they come into view, so that its buttons stay", async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  await button(page.locator('main'), 'Load all').click()
  await expect(page.locator('#post-116')).toBeInViewport()
  // It goes on scrolling to the end until somebody takes over.
  await page.mouse.wheel(0, -1)
  await page.locator('#post-108').evaluate((card) => card.scrollIntoView())
  const name = page.locator('#post-109').getByText('Rhys Bevan')
  // Something absent also counts as not in the viewport. The name must therefore be in the page
  // first, to show that it was drawn ahead of being seen.
  await expect(name).toBeAttached()
  await expect(name).not.toBeInViewport()
})

test('a card stays where it is when the one above grows while a letter is written with a mouse', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  const card = page.locator('#post-103')
  await expect(button(card, 'More')).toBeAttached()
  await card.evaluate((card) => scrollBy(0, card.getBoundingClientRect().top - 64))
  await page.waitForTimeout(300)
  await button(card, 'More').click()
  await button(card, 'Which size?').click()
  // The click puts the focus into the letter, so the change arrives while somebody is writing.
  await page.getByRole('dialog').getByLabel('Message:').click()
  await setVisibility(page, 'hidden')
  await actAs(page, 'backup', 'PATCH', '/message', { id: 102, textbody: LONG_TEXT })
  await setVisibility(page, 'visible')
  // The new text must have arrived, or the position would be measured before the card above has
  // grown.
  await expect(page.locator('#post-102')).toContainText('and sweet')
  await page.waitForTimeout(300)
  expect(Math.round((await card.boundingBox())!.y)).toBe(64)
})
