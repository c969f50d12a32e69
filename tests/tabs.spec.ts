/*
 * These tests open several tabs in one browser context, which share cookies and storage as the
 * tabs of one person do. They check that drafts, sending and sign-ins agree between tabs: text
 * appears in the others, nothing is sent twice, and one person's drafts don't reach the next. Many
 * steps wait with expectSaved until a text is in the saved state before another tab is opened or
 * used. Gates and routes hold or change requests to bring about overlaps that would otherwise
 * depend on timing.
 */
import type { BrowserContext, Page } from '@playwright/test'
import type { Message } from '../src/records/message'
import { actAs, expect, signIn, signInThroughDialog, test } from './helpers/app'
import { followLink } from './helpers/followLink'
import { expireSignIn, gate } from './helpers/requests'
import { expectSaved, savedState } from './helpers/savedState'

// One person has the app open in two tabs.

const QUEUE = '/tendrix/messages/pending'

test.use({ reuseContext: false })

/**
 * Loads the path from scratch, so the tab knows at first no more than what is stored. It waits for
 * main to be attached, not visible.
 */
async function openTab(context: BrowserContext, path: string) {
  const tab = await context.newPage()
  await tab.goto(path)
  await tab.locator('main').waitFor({ state: 'attached' })
  return tab
}

/**
 * A post can have several items, and this then matches all of their fields; such tests take the
 * last or count them.
 */
const item = (tab: Page) => tab.getByLabel('What is it?')
const message = (tab: Page) => tab.getByRole('textbox', { name: 'Chat message' })

async function logOut(tab: Page) {
  await tab.getByRole('button', { name: 'Menu' }).click()
  await tab.getByText('Logout').click()
}

test('what is written in two tabs is there in both, and after a restart', async ({ page, context }) => {
  await signIn(page, 'member', '/chats/1')
  const second = await openTab(context, '/chats/2')
  const third = await openTab(context, '/give')
  await message(page).fill('To the first')
  await message(second).fill('To the second')
  await item(third).fill('Kettle')
  // The tabs write to the same storage, so the kettle must be there before the second tab loads
  // the page.
  await expectSaved(third, 'Kettle')

  await second.goto('/give')
  await expect(item(second)).toHaveValue('Kettle')
  // Here nothing is reloaded: the change must reach the open third tab by itself.
  await item(second).fill('Red kettle')
  await expect(item(third)).toHaveValue('Red kettle')

  // All tabs are closed before a new one opens, so the texts can come from storage alone and not
  // from a tab that is still running.
  await page.close()
  await second.close()
  await third.close()
  const restarted = await openTab(context, '/chats/1')
  await expect(message(restarted)).toHaveValue('To the first')
  await restarted.goto('/chats/2')
  await expect(message(restarted)).toHaveValue('To the second')
  await restarted.goto('/give')
  await expect(item(restarted)).toHaveValue('Red kettle')
})

test('a message that one tab has sent is no draft in the other', async ({ page, context }) => {
  await signIn(page, 'member', '/chats/1')
  await message(page).fill('On my way')
  await expectSaved(page, 'On my way')
  const second = await openTab(context, '/chats/1')
  await expect(message(second)).toHaveValue('On my way')
  await message(page).press('Enter')
  await expect(message(page)).toHaveValue('')
  await expect(message(second)).toHaveValue('')

  // A new draft in the same chat must not be taken for the message just sent; the reload shows
  // that it was kept.
  await message(second).fill('Next')
  await expectSaved(second, 'Next')
  await page.reload()
  await expect(message(page)).toHaveValue('Next')
})

