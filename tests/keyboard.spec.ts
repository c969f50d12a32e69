/*
 * Does whole tasks with the keyboard and checks where the focus lands, what is announced and how
 * many presses are needed. A test with a limit signs in, starts listening, follows a link of the
 * menu and only then takes a counter, which press and tabTo share. Typed text goes to
 * page.keyboard directly and so is not counted. The other tests each look at rules of the focus:
 * it returns to what opened a dialog or chat, stays on a card that loses its button, goes round
 * inside a dialog, and finds its way through a map and an embedded editor.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, signIn, test } from './helpers/app'
import { browseAs, cards, map } from './helpers/browsing'
import { chatParts } from './helpers/chat'
import { gate } from './helpers/requests'

/** How many presses a task may take, besides typing. */
const MOST_PRESSES = 25

test.use({ viewport: { width: 1280, height: 800 } })

/** Counts the presses of somebody who has only a keyboard. */
function useKeyboard(page: Page) {
  let presses = 0
  async function press(key: string) {
    presses++
    await page.keyboard.press(key)
  }
  return {
    press,
    presses: () => presses,

    /** Presses Tab until a control has the focus. */
    async tabTo(control: Locator) {
      // Without this wait, Tab could run past the place of a control that has not been drawn yet.
      await control.first().waitFor()
      // Looks at all matches, so the focus on any one of them counts. With no match it gives false
      // at once and does not wait.
      const hasFocus = () =>
        control.evaluateAll((all) => all.some((element) => element === document.activeElement))
      // Presses at least once, even when the control already has the focus. A control that can't
      // be reached ends in the check below and not in an endless loop: with 20 presses spent
      // before, six more are tried, and at 26 the loop stops.
      do await press('Tab')
      while (!(await hasFocus()) && presses <= MOST_PRESSES)
      expect(await hasFocus(), `${presses} presses have not led to ${control}`).toBe(true)
    },
  }
}

/** Follows a link of the menu with the keyboard. The count begins there. */
async function follow(page: Page, name: RegExp) {
  // Pressing on a locator focuses the link by itself, so no Tab is needed to get there. The focus
  // on main is the common starting point from which the tests count.
  await page.getByRole('navigation').getByRole('link', { name }).first().press('Enter')
  await expect(page.getByRole('main')).toBeFocused()
}

/** Collects what is announced. */
async function listen(page: Page) {
  // The texts are kept on the window of the present document, and a full load would lose them.
  // Tests therefore call this after signing in and move on by links.
  await page.evaluate(() => {
    const texts: string[] = []
    Object.assign(window, { announced: texts })
    const region = document.querySelector('.announcements')!
    // Notes only elements that are added directly to the region, with their text at that moment. A
    // change inside an element that is already there goes unnoticed.
    const note = (records: MutationRecord[]) =>
      records.forEach(({ addedNodes }) =>
        addedNodes.forEach((node) => node instanceof HTMLElement && texts.push(node.innerText)),
      )
    new MutationObserver(note).observe(region, { childList: true })
  })
  // Gives back a function and not the texts, so that expect.poll can read them again until they
  // are complete.
  return () => page.evaluate(() => (window as unknown as { announced: string[] }).announced)
}

test('the first pending post gets a standard message with few presses, and the next post comes after it', async ({
  page,
}) => {
  await signIn(page)
  const announced = await listen(page)
  await follow(page, /^Pending/)
  const { press, presses, tabTo } = useKeyboard(page)
  await tabTo(page.locator('#post-101').getByRole('link', { name: 'Skip to its buttons' }))
  await press('Enter')
  await tabTo(page.getByRole('button', { name: 'No selling' }))
  await press('Enter')
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeFocused()
  await tabTo(dialog.getByRole('button', { name: 'Send and Reject' }))
  await press('Enter')
  await expect(page.locator('#post-102')).toBeFocused()
  // Only one element can have the focus, so together with the line before this shows that the card
  // of the next post is the group with this name.
  await expect(page.getByRole('group', { name: 'WANTED: Cot mattress' })).toBeFocused()
  expect(presses()).toBeLessThanOrEqual(MOST_PRESSES)
  // The whole list is compared, so an extra or repeated announcement fails as well.
  await expect.poll(announced).toEqual(['Send and Reject: done'])
})

