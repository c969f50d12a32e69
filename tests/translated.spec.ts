/*
 * Walks through ordinary tasks while the texts of the page are being swapped for elements, to show
 * that the app still updates what people see. The hook before a test installs the swap and starts
 * collecting errors in faults; the hook after it demands that texts were really swapped and that
 * no error came. A stale text can thus show up in two ways: as a failed expectation in the test,
 * or as an error logged by the patched nodeValue setter.
 */
import dayjs from 'dayjs'
import { expect, signIn, test } from './helpers/app'
import { button, confirmDialog } from './helpers/buttons'
import { chatParts } from './helpers/chat'
import { gate } from './helpers/requests'

/** Runs in the page. Like a browser's translation, it replaces each text by an element, here with the same words. */
function replaceTexts() {
  // Holds the text nodes that were taken out of the page, to which the app's own code may still
  // write. Weak, so that this list alone does not keep them in memory.
  const replaced = new WeakSet<Node>()

  function replace(text: Node) {
    const parent = text.parentElement
    // The test for font stops an endless round, because the observer also reports the elements
    // inserted here. Blank texts, those outside body and the plain contents of style and textarea
    // stay as they are.
    if (!text.nodeValue!.trim() || !parent?.closest('body') || parent.closest('font, style, textarea')) return
    const [outer, inner] = [document.createElement('font'), document.createElement('font')]
    inner.textContent = text.nodeValue
    outer.append(inner)
    parent.replaceChild(outer, text)
    replaced.add(text)
  }

  new MutationObserver((changes) => {
    for (const node of changes.flatMap(({ addedNodes }) => [...addedNodes])) {
      const walker = document.createTreeWalker(node, NodeFilter.SHOW_TEXT)
      // A tree walker does not return its own root, so a text node that was added by itself is put
      // in by hand. The texts are gathered before the first is replaced, as replacing would cut
      // the walker off from its current node.
      const texts = node instanceof Text ? [node] : []
      while (walker.nextNode()) texts.push(walker.currentNode as Text)
      texts.forEach(replace)
    }
  }).observe(document, { childList: true, subtree: true })

  const { get, set } = Object.getOwnPropertyDescriptor(Node.prototype, 'nodeValue')!
  Object.defineProperty(Node.prototype, 'nodeValue', {
    get,
    // Writing to a node that has left the page changes nothing on the screen and raises no error
    // by itself. This logs one, such as "7" stays, where "6" should be, and the hook after the
    // test then fails.
    set(this: Node, value) {
      if (replaced.has(this)) console.error(`"${this.nodeValue}" stays, where "${value}" should be`)
      set!.call(this, value)
    },
  })
}

let faults: string[]

test.beforeEach(async ({ page }) => {
  faults = []
  page.on('console', (line) => line.type() === 'error' && faults.push(line.text()))
  page.on('pageerror', ({ message }) => faults.push(message))
  // Runs in a new document before the page's own scripts. The function is sent as source text, so
  // it can't use anything defined outside its own body.
  await page.addInitScript(replaceTexts)
})

test.afterEach(async ({ page }) => {
  await expect(page.locator('font')).not.toHaveCount(0)
  expect(faults).toEqual([])
})

test('a newcomer joins a community and leaves it', async ({ page }) => {
  await signIn(page, 'newcomer', '/explore/Birchley')
  await button(page, 'Join this community').click()
  await expect(button(page, 'Join this community')).toBeHidden()
  await button(page, 'Leave').click()
  await expect(button(page, 'Join this community')).toBeVisible()
  await expect(button(page, 'Leave')).toBeHidden()
})

test('the button of the login names what it does', async ({ page }) => {
  await page.goto('/give')
  await button(page, 'Log in or Register').click()
  await expect(button(page, 'Register on Trovana')).toBeVisible()
  await button(page, 'Already a trovanar? Log in').click()
  await expect(button(page, 'Log in to Trovana')).toBeVisible()
  await button(page, 'New trovanar? Register').click()
  await expect(button(page, 'Register on Trovana')).toBeVisible()
})

test('a moderator reads a long note to its end', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/members/approved/search/1/8')
  const more = button(page, 'Read more')
  await more.click()
  await expect(more).toBeHidden()
  await expect(page.getByText('Collects for the whole street. '.repeat(6).trim())).toBeVisible()
})

test('a moderator approves a post and rejects the next', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  const cards = page.getByRole('article')
  const menu = page.getByRole('button', { name: 'Menu' })
  await expect(cards.nth(2)).toBeVisible()
  await expect(menu).toHaveText(/\d/)
  const [, second, third] = await cards.getByRole('heading').allTextContents()
  // Works while the button shows digits alone; other words would give NaN. From 7 the count must
  // go to 6 after the approval and to 5 after the rejection.
  const waiting = Number(await menu.innerText())
  await button(cards.first(), 'Approve').click()
  await expect(cards.getByRole('heading').first()).toHaveText(second!)
  await expect(menu).toHaveText(String(waiting - 1))

  await button(cards.first(), 'More').click()
  await button(cards.first(), 'No selling').click()
  const { hold, open } = gate()
  await page.route('**/api/message', hold)
  const send = button(page, 'Send and Reject')
  await send.click()
  await expect(send.locator('.icon--spin')).toBeVisible()
  open()
  await expect(cards.getByRole('heading').first()).toHaveText(third!)
  await expect(menu).toHaveText(String(waiting - 2))
})

test('the page stays in place when the words on a pressed button change', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  await page.waitForLoadState('networkidle')
  const card = page.locator('#post-102')
  const more = button(card, 'More')
  // Brings the button to 150 px below the top edge: one that stands at 900 makes a scroll of 750.
  // The position is read after that, and must be exactly the same once the label is Less.
  await more.evaluate((element) => scrollBy(0, element.getBoundingClientRect().top - 150))
  const before = await more.boundingBox()
  await more.click()
  expect((await button(card, 'Less').boundingBox())!.y).toBe(before!.y)
})

test('a member chats', async ({ page }) => {
  await signIn(page, 'member', '/chats/1')
  const { last, box } = chatParts(page)
  for (const text of ['Is seven all right?', 'Or eight?']) {
    await box.fill(text)
    await box.press('Enter')
    await expect(last).toContainText(text)
  }
})

test('a member promises an item, with a time', async ({ page }) => {
  await signIn(page, 'member', '/myposts')
  const card = page.locator('#post-171')
  await card.getByRole('button', { name: /Standing lamp/ }).click()
  await button(card.getByRole('listitem').filter({ hasText: 'Dana Crook' }), 'Promise').click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('No day yet')
  const day = dayjs().add(3, 'day')
  await dialog.getByLabel('Handover on:').fill(day.format('YYYY-MM-DD'))
  await dialog.getByLabel('at:').fill('14:30')
  await expect(dialog).toContainText(day.format('dddd D'))
  await expect(dialog).not.toContainText('No day yet')
  await confirmDialog(page, 'Promise')
  // The two dots stand for two characters after the number of the day, as in "Thursday 14th
  // 14:30".
  await expect(card).toContainText(new RegExp(`${day.format('dddd D')}.. 14:30`))
})