test('a message that is on its way from one tab is not sent from the other as well', async ({
  page,
  context,
}) => {
  await signIn(page, 'member', '/chats/1')
  const second = await openTab(context, '/chats/1')
  const slow = gate()
  let requests = 0
  // The route is set on the context, so it counts the sending requests of both tabs. Reads pass
  // through at once.
  await context.route('**/api/chatmessages*', (route) => {
    if (route.request().method() !== 'POST') return route.continue()
    requests++
    return slow.hold(route)
  })
  await message(page).fill('On my way')
  await message(page).press('Enter')
  await expect(message(second)).toHaveValue('On my way')
  // The first tab's request is still held, so its message is neither sent nor failed when the
  // second tab tries.
  await message(second).press('Enter')
  // A request that should not happen can't be waited for. The pause gives a second one time to
  // turn up and be counted.
  await second.waitForTimeout(1000)
  slow.open()
  for (const tab of [page, second]) await expect(message(tab)).toHaveValue('')
  expect(requests).toBe(1)
})

async function sendReply(tab: Page, text: string) {
  await tab.getByLabel('Your reply:').fill(text)
  await tab.getByRole('button', { name: 'Send reply' }).click()
}

test('nobody is asked to send a reply again that another tab is sending', async ({ page, context }) => {
  await signIn(page, 'member', '/message/144')
  const second = await openTab(context, '/message/142')
  const slow = gate()
  // Set on the first tab alone: its reply hangs while the second tab's can be answered.
  await page.route('**/api/chatmessages', slow.hold)
  await sendReply(page, 'Is it heavy?')
  // The second tab must see the first reply as saved before sending its own, or it couldn't
  // mistake it for one left unsent.
  await expectSaved(second, 'Is it heavy?')
  await sendReply(second, 'For my daughter')
  await expectSaved(page, 'For my daughter')
  slow.open()
  for (const tab of [page, second]) await expect(tab).toHaveURL(/chats/)
  // Looked for after both tabs have reached their chats, when a prompt to send again would have
  // had its occasion.
  await expect(second.getByText('has to be sent again')).toHaveCount(0)
})

test('nobody is asked to send a reply again whose tab was closed before the answer', async ({
  page,
  context,
}) => {
  await signIn(page, 'member', '/message/144')
  const second = await openTab(context, '/message/142')
  const arrived = gate()
  // The server gets the reply and answers, but the route never passes the answer on. The tab
  // therefore goes on waiting until it is closed, while the gate tells the test that the server is
  // done.
  await page.route('**/api/chatmessages', async (route) => {
    await route.fetch()
    arrived.open()
  })
  await sendReply(page, 'Is it heavy?')
  await arrived.opened
  await expectSaved(second, 'Is it heavy?')
  await page.close()
  await sendReply(second, 'For my daughter')
  await expect(second).toHaveURL(/chats/)
  // The closed tab can't tidy up after itself. The remaining one must find out that the reply to
  // 144 arrived and remove the entry, not offer to send it again.
  await expect.poll(() => savedState(second)).not.toContain('reply/unsent/144')
  await expect(second.getByText('has to be sent again')).toHaveCount(0)
})

test('a post that one tab has sent is no draft in the other', async ({ page, context }) => {
  await signIn(page, 'member', '/give')
  const second = await openTab(context, '/give')
  await item(page).fill('Bread bin')
  await page.getByLabel('Please give a few details:').fill('Any colour')
  await expect(item(second)).toHaveValue('Bread bin')
  const next = page.getByRole('button', { name: 'Next' })
  await next.click()
  await expect(page.getByLabel('Community')).toBeVisible()
  await next.click()
  await page.getByLabel("What's your email address?").fill('member@sandbox.test')
  await page.getByRole('button', { name: 'Trovana it!' }).click()
  await expect(page.getByRole('heading', { name: 'Thanks for trovaning!' })).toBeVisible()
  // The other tab must drop the item once it is posted, though it was not the one that posted it.
  await expect(item(second)).toHaveValue('')

  await item(second).fill('Kettle')
  await expectSaved(second, 'Kettle')
  // The kettle was begun after the posting, so clearing the sent post must not take it along.
  await page.goto('/give')
  await expect(item(page)).toHaveValue('Kettle')
})