test('the focus stays on the card whose button has gone', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  const card = page.locator('#post-101')
  await card.getByRole('button', { name: 'Hold', exact: true }).press('Enter')
  // The button goes away while it has the focus. A browser would then let the focus fall back to
  // the body, so the app has to put it on the card.
  await expect(card.getByRole('button', { name: 'Hold', exact: true })).toHaveCount(0)
  await expect(card.getByRole('article')).toBeFocused()
})

test('the second post on Browse gets a reply with few presses, and its chat takes the focus', async ({
  page,
}) => {
  // Starts on another page, so that the menu link leads to a real change of page, with the focus
  // moving to main.
  await browseAs(page, 'member', '/myposts')
  const announced = await listen(page)
  await follow(page, /^Browse/)
  const { press, presses, tabTo } = useKeyboard(page)
  await tabTo(page.getByRole('link', { name: 'Skip to the list' }))
  await press('Enter')
  await expect(cards(page).first()).toBeFocused()
  await tabTo(page.getByRole('button', { name: 'See details and reply' }).nth(1))
  await press('Enter')
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeFocused()
  await tabTo(dialog.getByLabel('Your reply:'))
  await page.keyboard.type('I could collect it tomorrow evening.')
  await tabTo(dialog.getByRole('button', { name: 'Send your reply' }))
  await press('Enter')
  await expect(page.locator('.chat-popup')).toBeFocused()
  expect(presses()).toBeLessThanOrEqual(MOST_PRESSES)
  await expect.poll(announced).toEqual(['Your reply has been sent.'])

  // The limit has been checked, but tabTo still goes by the same count, so this link must be
  // reached with what is left of it.
  await tabTo(page.getByRole('link', { name: 'Write a message' }))
  await press('Enter')
  await expect(page.getByRole('textbox', { name: 'Chat message' })).toBeFocused()
})

test('the chat after each reply takes the focus, and gives it back when it is closed', async ({ page }) => {
  await browseAs(page, 'member')
  const openers = page.getByRole('button', { name: 'See details and reply' })
  const dialog = page.getByRole('dialog')
  async function reply(number: number) {
    await openers.nth(number).press('Enter')
    await expect(dialog).toBeFocused()
    await dialog.getByLabel('Your reply:').fill('I could collect it tomorrow evening.')
    await dialog.getByRole('button', { name: 'Send your reply' }).press('Enter')
    await expect(dialog).toBeHidden()
    await expect(page.locator('.chat-popup')).toBeFocused()
  }

  await reply(0)
  // Each layer gives the focus back to what opened it: the address dialog to its button in the
  // chat, and the chat to the button of the post.
  const address = page.getByTitle('Send your address')
  await address.press('Enter')
  await expect(dialog).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  await expect(address).toBeFocused()
  await page.getByRole('button', { name: 'Hide chat window' }).press('Enter')
  await expect(openers.first()).toBeFocused()
  // A second round shows that the chat takes the focus again after it was closed, and not just the
  // first time.
  await reply(1)
})

test('Back leads to the link that was followed', async ({ page }) => {
  await browseAs(page, 'member')
  const link = cards(page)
    .nth(2)
    .getByRole('link', { name: /Trovana$/ })
  await link.press('Enter')
  await expect(page.getByRole('main')).toBeFocused()
  await page.goBack()
  // The locator is looked up anew, so the third card must be there again with its link before this
  // can hold.
  await expect(link).toBeFocused()
})

