/*
 * Follows sign-ins through their life: how they start, fail, end and outlast a closed page, and
 * what the app keeps or forgets meanwhile. Pages of one context share its storage, so many tests
 * open a second page there to see what the first has saved or cleared. Where a page is closed or
 * reloaded, expectSaved comes first, so that the state is stored by then. The tests of the data
 * export replace the page's clock before they sign in, and then push the time on by hand.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { expect, signIn, signInThroughDialog, test } from './helpers/app'
import { followLink } from './helpers/followLink'
import { expireSignIn } from './helpers/requests'
import { expectSaved } from './helpers/savedState'

// Tests here take the context offline, add routes to it and leave sign-ins in its storage, all of
// which a later test in the same context would meet.
test.use({ reuseContext: false })

/**
 * Needs page.clock.install() beforehand. Each try moves the page's time on by three seconds, which
 * fires the timers that fall due, and then gives the text 300 real milliseconds to appear. Tries
 * go on until it does or the test runs out of time.
 */
const pollExportUntil = (page: Page, text: string) =>
  expect(async () => {
    await page.clock.runFor(3000)
    await expect(page.getByText(text)).toBeVisible({ timeout: 300 })
  }).toPass()

test('a volunteer signs in, closes the app, and is still signed in', async ({ page, context }) => {
  await signInThroughDialog(page)
  await expect(page.getByRole('main')).toBeVisible()
  // Closing the page before this has passed could lose the sign-in that the second page is to
  // find.
  await expectSaved(page, 'Morwenna')
  await page.close()

  const again = await context.newPage()
  await again.goto('/')
  await expect(again).toHaveURL('/tendrix')
  await expect(again.getByRole('main')).toBeVisible()
  await expect(again.getByRole('dialog')).toBeHidden()
})

test('somebody who was signed in in an earlier version still is, and finds their text', async ({ page }) => {
  const data = { email: 'member@sandbox.test', password: 'sandbox' }
  // Signs in over the API without opening a page, so the app has stored nothing of its own when
  // the old data is put in place.
  const { user, persistent, session } = await (await page.request.post('/api/session', { data })).json()
  const stores = {
    auth: { user: { ...user, persistent }, session, loggedInEver: true, userlist: [user.id] },
    misc: { values: { 'chatdraft-1': 'Half a thought', lastaboutmeask: Date.now() } },
  }
  // An init script runs on every load, so also on the reload below. Writing the copy again there
  // would bring back "Half a thought"; the check for the other key prevents that once the key
  // exists. The script does not set that key itself.
  await page.addInitScript((copy) => {
    const isFirstStart = !localStorage.getItem('velmotest')
    if (isFirstStart) localStorage.setItem('velmo', copy)
  }, JSON.stringify(stores))
  await page.goto('/chats/1')
  const box = page.getByRole('textbox', { name: 'Chat message' })
  await expect(box).toHaveValue('Half a thought')
  await box.fill('A whole thought')
  await expectSaved(page, 'A whole thought')
  await page.reload()
  await expect(box).toHaveValue('A whole thought')
})

// Each row holds the page that was closed, the page opened next, a text that must be readable
// there, and a button that does need a sign-in.
for (const [last, next, text, action] of [
  ['/browse', '/stories/1', 'Stories', 'Tell us your story!'],
  ['/tendrix', '/communityevents/1', 'Repair café', 'Add an event'],
] as const) {
  test(`who closed ${last}, and whose sign-in has ended, can read ${next}`, async ({ page, context }) => {
    await signIn(page, 'moderator', last)
    await expectSaved(page, 'Morwenna')
    await page.close()

    // The route belongs to the context, as the page it is meant for does not exist yet, and is in
    // place before that page sends its first request. The pattern asks for something after
    // "session", so a request to the bare address passes.
    await context.route('**/api/session?*', expireSignIn)
    const again = await context.newPage()
    await again.goto(next)
    // Found by its address field, so another dialog would not be taken for the login. A locator is
    // looked up anew at each use, so it can be defined before the dialog exists.
    const login = again.getByRole('dialog').filter({ has: again.getByLabel('Email address') })
    // A check for something hidden passes at once on a page that is still loading. Waiting for the
    // button and the text first makes the later check mean that the page has settled without a
    // login.
    await expect(again.getByRole('button', { name: 'Log in' })).toBeVisible()
    await expect(again.getByRole('main')).toContainText(text)
    await expect(login).toBeHidden()
    await again.getByRole('button', { name: action }).click()
    await login.getByRole('button', { name: 'Close' }).click()
    await expect(login).toBeHidden()
    await expect(again.getByRole('main')).toContainText(text)
  })
}

