/*
 * Opens pages by the paths that mails and other sites link to, answers the dialogs that come up,
 * and checks where the browser ends. Nearly every test starts with a full page load, so a test
 * that relies on something kept from the previous page first waits for it with expectSaved. Lost
 * connections and odd answers are made with page.route, and are either limited by times or lifted
 * with unroute when a later step needs the real answer. Locators are looked up afresh at each use,
 * which is why one constant can serve several dialogs or page loads in a row.
 */
import type { Page } from '@playwright/test'
import type { App } from 'vue'
import { actAs, expect, signIn, test } from './helpers/app'
import { followLink } from './helpers/followLink'
import { endSession, expireSignIn, pressAsSessionEnds } from './helpers/requests'
import { expectSaved, savedState } from './helpers/savedState'

// Tasks that start from a link in a mail.

/** Signs in through the dialog that a page requires. Another dialog may follow. */
async function logIn(page: Page, who: string) {
  // The name ties this to the sign-in dialog. Without it, the last check would fail whenever
  // another dialog opens straight after the sign-in.
  const dialog = page.getByRole('dialog', { name: "Let's get trovaning!" })
  await dialog.getByLabel('Email address').fill(`${who}@sandbox.test`)
  await dialog.getByRole('textbox', { name: 'password' }).fill('sandbox')
  await dialog.getByRole('textbox', { name: 'password' }).press('Enter')
  await expect(dialog).toBeHidden()
}

test('a link with a key signs in once, and asks before somebody else is logged out', async ({ page }) => {
  await page.goto('/unsubscribe?u=5&k=sandbox')
  // The whole URL is compared, query included, so this passes only once u and k have been taken
  // out of the address.
  await expect(page).toHaveURL('/unsubscribe')
  await expect(page.getByText('Unsubscribe and delete my account')).toBeVisible()

  // The next goto loads the app anew. The account has to be saved by then, or there would be
  // nobody to ask about when a link for account 1 is opened.
  await expectSaved(page, 'Mel Green')
  await page.goto('/unsubscribe?u=1&k=outdated')
  // The question comes before the key is tried. The key then fails, and the next link still finds
  // Mel Green logged in, so a failed link must not end the session that was there.
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect(page.getByText('This link is no longer valid')).toBeVisible()

  await page.goto('/unsubscribe?u=1&k=sandbox')
  const question = page.getByRole('dialog')
  await expect(question).toContainText("You're logged in as Mel Green")
  // Cancel drops the new sign-in but not the visit: the page opens for the account that was logged
  // in already.
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(page).toHaveURL('/unsubscribe')
  await expect(page.getByText('Unsubscribe and delete my account')).toBeVisible()

  // Account 5 is still logged in after the Cancel above, so its own removal link goes straight to
  // the question, with no sign-in between.
  await page.goto('/unsubscribe/5?confirm=1')
  await expect(question).toContainText('Permanently delete your account?')
})

for (const path of ['/help', '/tendrix/teams']) {
  test(`a link to ${path} asks whoever was logged in before, and says who is now`, async ({ page }) => {
    await signIn(page, 'moderator', '/give')
    await page.getByLabel('What is it?').fill('Kettle')
    await expectSaved(page, 'Kettle')
    // From here the reload meets an ended sign-in, while the text typed above stays in the saved
    // state. That gives a browser which is logged out but still holds somebody's draft.
    await page.route('**/api/session?*', expireSignIn)
    await page.reload()
    await expect(page.getByRole('button', { name: /^Log in/ })).toBeVisible()
    // Session requests have to be answered normally again before the link can sign anybody in.
    await page.unroute('**/api/session?*')

    await page.goto(`${path}?u=5&k=sandbox`)
    const question = page.getByRole('dialog', { name: 'Log in as somebody else?' })
    await question.getByRole('button', { name: 'Cancel' }).click()
    await expect(page).toHaveURL(path)
    // Whoever cancels keeps the draft, though the key is gone from the address.
    await expectSaved(page, 'Kettle')

    await page.goto(`${path}?u=5&k=sandbox`)
    await question.getByRole('button', { name: 'Confirm' }).click()
    await expect(page.getByText("You're logged in as Mel Green")).toBeVisible()
    await expect(page).toHaveURL(path)
    // The draft belongs to the previous account and must go when Mel Green takes over. The state
    // is read once per call, so it is polled until the change has been written.
    await expect.poll(() => savedState(page)).not.toContain('Kettle')
  })
}