test('two tabs that post at once make one post, and leave what was only begun', async ({ page, context }) => {
  await signIn(page, 'member', '/give')
  await item(page).fill('Bread bin')
  await page.getByLabel('Please give a few details:').fill('Any colour')
  // Each address is awaited before the next press, so that two presses can't fall on the same
  // step.
  for (const step of [/whereami/, /whoami/]) {
    await page.getByRole('button', { name: 'Next' }).click()
    await expect(page).toHaveURL(step)
  }
  await expectSaved(page, 'Any colour')
  // The second tab opens at the last step with the same post, ready to send it as well. The third
  // then adds an unfinished item to it.
  const second = await openTab(context, '/give/whoami')
  const third = await openTab(context, '/give')
  await third.getByRole('button', { name: 'Add another item' }).click()
  await item(third).last().fill('Kett')
  await expectSaved(third, 'Kett')

  const posting = gate()
  // Held for the whole context, so that both tabs have pressed the button before any post is
  // answered.
  await context.route('**/api/message', posting.hold)
  for (const tab of [page, second]) await tab.getByRole('button', { name: 'Trovana it!' }).click()
  posting.open()
  await expect(page).toHaveURL('/myposts')
  // The tab that came second goes back to the form, and what remains there is the item that was
  // only begun.
  for (const tab of [second, third]) {
    await expect(tab).toHaveURL('/give')
    await expect(item(tab)).toHaveValue('Kett')
  }
  const { messages } = await actAs(page, 'member', 'GET', '/messages', { fromuser: 5, limit: 100 })
  // One match for both names together: the bread bin was posted once, and the unfinished item not
  // at all.
  expect(messages.filter(({ subject }: Message) => /Bread bin|Kett/.test(subject))).toHaveLength(1)
})

test('a renewed sign-in reaches the other tab, and stays', async ({ page, context }) => {
  await signIn(page, 'moderator', QUEUE)
  const second = await openTab(context, QUEUE)
  await expect(second.locator('#post-101')).toBeVisible()
  // Both tabs find their sign-in expired when they reload. The route is removed before signing in
  // again, or the renewed session would be reported as expired too.
  await context.route('**/api/session?*', expireSignIn)
  for (const tab of [page, second]) {
    await tab.reload()
    await expect(tab.getByLabel('Email address')).toBeVisible()
  }
  await context.unroute('**/api/session?*')

  await signInThroughDialog(page, 'moderator', QUEUE)
  // The second tab isn't touched: its dialog must close and its queue return because of the
  // sign-in in the first. The reload then shows that this lasts.
  await expect(second.getByLabel('Email address')).toBeHidden()
  await expect(second.locator('#post-101')).toBeVisible()
  await second.reload()
  await expect(second.locator('#post-101')).toBeVisible()
})

test('whoever signs in after another finds nothing of theirs in any tab', async ({ page, context }) => {
  await signIn(page, 'member', '/give')
  const [second, third] = [await openTab(context, '/give'), await openTab(context, '/give')]
  await item(page).fill('Kettle')
  for (const tab of [second, third]) await expect(item(tab)).toHaveValue('Kettle')

  const logInButton = (tab: Page) => tab.getByRole('button', { name: 'Log in or Register' })
  // One session request is answered as expired, and the tab must show the login button. An expiry
  // alone must not cost the draft: after going back, the kettle is still there.
  const expire = async (tab: Page) => {
    await tab.route('**/api/session?*', expireSignIn, { times: 1 })
    await followLink(tab, '/about')
    await expect(logInButton(tab)).toBeVisible()
    await tab.goBack()
    await expect(item(tab)).toHaveValue('Kettle')
  }
  await expire(page)
  await expire(second)
  // This one has yet to notice.
  await third.route('**/api/session?*', expireSignIn, { times: 1 })
  await logInButton(page).click()
  await signInThroughDialog(page, 'moderator', '/give')
  // Another person has signed in, so the member's kettle must vanish from the tab that knew of the
  // expiry and also from the one that didn't.
  for (const tab of [second, third]) await expect(item(tab)).toHaveValue('')
  await expect(logInButton(second)).toBeHidden()
})