test('a login that one page asks for does not cover the page before', async ({ page }) => {
  const login = page.getByRole('dialog').filter({ has: page.getByRole('textbox', { name: 'password' }) })
  await page.goto('/message/144')
  await page.getByLabel('Your reply:').fill('We would love the tent')
  await page.getByLabel('Your email address:').fill('member@sandbox.test')
  await followLink(page, '/myposts')
  await page.getByRole('button', { name: 'Log in to continue' }).click()
  await expect(login).toBeVisible()
  // Back has to take the login away with the page that asked for it. The reply to the post is then
  // sent without being filled in again, and this time that page asks for the login itself.
  await page.goBack()
  await expect(login).toBeHidden()
  await page.getByRole('button', { name: /^Send (your )?reply/ }).click()
  await expect(login).toBeVisible()
  await followLink(page, '/about')
  await expect(login).toBeHidden()
  await expect(page.getByRole('main')).toContainText('What we do')

  await followLink(page, '/explore/Ashcombe')
  await page.getByRole('button', { name: 'See details and reply' }).first().click()
  // The post is a dialog too, and the login opens over it. The reply field tells the two apart.
  const post = page.getByRole('dialog').filter({ has: page.getByLabel('Your reply:') })
  await post.getByLabel('Your reply:').fill('We would love it')
  await post.getByLabel('Your email address:').fill('member@sandbox.test')
  await post.getByRole('button', { name: /^Send (your )?reply/ }).click()
  await expect(login).toBeVisible()
  // One step back has to close both dialogs and still stay on the list they were opened from.
  await page.goBack()
  await expect(post).toBeHidden()
  await expect(login).toBeHidden()
  await expect(page).toHaveURL('/explore/Ashcombe')
})

test('a visitor who goes back from a sign-out can log in again', async ({ page }) => {
  await signIn(page, 'member', '/browse')
  await followLink(page, '/stories')
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByText('Logout').click()
  const password = page.getByRole('dialog').getByRole('textbox', { name: 'password' })
  await expect(password).toBeVisible()
  // The sign-out has opened the login by itself. After Back it must be gone, yet the button must
  // be able to open it a second time.
  await page.goBack()
  await expect(page).toHaveURL('/stories')
  await expect(password).toBeHidden()
  await page.getByRole('button', { name: /Log in/ }).click()
  await expect(password).toBeVisible()
})

test('the login names the way that was used last, also right after a sign-out', async ({ page }) => {
  await signInThroughDialog(page)
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByText('Logout').click()
  await expect(page.getByText('You usually log in using Trovana.')).toBeVisible()
})

test('a page that stops while it saves does not keep the next one waiting', async ({ page, context }) => {
  await signIn(page, 'member', '/give')
  // Waiting starts before the text is typed, so the alert cannot be missed. Playwright also
  // dismisses dialogs by itself when nobody listens for them, which would let the page run on.
  const stopped = page.waitForEvent('dialog')
  await page.evaluate(() => {
    const { put } = IDBObjectStore.prototype
    // A plain function, not an arrow, because put needs the store it was called on as its this.
    IDBObjectStore.prototype.put = function (...values) {
      // Nothing else runs in a page while its alert is open.
      if (JSON.stringify(values).includes('Kettle')) queueMicrotask(alert)
      // The real put is called before the queued alert opens, so the page stops with its write
      // already under way.
      return put.apply(this, values)
    }
  })
  // Not awaited here: the alert blocks the page, and the typing may not finish before it is
  // dismissed. Waiting at this point could hang the test, so the promise is awaited at the end.
  const filled = page.getByLabel('What is it?').fill('Kettle')
  const dialog = await stopped

  const next = await context.newPage()
  await next.goto('/give')
  // Runs while the first page still stands at its alert. Dismissing that earlier would leave
  // nothing to prove.
  await expect(next.getByLabel('What is it?')).toHaveValue('Kettle')
  await dialog.dismiss()
  await filled
})