const LINK = '/help?u=5&k=sandbox'
// Each pair holds the end of the test's title and the second attempt. The const assertion keeps
// the pairs as tuples, so tryAgain is typed as a function and not as a string or a function.
for (const [way, tryAgain] of [
  ['after a reload', (page: Page) => page.reload()],
  ['when it is followed again', (page: Page) => followLink(page, LINK)],
] as const) {
  test(`a link that meets a lost connection works ${way}`, async ({ page }) => {
    // The pattern has to match the whole URL, so requests with a query still get through and just
    // those to the bare path are cut off.
    await page.route('**/api/session', (route) => route.abort())
    await page.goto(LINK)
    await expect(page.getByText("That link couldn't log you in")).toBeVisible()
    // The connection must be back before the second attempt, which has to work with the same key:
    // a failure on the way may not use up the link.
    await page.unroute('**/api/session')
    await tryAgain(page)
    await expect(page.getByText("You're logged in as Mel Green")).toBeVisible()
    await expect(page).toHaveURL('/help')
  })
}

for (const [link, path, hint] of [
  ['that has expired', '/browse?u=5&k=expired', ''],
  ['to what is theirs', '/handover/1', ''],
  ['that confirms a new address', '/settings/confirmmail/KEY', 'the email address that you used before'],
] as const) {
  test(`whoever follows a link ${link} can log in at once`, async ({ page }) => {
    await page.goto(path)
    const login = page.getByRole('dialog', { name: "Let's get trovaning!" })
    // The heading shows that the dialog opens on its log-in form, so nobody has to switch to it
    // first.
    await expect(login.getByRole('heading', { name: 'Log in with your Trovana account' })).toBeVisible()
    // A new address isn't confirmed until its owner has signed in, so that link has to point them
    // to the address they used before.
    await expect(login).toContainText(hint)
  })
}