test('a sign-out leaves the tab of another person alone', async ({ page, context }) => {
  await signIn(page, 'moderator', QUEUE)
  // The link's parameters sign this tab in as somebody else after a confirmation, while the first
  // tab still shows the moderator's queue.
  const second = await openTab(context, '/help?u=5&k=sandbox')
  await second.getByRole('button', { name: 'Confirm' }).click()
  await expect(second).toHaveURL('/help')
  // The new person must be saved before the first tab signs out, so that the sign-out meets a
  // state that belongs to another.
  await expectSaved(second, 'Mel Green')
  await logOut(page)
  await expect(page.getByLabel('Email address')).toBeVisible()
  // A full load, so the tab has to find its sign-in again from what is stored after the other's
  // sign-out.
  await second.goto('/give')
  await expect(second.getByRole('button', { name: 'Log in' })).toHaveCount(0)
  await item(second).fill('Kettle')
  await expectSaved(second, 'Kettle')
})

test('a post and a reply can be written in any tab after a sign-out in one', async ({ page, context }) => {
  await signIn(page, 'member', '/give')
  await item(page).fill('Kettle')
  const second = await openTab(context, '/give')
  await expect(item(second)).toHaveValue('Kettle')
  await logOut(page)
  // Signing out in one tab clears the draft in the other as well.
  await expect(item(second)).toHaveValue('')
  // Both tabs go through the same steps, since the one that was signed out from elsewhere must be
  // as usable as the one that did it. The reply ends at a password prompt, because the address
  // belongs to an account.
  for (const tab of [page, second]) {
    await followLink(tab, '/about')
    await followLink(tab, '/give')
    await item(tab).fill('Toaster')
    await expect(item(tab)).toHaveValue('Toaster')
    await followLink(tab, '/message/144')
    await tab.getByLabel('Your reply:').fill('Is it heavy?')
    await tab.getByLabel('Your email address:').fill('member@sandbox.test')
    await tab.getByRole('button', { name: 'Send reply' }).click()
    await expect(tab.getByRole('dialog').getByRole('textbox', { name: 'password' })).toBeVisible()
  }
})

test("a visitor's posts in two tabs both outlast a sign-in in one", async ({ page, context }) => {
  await page.goto('/give')
  await item(page).fill('Kettle')
  const second = await openTab(context, '/find')
  await item(second).fill('Toaster')
  await page.getByRole('button', { name: 'Log in or Register' }).click()
  await signInThroughDialog(page, 'member', '/give')
  await expect(second.getByRole('button', { name: 'Log in or Register' })).toBeHidden()
  // Both posts are looked for in the saved state before the reloads: the sign-in must keep the
  // other tab's item as well as its own.
  await expectSaved(page, 'Kettle')
  await expectSaved(page, 'Toaster')
  for (const [tab, name] of [
    [page, 'Kettle'],
    [second, 'Toaster'],
  ] as const) {
    await expect(item(tab)).toHaveValue(name)
    // Checked before and after the reload, so that neither the open form nor the stored post has
    // lost its item.
    await tab.reload()
    await expect(item(tab)).toHaveValue(name)
  }
})