test('a sign-in that fails says why, keeps the address, and the next try works', async ({
  page,
  context,
}) => {
  await page.goto('/tendrix')
  const logIn = page.getByRole('button', { name: 'Log in to Trovana' })
  const address = page.getByLabel('Email address')
  const password = page.getByRole('textbox', { name: 'password' })
  await address.fill('moderator@sandbox.test')
  await password.fill('wrong')
  await logIn.click()
  await expect(page.getByRole('alert')).toContainText('Login Failed: The password is wrong')

  await password.fill('sandbox')
  // The password is right by now, so the missing connection is the one reason left for the next
  // failure.
  await context.setOffline(true)
  await logIn.click()
  await expect(page.getByRole('alert')).toContainText('Are you online?')
  await expect(address).toHaveValue('moderator@sandbox.test')

  await context.setOffline(false)
  await logIn.click()
  await expect(page.getByRole('dialog')).toBeHidden()

  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByText('Logout').click()
  // After a failure the address stays in its field, but after a sign-out both fields must be empty
  // for whoever comes next.
  await expect(address).toBeEmpty()
  await expect(password).toBeEmpty()
})

test('a sign-out leaves no visited address in the tab, and Back still works', async ({ page }) => {
  // The word in the query is a marker that can be searched for in the tab's storage later.
  await signIn(page, 'moderator', '/tendrix/logs?k=secret')
  const open = async (name: string) => {
    await page.getByRole('button', { name: 'Menu' }).click()
    await page.getByRole('link', { name }).click()
  }
  const visited = () => page.evaluate(() => JSON.stringify(sessionStorage))
  await open('Spammers')
  await expect(page).toHaveURL(/spammers/)
  // Shows that the address does get stored. Without this, the check after the sign-out would pass
  // even if nothing had ever been written.
  expect(await visited()).toContain('secret')
  await open('Logout')
  await expect(page).toHaveURL('/tendrix')
  expect(await visited()).not.toMatch(/secret|spammers/)

  // The browser's own history still holds logs, spammers and the page after the sign-out, in this
  // order. Two steps back reach logs, and one forward returns to spammers.
  await page.goBack()
  await expect(page).toHaveURL(/spammers/)
  await page.goBack()
  await expect(page).toHaveURL(/logs/)
  await page.goForward()
  await expect(page).toHaveURL(/spammers/)
})

test('a sign-out in one tab leaves no visited address in another', async ({ page, context }) => {
  await signIn(page, 'moderator', '/tendrix/logs?k=secret')
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('link', { name: 'Spammers' }).click()
  await expect(page).toHaveURL(/spammers/)
  // Session storage belongs to a single tab, so the tab that signs out cannot clear this one. This
  // page has to do so itself when it learns of the sign-out.
  const visited = () => page.evaluate(() => JSON.stringify(sessionStorage))
  expect(await visited()).toContain('secret')

  const other = await context.newPage()
  await other.goto('/tendrix')
  await other.getByRole('button', { name: 'Menu' }).click()
  await other.getByRole('link', { name: 'Logout' }).click()
  await expect(page.getByLabel('Email address')).toBeVisible()
  // Polled, because the clearing happens in answer to another tab and may come a moment after the
  // login shows.
  await expect.poll(visited).not.toContain('secret')
  await expect(page).toHaveURL(/spammers/)
})

test("a newcomer signs up on the app's first page and comes to the communities; a taken address is refused", async ({
  page,
}) => {
  await page.goto('/')
  await page.getByText('New trovanar? Register').click()
  await page.getByLabel('First name').fill('Nia')
  await page.getByLabel('Last name').fill('Newman')
  await page.getByLabel('Email address').fill('member@sandbox.test')
  await page.getByRole('textbox', { name: 'password' }).fill('a secret of mine')
  await page.getByRole('button', { name: 'Register on Trovana' }).click()
  await expect(page.getByRole('alert')).toContainText('Login Failed: ')

  // Only the address is changed, so the names and the password must have outlasted the refusal.
  await page.getByLabel('Email address').fill('nia@sandbox.test')
  await page.getByRole('button', { name: 'Register on Trovana' }).click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page).toHaveURL('/explore')
})