test('a chat gets a message with few presses, and says who wrote what', async ({ page }) => {
  await signIn(page, 'member', '/myposts')
  const announced = await listen(page)
  await follow(page, /^Chats/)
  const { press, presses, tabTo } = useKeyboard(page)
  const { list, last, box } = chatParts(page)
  await tabTo(list.getByRole('link', { name: 'Wendy Marsh' }))
  await press('Enter')
  await expect(page.getByRole('region', { name: 'Wendy Marsh' })).toBeFocused()
  // The text of a message begins with its writer, so somebody who can't see on which side it
  // stands still knows whose it is. Below, the member's own begins with "You:".
  await expect(last).toHaveText(/^Wendy Marsh:\s*I could come at seven/)
  await tabTo(page.getByRole('link', { name: 'Write a message' }))
  await press('Enter')
  await expect(box).toBeFocused()
  await page.keyboard.type('Seven is fine.')
  await press('Enter')
  await expect(last).toHaveText(/^You:\s*Seven is fine/)
  expect(presses()).toBeLessThanOrEqual(MOST_PRESSES)
  // Listening began before the chat was opened, so the older messages that were drawn then must
  // not have been announced.
  await expect.poll(announced).toEqual([expect.stringMatching(/^You:\s*Seven is fine/)])
})

test('an item with a photo is given with few presses, and each step is said', async ({ page }) => {
  // The file chooser belongs to the system and is out of reach for page.keyboard. This handler
  // answers it, and must be registered before Browse is pressed.
  page.on('filechooser', (chooser) => chooser.setFiles('tests/pictures/turned.jpg'))
  await signIn(page, 'member', '/myposts')
  const announced = await listen(page)
  await follow(page, /^Give/)
  const { press, presses, tabTo } = useKeyboard(page)
  await tabTo(page.getByRole('button', { name: 'Add photos' }))
  await press('Enter')
  await tabTo(page.getByRole('button', { name: 'Browse' }))
  await press('Enter')
  // After the upload the focus has to be on a control of the new photo, so that the person can go
  // on from there.
  await expect(page.getByRole('button', { name: 'Rotate left' })).toBeFocused()
  await tabTo(page.getByLabel('What is it?'))
  await page.keyboard.type('Jam jars')
  const next = page.getByRole('button', { name: 'Next' })
  await tabTo(next)
  await press('Enter')
  // The main element bears the title of the step as its name, so focusing it tells a screen reader
  // which step has begun.
  await expect(page.getByRole('main', { name: 'Now, tell us where you are' })).toBeFocused()
  await tabTo(next)
  await press('Enter')
  await expect(page.getByRole('main', { name: 'Finally, your email address' })).toBeFocused()
  await tabTo(page.getByLabel("What's your email address?"))
  // Enter in the field submits the form, which saves the presses to its button. Nothing is typed,
  // as the member is signed in.
  await press('Enter')
  await expect(page.getByRole('main', { name: 'My posts' })).toBeFocused()
  expect(presses()).toBeLessThanOrEqual(MOST_PRESSES)
  await expect
    .poll(announced)
    .toEqual(['The photo has been added.', 'Thanks for trovaning! Replies will show in Chat.'])
})

test('a map is one stop, and the arrow keys lead to its pins', async ({ page }) => {
  await page.goto('/explore')
  const { press, tabTo } = useKeyboard(page)
  // The next Tab must lead past the pins, which proves something only once at least one pin is
  // there.
  await map(page).locator('.leaflet-marker-icon').first().waitFor()
  await tabTo(map(page))
  await press('Tab')
  await expect(page.getByPlaceholder('Search for a place')).toBeFocused()
  // Goes back to the map itself. From there an arrow key moves the focus to a pin, and Escape
  // returns it to the map.
  await press('Shift+Tab')
  await press('ArrowDown')
  const pin = map(page).locator(':focus')
  await expect(pin).toHaveRole('button')
  await press('Escape')
  await expect(map(page)).toBeFocused()
})

test('Escape closes an open list, and only then the dialog around it', async ({ page }) => {
  await browseAs(page, 'member')
  await page.getByRole('button', { name: 'See details and reply' }).first().click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toHaveAttribute('aria-modal', 'true')
  await dialog.getByLabel('Your postcode:').fill('SB1')
  await expect(dialog.getByRole('option').first()).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(dialog.getByRole('option')).toHaveCount(0)
  await expect(dialog).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
})