test('an item from another tab is seen before it is posted', async ({ page, context }) => {
  await page.goto('/give')
  const second = await openTab(context, '/give')
  for (const [tab, name] of [
    [page, 'Kettle'],
    [second, 'Toaster'],
  ] as const) {
    // Tabs hear late of each other on a slow device.
    await tab.evaluate(() => {
      // Replacing the method on the prototype silences all channels of this tab. What is sent
      // meanwhile is dropped and not queued; after the "speak" event, new messages go out again.
      const { prototype } = BroadcastChannel
      const { postMessage } = prototype
      prototype.postMessage = () => {}
      addEventListener('speak', () => (prototype.postMessage = postMessage))
    })
    await item(tab).fill(name)
    await tab.getByLabel('Please give a few details:').fill('Works well')
  }
  await second.getByRole('button', { name: 'Next' }).click()
  await expect(second).toHaveURL('/give/whereami')
  // Only the first tab may speak again. The second has already moved on to the next step without
  // having heard of the kettle.
  await page.evaluate(() => dispatchEvent(new Event('speak')))
  await page.getByRole('button', { name: 'Log in or Register' }).click()
  await signInThroughDialog(page, 'member', '/give')
  // The second tab is taken back to the first step and shows both items, so that the kettle can't
  // be posted from there unseen.
  await expect(second).toHaveURL('/give')
  await expect(item(second)).toHaveCount(2)
})

test("a visitor's post goes where they have chosen when they sign in in another tab", async ({
  page,
  context,
}) => {
  await page.goto('/message/144')
  const second = await openTab(context, '/give')
  await item(second).fill('Toaster')
  await second.getByLabel('Please give a few details:').fill('Works well')
  const next = second.getByRole('button', { name: 'Next' })
  await next.click()
  // The place is chosen as a visitor, before the sign-in in the other tab, and must outlast it.
  await second.getByPlaceholder('Type postcode').fill('SB1 1AA')
  await expect(second.getByLabel('Community')).toBeVisible()
  await page.getByRole('button', { name: 'Log in or Register' }).click()
  await signInThroughDialog(page, 'newcomer', '/message/144')
  await expect(second.getByRole('button', { name: 'Log in or Register' })).toBeHidden()
  await expect(second.getByLabel('Community')).toBeVisible()
  // Nothing is chosen again after the sign-in: the post must go to the community picked before.
  await next.click()
  await second.getByRole('button', { name: 'Trovana it!' }).click()
  await expect(second.getByRole('region', { name: 'Just posted' })).toContainText('Ashcombe')
})

test('a post goes where its own tab has said, whatever is chosen in another', async ({ page, context }) => {
  await signIn(page, 'member', '/give')
  const [second, third] = [await openTab(context, '/find'), await openTab(context, '/about')]
  // Same postcode, different communities: the second choice must not replace the first tab's while
  // both posts wait at their last step.
  for (const [tab, name, community] of [
    [page, 'Kettle', 'Coldwater Trovana'],
    [second, 'Toaster', 'Birchley Trovana'],
  ] as const) {
    await item(tab).fill(name)
    await tab.getByLabel('Please give a few details:').fill('Any colour')
    await tab.getByRole('button', { name: 'Next' }).click()
    await tab.getByPlaceholder('Type postcode').fill('SB1 1AA')
    await tab.getByLabel('Community').selectOption(community)
    await tab.getByRole('button', { name: 'Next' }).click()
    await expect(tab.getByRole('button', { name: 'Trovana it!' })).toBeVisible()
    await expectSaved(tab, name)
  }
  // This tab has chosen nothing itself, so it shows the latest choice of all, which was Birchley.
  await followLink(third, '/find/whereami')
  await expect(third.getByLabel('Community').locator('option:checked')).toHaveText('Birchley Trovana')
  // After a reload, the last choice counts, and is shown first.
  await page.reload()
  // The reload has lost the tab's own choice, so it goes back a step to show the community before
  // posting. Coldwater is picked there again.
  await expect(page).toHaveURL('/give/whereami')
  await page.getByLabel('Community').selectOption('Coldwater Trovana')
  await page.getByRole('button', { name: 'Next' }).click()
  // Coldwater is now the latest choice, yet the second tab, which wasn't reloaded, must still post
  // to Birchley.
  for (const [tab, community] of [
    [page, 'Coldwater Trovana'],
    [second, 'Birchley Trovana'],
  ] as const) {
    await tab.getByRole('button', { name: 'Trovana it!' }).click()
    await expect(tab.getByRole('region', { name: 'Just posted' })).toContainText(community)
  }
})