test('somebody whose keyboard left spaces behind their names is found by their full name', async ({
  page,
  openAs,
}) => {
  await page.goto('/')
  await page.getByText('New trovanar? Register').click()
  // Kept as typed and joined by a space, the names would have two spaces between Cara and Dodd,
  // unlike the name searched for below.
  await page.getByLabel('First name').fill('Cara ')
  await page.getByLabel('Last name').fill('Dodd ')
  await page.getByLabel('Email address').fill('cara@sandbox.test')
  await page.getByRole('textbox', { name: 'password' }).fill('a secret of mine')
  await page.getByRole('button', { name: 'Register on Trovana' }).click()
  await expect(page.getByRole('dialog')).toBeHidden()

  const support = await openAs('support', '/tendrix/support')
  const search = support.getByRole('searchbox').first()
  await search.fill('Cara Dodd')
  await search.press('Enter')
  await expect(support.getByRole('article', { name: 'Cara Dodd' })).toBeVisible()

  await followLink(page, '/settings')
  const name = page.getByRole('textbox', { name: 'Your name' })
  await name.fill('Cara Finch ')
  await page.getByRole('button', { name: 'Save your name' }).click()
  // The value is compared exactly, so the space typed at the end must be gone from the field too.
  await expect(name).toHaveValue('Cara Finch')
})

test('a member views and downloads their data', async ({ page }) => {
  // Comes before the sign-in, so that the page's timers are set on the replaced clock from its
  // first load on.
  await page.clock.install()
  await signIn(page, 'member', '/mydata')
  await pollExportUntil(page, 'Your full name:')
  await expect(page.getByText('Mel Green').first()).toBeVisible()

  // Starts to listen before the click, as a quick download could otherwise begin unnoticed.
  const downloading = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Download in machine-readable format' }).click()
  const download = await downloading
  expect(download.suggestedFilename()).toBe('mydata.json')
  const data = JSON.parse(await readFile(await download.path(), 'utf8'))
  // Compares these two fields and ignores whatever else the export holds.
  expect(data).toMatchObject({ Our_internal_ID_for_you: 5, Your_full_name: 'Mel Green' })
})

test('an export that is complete but holds no data fails, and can be tried again', async ({ page }) => {
  const json = { ret: 0, export: { completed: '2024-03-05T12:00:00Z', infront: 0, data: null } }
  await page.clock.install()
  // Answers a single request, and one with something after "export" in its address. The bare
  // address and the later tries reach the server, which is why the second attempt can succeed.
  await page.route('**/api/export?*', (route) => route.fulfill({ json }), { times: 1 })
  await signIn(page, 'member', '/mydata')
  await pollExportUntil(page, 'Something went wrong. Please try again')
  await page.getByRole('button', { name: 'Try again' }).click()
  await pollExportUntil(page, 'Your full name:')
})

test('an export goes on after a new sign-in', async ({ page }) => {
  await page.clock.install()
  // Unlike the pattern in the test before, this one also fits the bare address, so the first
  // export request of either form is the one that meets the ended sign-in.
  await page.route('**/api/export*', expireSignIn, { times: 1 })
  await signIn(page, 'member', '/mydata')
  await signInThroughDialog(page, 'member', '/mydata')
  // Nothing is pressed after the second sign-in: the export has to go on by itself.
  await pollExportUntil(page, 'Your full name:')
})

test('only the newest failure of a sign-in shows, and a hint names its button', async ({ page }) => {
  await page.goto('/tendrix')
  const dialog = page.getByRole('dialog')
  const logIn = dialog.getByRole('button', { name: 'Log in to Trovana' })
  await dialog.getByLabel('Email address').fill('jo@yahoo.test')
  // The password is still empty, so the form is refused before the hinted way is tried.
  await logIn.click()
  await expect(dialog.getByRole('alert')).toHaveText('Please fill out the form.')

  // The button is looked up by the very words of the hint, so a hint that names no button of the
  // dialog fails the click.
  const hinted = await dialog.locator('.notice em').innerText()
  await page.context().setOffline(true)
  await dialog.getByRole('button', { name: hinted }).click()
  // Given a list, toHaveText also checks the count: exactly one alert may be there, so an older
  // message left standing would fail.
  await expect(dialog.getByRole('alert')).toHaveText([/Yahoo login failed: No connection/])
  await page.context().setOffline(false)
  await logIn.click()
  await expect(dialog.getByRole('alert')).toHaveText(['Please fill out the form.'])
})