test('an account is removed by its owner, who is asked first, and by no link alone', async ({ page }) => {
  // Who can't sign in any more can still ask for a mail.
  await page.goto('/unsubscribe/5?confirm=1')
  await expect(page.getByText("so that we know it's you")).toBeVisible()
  await expect(page.getByText("We'll email you to confirm")).toBeVisible()

  const logInFirst = page.getByRole('button', { name: 'Log in to continue' })
  await logInFirst.click()
  await logIn(page, 'moderator')
  // The path names account 5 and the moderator is someone else, so signing in is not enough to be
  // asked about the removal.
  await expect(page.getByText("you're logged in as another")).toBeVisible()

  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByText('Logout').click()
  // Waits for the logout to finish, as a goto that came too early could cut it short.
  await expect(page).toHaveURL('/tendrix')
  await page.goto('/unsubscribe/5?confirm=1')
  await logInFirst.click()
  await logIn(page, 'member')
  // The sign-in is a dialog too. Looking for the strong text inside keeps the two apart when one
  // follows the other.
  const question = page.getByRole('dialog').locator('strong', { hasText: "It's permanent" })
  const confirm = page.getByRole('button', { name: 'Confirm' })
  await expect(question).toBeVisible()
  // The session ends as Confirm is pressed, so the app has to ask for a sign-in again. Afterwards
  // the question must come back: the earlier press may not remove the account by itself.
  await pressAsSessionEnds(page, confirm)
  await logIn(page, 'member')
  await expect(question).toBeVisible()
  await confirm.click()
  await expect(page).toHaveURL('/unsubscribed')
  await expect(page.getByText("We've removed your account")).toBeVisible()
  // Once the account is gone, neither the question nor a new request to sign in may be left open.
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('a visitor gets a mail to leave, and a member leaves one community', async ({ page }) => {
  await page.goto('/unsubscribe')
  const address = page.getByPlaceholder('Email address')
  const unsubscribe = page.getByRole('button', { name: 'Unsubscribe' })
  const sent = page.getByText("We've sent you an email to confirm")
  // The filter applies at each use, so the later check for the support address needs both texts in
  // the same alert.
  const refused = page.getByRole('alert').filter({ hasText: "We don't recognise that email address" })
  await address.fill('nobody@sandbox.test')
  await unsubscribe.click()
  await expect(refused).toBeVisible()
  await address.fill('member@sandbox.test')
  await unsubscribe.click()
  await expect(sent).toBeVisible()
  // One answer is replaced with ret 7, and then the route ends, so the link with a key below can
  // sign in. The notice about the mail sent before has to disappear, or it would seem to belong to
  // this attempt.
  await page.route('**/api/session', (route) => route.fulfill({ json: { ret: 7, status: '' } }), { times: 1 })
  await address.press('Enter')
  await expect(refused).toContainText('support@sandbox.test')
  await expect(sent).toBeHidden()

  await page.goto('/unsubscribe?u=5&k=sandbox')
  await page.getByLabel('Community').selectOption({ label: 'Dunmere Trovana' })
  await page.getByRole('button', { name: 'Leave this community' }).click()
  // Leaving one community keeps the member on the page, where the whole account can still be
  // removed.
  await expect(page.getByText('Unsubscribe and delete my account')).toBeVisible()
  await expect(page.getByRole('option', { name: 'Dunmere Trovana' })).toHaveCount(0)
})

test('a moderator is asked before leaving a community that they look after', async ({ page }) => {
  await page.goto('/unsubscribe?u=1&k=sandbox')
  await page.getByLabel('Community').selectOption({ label: 'Ashcombe Trovana' })
  const leave = page.getByRole('button', { name: 'Leave this community' })
  const question = page.getByRole('dialog', { name: 'Leave Ashcombe Trovana?' })
  await leave.click()
  // Cancel must leave the membership alone: the same community is still there to be left by the
  // next press, which asks again.
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(question).toBeHidden()
  await leave.click()
  // Names match by part, so a search for Leave on the whole page would also find the button that
  // opened the dialog.
  await question.getByRole('button', { name: 'Leave' }).click()
  await expect(page.getByRole('option', { name: 'Ashcombe Trovana' })).toHaveCount(0)
})

test('a new address is confirmed after the sign-in, also by a second press on the link', async ({ page }) => {
  // Sets the new address through the API, without the settings page. The form for another mail
  // starts with this address further down.
  await actAs(page, 'member', 'PATCH', '/session', { email: 'mel@sandbox.test' })
  await page.goto('/settings/confirmmail/sandbox')
  await logIn(page, 'member')
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('Verification Succeeded')
  await dialog.getByLabel('Close').click()
  await expect(dialog).toBeHidden()
  await expect(page).toHaveURL('/settings/confirmmail/sandbox')

  // The confirmed key has to be saved before the page loads again, so that the second visit can
  // show success for the same link.
  await expectSaved(page, 'confirmedkey')
  await page.goto('/settings/confirmmail/sandbox')
  await expect(dialog).toContainText('Verification Succeeded')

  await page.goto('/settings/confirmmail/outdated')
  await expect(dialog).toContainText('Verification Failed')
  const address = dialog.getByPlaceholder('Enter your email')
  await expect(address).toHaveValue('mel@sandbox.test')
  // A space alone doesn't count as an address, so nothing can be sent.
  await address.fill(' ')
  await expect(dialog.getByRole('button', { name: 'Resend' })).toBeDisabled()
  await address.fill('green@sandbox.test')
  await dialog.getByRole('button', { name: 'Resend' }).click()
  await expect(dialog).toContainText('Verification Sent')
  // Several buttons can be called Close, so the last one is taken. Closing here leads on to
  // another page, whereas closing after a success stays at the link's address.
  await dialog.getByRole('button', { name: 'Close', exact: true }).last().click()
  await expect(page).toHaveURL('/chitchat')
})

test('a new address is confirmed after the next sign-in when the last has ended', async ({ page }) => {
  await actAs(page, 'member', 'PATCH', '/session', { email: 'mel@sandbox.test' })
  await signIn(page, 'member', '/myposts')
  // The browser still has its sign-in, but the session behind it has ended. The link must lead to
  // the dialog and carry on after it.
  await endSession(page)
  await page.goto('/settings/confirmmail/sandbox')
  await logIn(page, 'member')
  await expect(page.getByRole('dialog')).toContainText('Verification Succeeded')
})

test('the link in a newer verification mail works while the failure of an older one shows', async ({
  page,
}) => {
  await actAs(page, 'member', 'PATCH', '/session', { email: 'mel@sandbox.test' })
  await page.goto('/settings/confirmmail/outdated')
  await logIn(page, 'member')
  await expect(page.getByRole('dialog')).toContainText('Verification Failed')
  // A goto would load the app anew and take the open failure with it. Vue keeps the app on the
  // element it is mounted on, so its router can change the path while the dialog stays, and
  // evaluate waits for the promise that push returns.
  await page.evaluate(() => {
    const { __vue_app__: app } = document.querySelector('#app') as Element & { __vue_app__: App }
    return app.config.globalProperties.$router.push('/settings/confirmmail/sandbox')
  })
  await expect(page.getByRole('dialog', { name: 'Verification Succeeded' })).toBeVisible()
})

test('two accounts stay apart only once the server has agreed, or become one', async ({ page }) => {
  await page.goto('/merge?id=1&uid=sandbox')
  // Only two requests are dropped, so the merge further down gets through without an unroute.
  await page.route('**/api/merge', (route) => route.abort(), { times: 2 })
  await page.getByRole('button', { name: 'No thanks' }).click()
  // The other answer is locked while this one is being sent. The next click on it waits until it
  // is enabled again.
  await expect(page.getByRole('button', { name: 'Yes please' })).toBeDisabled()
  // A lost connection doesn't tell whether the server got the answer, so the page may promise
  // neither outcome.
  await expect(page.getByText('this may have gone through')).toBeVisible()
  await expect(page.getByText("we'll keep them separate")).toBeHidden()

  await page.getByRole('button', { name: 'Yes please' }).click()
  await page.getByLabel('main email address').selectOption('member@sandbox.test')
  await page.getByRole('button', { name: 'Combine my accounts' }).click()
  await expect(page.getByText("We've merged your accounts")).toBeVisible()

  // The merge has used up the request, so the same link is refused on a second visit.
  await page.reload()
  await expect(page.getByText("That request isn't valid")).toBeVisible()
})

test('tracked links redirect only to pages of the app, also when counting them fails', async ({ page }) => {
  await page.route('**/api/user', (route) => route.abort())
  await page.goto('/engage?engageid=7&action=forgot')
  await expect(page).toHaveURL('/forgot')
  // Putting a slash before this action would give //elsewhere.test, which a browser reads as
  // another host. It has to end on the app's own page instead.
  await page.goto('/engage?engageid=7&action=/elsewhere.test')
  await expect(page).toHaveURL('/tendrix')
  // Each of these names its own page as the target and would redirect to itself for ever.
  for (const circle of ['/engage?action=engage', '/yahoologin?returnto=/yahoologin']) {
    await page.goto(circle)
    await expect(page).toHaveURL('/tendrix')
  }
})

test('a sign-in with Yahoo ends where it began, and one that fails offers other ways', async ({ page }) => {
  // Nothing has been stored under yahoostate in this new browser context, so the state can't
  // match. The visitor is simply shown the page in returnto.
  await page.goto('/yahoologin?code=sandbox&state=somebody-elses&returnto=/forgot')
  await expect(page.getByText('Forgotten your password?')).toBeVisible()

  // Session storage belongs to one origin and tab, so a page of the app must be open before this
  // is called. The stored state then outlasts the goto and matches the one in the URL.
  const come = async (code: string) => {
    await page.evaluate(() => sessionStorage.setItem('yahoostate', 'mine'))
    await page.goto(`/yahoologin?code=${code}&state=mine&returnto=/unsubscribe`)
  }
  await come('wrong')
  await expect(page.getByText('Yahoo login failed')).toBeVisible()
  await expect(page.getByRole('dialog')).toBeVisible()

  await page.goto('/mydata')
  // Google's sign-in needs the phone app.
  const yahoo = page.getByRole('button', { name: / with / })
  // This check accepts a single match, so it also fails if a second button of this kind is shown.
  await expect(yahoo).toHaveText('Continue with Yahoo')
  // After Back, a browser may show the page as it was.
  await page.route('**/yahoo/sign-in?*', (route) => route.fulfill({ status: 204 }), { times: 1 })
  await yahoo.click()
  // Status 204 has no content, so the browser stays on the page with the button locked, as if it
  // were about to leave.
  await expect(yahoo).toBeDisabled()
  // Stands in for coming back with Back. The event has to unlock the button, or the next click
  // would wait until it times out.
  await page.evaluate(() => dispatchEvent(new Event('pageshow')))
  await yahoo.click()
  await page.getByRole('link', { name: 'Continue as a member' }).click()
  await expect(page).toHaveURL('/mydata')
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('whoever forgot their password asks for a link from the sign-in', async ({ page }) => {
  await page.goto('/tendrix')
  await page.getByText('I forgot my password').click()
  await expect(page).toHaveURL('/forgot')
  await page.getByPlaceholder('Email address').fill('nobody@sandbox.test')
  const send = page.getByRole('button', { name: 'Mail login link' })
  await send.click()
  await expect(page.getByRole('alert')).toContainText("We don't know that email address")
  await page.getByPlaceholder('Email address').fill('member@sandbox.test')
  await send.click()
  await expect(page.getByText("We've sent you a link to log in")).toBeVisible()
  // The refusal of the first address must not stay beside the success of the second.
  await expect(page.getByRole('alert')).toBeHidden()
  await expect(send).toBeHidden()
})