test('a visitor changes between the forms of the login, and its field lets go before the dialog leaves', async ({
  page,
}) => {
  await page.goto('/browse')
  // Pairs the button that changes the form with the field that the next Tab must reach. The login
  // stands at both ends, so the change is tried in both directions and the login form is open at
  // the end.
  const logIn = ['Already a trovanar? Log in', 'Email address'] as const
  for (const [way, field] of [logIn, ['New trovanar? Register', 'First name'], logIn] as const) {
    await page.getByRole('button', { name: way }).press('Enter')
    await page.keyboard.press('Tab')
    await expect(page.getByLabel(field)).toBeFocused()
  }

  // Goes into the email field, which has had the focus since the last round of the loop.
  await page.keyboard.type('member@sandbox.test')
  const password = page.getByRole('textbox', { name: 'password' })
  await password.fill('sandbox')
  // When a dialog is removed while its field has the focus, Safari scrolls down.
  const field = await password.elementHandle()
  // A handle stays tied to this very element after it has left the document, where a locator would
  // find nothing. On blur the field writes into its own title whether it could still be seen, and
  // that is read at the end.
  await field!.evaluate((field) => {
    const note = () => field.setAttribute('title', field.checkVisibility() ? 'in time' : 'too late')
    field.addEventListener('blur', note)
  })
  await page.keyboard.press('Enter')
  await expect.poll(() => field!.getAttribute('title')).toBe('in time')
})

test('the Tab key goes round a dialog by its controls alone', async ({ page }) => {
  await signIn(page, 'member', '/profile/9')
  await page.getByRole('button', { name: 'thumbs down' }).press('Enter')
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeFocused()
  // Starts from the last control, so a single Tab has to wrap round. It must land on the first
  // control and pass over the dialog itself, although that can take the focus too.
  await dialog.getByRole('button', { name: 'Submit' }).focus()
  await page.keyboard.press('Tab')
  await expect(dialog.getByRole('button', { name: 'Close' })).toBeFocused()
})

test('Tab leads from the text of a letter to its formatted version, and on to Send', async ({ page }) => {
  await signIn(page, 'support', '/tendrix/support')
  // Holds back the script of the editor until open() is called, so that Tab can be tried while the
  // formatted version is still loading. Until then its group takes the focus in its place.
  const loading = gate()
  await page.route('**/createEditor-*.js', loading.hold)
  await page.getByRole('tab', { name: 'Contact Group' }).press('Enter')
  await page.getByLabel('From:').selectOption({ label: 'support@...' })
  await page.getByLabel('To:').selectOption({ label: '-- Systemwide --' })
  await page.getByLabel('Subject').fill('Yearly meeting')
  const text = page.getByLabel('Text version')
  await text.focus()
  await page.keyboard.type('See you there.')
  await page.keyboard.press('Tab')
  await expect(page.getByRole('group', { name: 'HTML version' })).toBeFocused()
  loading.open()
  const formatted = page.frameLocator('.rich-text iframe').locator('body')
  await formatted.waitFor()

  await text.focus()
  await page.keyboard.press('Tab')
  await page.keyboard.type('See you at the hall.')
  // Compares the whole text, so the editor must hold only what was typed after the last Tab.
  await expect(formatted).toHaveText('See you at the hall.')
  // The address must not go into the text.
  await page.getByRole('button', { name: 'Insert link' }).click()
  await page.keyboard.type('example.org/hall')
  await page.keyboard.press('Enter')
  await expect(formatted.locator('a')).toHaveAttribute('href', 'https://example.org/hall')
  await page.getByRole('button', { name: 'Insert link' }).click()
  // Gives up the second link. The typing that follows is aimed at no element, so it arrives only
  // if the focus has gone back into the editor.
  await page.keyboard.press('Escape')
  await page.keyboard.type(' Bring a cake.')
  await expect(formatted).toContainText('Bring a cake.')

  await text.focus()
  // The first Tab goes into the editor and the second leaves it, so the editor must not keep the
  // key for itself. Shift+Tab then leads the same two steps back.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Tab')
  await expect(page.getByRole('button', { name: 'Send to all groups' })).toBeFocused()
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Shift+Tab')
  await expect(text).toBeFocused()
})
