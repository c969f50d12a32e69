/*
 * Drives the writing, sending and reposting of posts through a browser page and checks the outcome
 * on the page or through the API. A typical test signs in or opens a form as a visitor, fills the
 * last item form with describeItem, walks to the address step with goToLastStep and presses the
 * button that posts. Trouble is staged with route handlers that hold, fail or lose a request. They
 * have to be registered before the press that sends the request, and a held one goes on once its
 * gate is opened. Accounts, post numbers such as 177 and postcodes such as SB1 1AA are expected to
 * exist beforehand.
 */
import type { Page, Route } from '@playwright/test'
import type { App } from 'vue'
import type { Message } from '../src/records/message'
import { actAs, expect, signIn, signInThroughDialog, test } from './helpers/app'
import { button } from './helpers/buttons'
import { followLink } from './helpers/followLink'
import { installClock } from './helpers/clock'
import { crash, expireSignIn, gate, loseAnswer, pressAsSessionEnds } from './helpers/requests'
import { expectSaved } from './helpers/savedState'

const thanks = (page: Page) => page.getByRole('heading', { name: 'Thanks for trovaning!' })

/**
 * Fills the last form on the page, so after "Add another item" it writes to the new item and
 * leaves the earlier ones alone. Text already there is replaced, not extended.
 */
async function describeItem(page: Page, name: string) {
  await page.getByLabel('What is it?').last().fill(name)
  await page.getByLabel('Please give a few details:').last().fill('Any colour 🙂')
}

const choosePostcode = (page: Page, postcode: string) => page.getByPlaceholder('Type postcode').fill(postcode)

/**
 * Both steps have a button called Next. Waiting for the Community field in between makes sure that
 * the second press lands on the postcode step and not again on the item form. The postcode can be
 * left out for a member whose place is known already; visitors have to pass one.
 */
async function goToLastStep(page: Page, postcode?: string) {
  await button(page, 'Next').click()
  if (postcode) await choosePostcode(page, postcode)
  await expect(page.getByLabel('Community')).toBeVisible()
  await button(page, 'Next').click()
}

test('a member offers two items, which then wait for a moderator', async ({ page, openAs }) => {
  await signIn(page, 'member', '/give')
  await page.getByLabel('What is it?').fill('Standing lamp')
  // The name of a post that the member has open already brings up a notice. The test then
  // overwrites the name and goes on with a different item.
  await expect(page.getByText('You already have an open post')).toContainText('Standing lamp')
  await describeItem(page, 'Jam jars')
  await page.getByRole('button', { name: 'More' }).click()
  // The draft may be saved a moment after the press, so a fresh tab is opened again and again
  // until it shows the raised number. Each try closes its own tab, whether it succeeds or fails,
  // and leaves none behind for the next.
  await expect(async () => {
    const restarted = await page.context().newPage()
    await restarted.goto('/give')
    await expect(restarted.getByRole('spinbutton'))
      .toHaveText('2 available')
      .finally(() => restarted.close())
  }).toPass()

  // The photo is held back until the name has been emptied and a second uploader has opened.
  const upload = gate()
  await page.route('**/api/image', upload.hold)
  await button(page, 'Add photos').click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  await page.getByLabel('What is it?').fill('')
  await page.getByLabel('What is it?').fill('Jam jars')
  await button(page, 'Add another item').click()
  await describeItem(page, 'Rocking horse')
  await button(page, 'Add photos').last().click()
  // The photo of the first item is still held, so the step cannot be left yet, although both items
  // have their texts.
  await expect(button(page, 'Next')).toBeDisabled()
  upload.open()
  await goToLastStep(page)

  await page.getByLabel("What's your email address?").fill('moderator@sandbox.test')
  await button(page, 'Trovana it!').click()
  await expect(page.getByText('belongs to another account')).toBeVisible()
  // The capital letter is deliberate: the signed-in member's address has to be recognised in spite
  // of it, while the moderator's was refused just before.
  await page.getByLabel("What's your email address?").fill('Member@sandbox.test')
  await button(page, 'Trovana it!').dblclick()
  const justPosted = page.getByRole('region', { name: 'Just posted' })
  // A list given to toHaveText must match the articles one for one, so a double press that posted
  // twice would fail here. The s flag lets the pattern run across line breaks between the name,
  // the number and the text.
  await expect(justPosted.getByRole('article')).toHaveText([/Jam jars.*2 left.*colour 🙂/s, /Rocking horse/])
  await expect(justPosted).toContainText('Ashcombe')

  const moderator = await openAs('moderator', '/tendrix/messages/pending')
  const cards = moderator.getByRole('article')
  await expect(cards.filter({ hasText: 'Rocking horse' })).toHaveCount(1)
  // The upload finished after its item had been renamed and a second uploader opened; the picture
  // still has to end up with the jam jars.
  await expect(cards.filter({ hasText: 'Jam jars' }).locator('img[src*="/upload/"]')).toHaveCount(1)
})

test('a photo that could not be uploaded stays with its post, and is not there for the next', async ({
  page,
}) => {
  await signIn(page, 'member', '/give')
  await describeItem(page, 'Jam jars')
  // The upload fails, yet the picture has to stay in the form, even after leaving for another page
  // and coming back.
  await page.route('**/api/image', crash)
  await button(page, 'Add photos').click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  const photo = page.getByRole('img', { name: 'turned.jpg' })
  await expect(photo).toBeVisible()
  await followLink(page, '/about')
  await followLink(page, '/give')
  await expect(photo).toBeVisible()

  // As the browser's Forward does, past the button that would wait for the photo.
  await followLink(page, '/give/whereami')
  await expect(page.getByLabel('Community')).toBeVisible()
  await button(page, 'Next').click()
  await button(page, 'Trovana it!').click()
  await expect(page.getByRole('region', { name: 'Just posted' })).toBeVisible()
  await followLink(page, '/give')
  await expect(page.getByLabel('What is it?')).toHaveValue('')
  // The failed photo belonged to the post that has just gone out. An empty name alone would not
  // show that the uploader was emptied too.
  await expect(photo).toHaveCount(0)
})

test('a visitor whose address has an account is asked to log in after posting', async ({ page }) => {
  await page.goto('/give')
  await describeItem(page, 'Jam jars')
  await goToLastStep(page, 'SB1 1AA')
  await page.getByLabel("What's your email address?").fill('member@sandbox.test')
  await button(page, 'Trovana it!').click()
  await button(page, 'Log in to continue').click()
  const login = page.getByRole('dialog')
  await expect(login).toContainText('member@sandbox.test has an account already.')
  // The address typed while posting is carried over into the login, so that the visitor has to add
  // nothing but the password.
  await expect(login.getByLabel('Email address')).toHaveValue('member@sandbox.test')
  await login.getByRole('textbox', { name: 'password' }).fill('sandbox')
  await button(login, 'Log in to Trovana').click()
  await expect(page.getByRole('main')).toContainText('Jam jars')
  await expect(login).toBeHidden()
})

test('a visitor finds a community that takes a WANTED, and gets an account', async ({ page }) => {
  // Opening the last step directly, with no item written, leads back to the first one.
  await page.goto('/find/whoami')
  await expect(page).toHaveURL('/find')
  await describeItem(page, 'Step ladder')
  await button(page, 'Add photos').click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  // The wait starts before the press, because an answer that came sooner would be missed. Requests
  // without a body have null as post data, which the optional call turns into false.
  const turned = page.waitForResponse((answer) => !!answer.request().postData()?.includes('"rotate":90'))
  await button(page, 'Rotate left').click()
  expect(await (await turned).json()).toMatchObject({ ret: 0 })
  await button(page, 'Next').click()

  await choosePostcode(page, 'SB5 5EE')
  // This postcode leads to a closed community, so Next stays disabled until another one is chosen.
  // Community 6 can be chosen here but refuses the post when it is sent, which tests the second
  // way of being turned down.
  await expect(page.getByRole('alert')).toContainText(/Eastmoor.* is closed/)
  await expect(button(page, 'Next')).toBeDisabled()
  await page.getByLabel('Community').selectOption('6')
  await button(page, 'Next').click()
  await page.getByLabel("What's your email address?").fill('nina@example.test')
  await button(page, 'Trovana it!').click()
  await expect(page.getByText('You are not allowed to post on this community.')).toBeVisible()

  await page.getByRole('link', { name: 'Choose another community' }).click()
  await choosePostcode(page, 'SB9 9ZZ')
  await expect(page.getByText('there are no communities near there')).toBeVisible()
  await expect(button(page, 'Next')).toBeDisabled()
  await choosePostcode(page, 'SB1 1AA')
  await button(page, 'Next').click()
  await button(page, 'Trovana it!').click()

  const welcome = page.getByRole('dialog', { name: 'Welcome to Trovana!' })
  const password = await welcome.locator('.password').innerText()
  // The new password is shown once in the dialog. It must not leak into the address or the history
  // entry, where it would outlast the dialog.
  expect(await page.evaluate(() => location.href + JSON.stringify(history.state))).not.toContain(password)
  await button(page, 'Close and Continue').click()
  // After a reload the post is still listed, but the welcome with its password does not come back.
  await page.reload()
  await expect(page.getByRole('article')).toHaveText([/Step ladder/])
  await expect(welcome).toBeHidden()
})

/**
 * Posting shares its address with other message requests, so the body tells them apart. A request
 * without a body counts as not posting.
 */
const isPosting = (route: Route) => !!route.request().postData()?.includes('JoinAndPost')

/**
 * Sends the post while the given handler answers the posting request; other requests to that
 * address pass through. The handler is removed once the error is visible, so the caller's next
 * press reaches the server. The pattern has no query part, so reads such as /api/message?id=177
 * are not caught by it.
 */
async function submitTo(page: Page, address: string, answer: (route: Route) => Promise<void>) {
  await page.getByLabel("What's your email address?").fill(address)
  await page.route('**/api/message', (route) => (isPosting(route) ? answer(route) : route.continue()))
  await button(page, 'Trovana it!').click()
  await expect(page.getByText('Something went wrong.')).toBeVisible()
  await page.unroute('**/api/message')
}

test('somebody with large text on a low screen sees why their post was not sent', async ({ page }) => {
  await page.setViewportSize({ width: 844, height: 390 })
  await signIn(page, 'member', '/give')
  await page.evaluate(() => (document.documentElement.style.fontSize = '160%'))
  await describeItem(page, 'Jam jars')
  await goToLastStep(page)
  await submitTo(page, 'member@sandbox.test', crash)
  // Being visible is not enough here: with a window 390 pixels high and text at 160%, the message
  // could lie below the edge. The page has to bring it into view.
  await expect(page.getByText('Something went wrong.')).toBeInViewport()
  await page.getByLabel("What's your email address?").fill('moderator@sandbox.test')
  await button(page, 'Trovana it!').click()
  await expect(page.getByText('belongs to another account')).toBeInViewport()
})

test('a visitor posts two items where somebody else’s sign-in has expired', async ({ page }) => {
  // Just the first session request is answered as expired; later ones reach the server. The page
  // therefore drops to a visitor, which the Log in button confirms before anything is written.
  await page.route('**/api/session?*', expireSignIn, { times: 1 })
  await signIn(page, 'moderator', '/give')
  await expect(page.getByRole('button', { name: /^Log in/ })).toBeVisible()
  await describeItem(page, 'Bread bin')
  await button(page, 'Add another item').click()
  await describeItem(page, 'Kettle')
  await button(page, 'Next').click()
  await choosePostcode(page, 'SB1 1AA')
  await button(page, 'Next').click()
  await page.getByLabel("What's your email address?").fill('nina@example.test')
  await button(page, 'Trovana it!').click()
  await expect(page.getByRole('dialog').locator('.password')).toHaveText(/\w{6}/)
  await button(page, 'Close and Continue').click()
  const posts = page.getByRole('region', { name: 'Just posted' }).getByRole('article')
  await expect(posts).toHaveText([/Bread bin.*SB1/s, /Kettle.*SB1/s])
})

/** The member's posts whose names contain one of these, the latest first. */
async function postsNamed(page: Page, names: RegExp) {
  const { messages } = await actAs(page, 'member', 'GET', '/messages', { fromuser: 5, limit: 100 })
  // Returns the matched part instead of the whole subject, so a subject containing "Atlas" gives
  // "Atlas". Drafts and subjects without a match become an empty list, which flatMap drops.
  // Duplicates are kept, so a post sent twice shows up twice.
  return messages.flatMap(({ subject, isdraft }: Message) => (!isdraft && subject.match(names)?.[0]) || [])
}

test('what is written after a lost connection is posted as well', async ({ page }) => {
  await signIn(page, 'member', '/give')
  await describeItem(page, 'Bread bin')
  await goToLastStep(page)
  await submitTo(page, 'member@sandbox.test', async (route) => {
    // Reads of messages are cut off before the posting answer is lost, so the page cannot find out
    // afterwards whether the post arrived. This second handler outlives submitTo and stays until
    // it is removed further down.
    await page.route('**/api/message?*', (reading) => reading.abort())
    await loseAnswer(route)
  })
  await expect(page.getByText("Trying again won't post it twice")).toBeVisible()
  await expectSaved(page, 'Bread bin')

  const question = page.getByText("We couldn't check whether your last try was posted.")
  // Going back passes the earlier steps in reverse order, and the open question has to show on
  // both of them in place of a form that could be edited.
  for (const step of ['/give/whereami', '/give']) {
    await page.goBack()
    await expect(page).toHaveURL(step)
    await expect(question).toBeVisible()
  }
  await page.goto('/give')
  await expect(question).toBeVisible()
  await expect(page.getByLabel('What is it?')).toBeHidden()
  await page.unroute('**/api/message?*')
  // With reads working again, the check finds that the bread bin had arrived. The form is then
  // emptied for something new instead of sending the old item again.
  await button(page, 'Try again').click()
  await expect(page.getByText('1 item has been posted already')).toBeVisible()
  await expect(page.getByLabel('What is it?')).toBeEmpty()
  await describeItem(page, 'Rocking horse')
  await goToLastStep(page)
  await button(page, 'Trovana it!').click()
  await expect(thanks(page)).toBeVisible()
  // The list is the latest first, and comparing it whole also proves that the bread bin was posted
  // once, although its answer was lost.
  expect(await postsNamed(page, /Bread bin|Rocking horse/)).toEqual(['Rocking horse', 'Bread bin'])
})

test('a visitor who tries again after a lost answer has posted once, and is warned after a change', async ({
  page,
}) => {
  await page.goto('/give')
  await describeItem(page, 'Bread bin')
  await goToLastStep(page, 'SB1 1AA')
  await submitTo(page, 'member@sandbox.test', loseAnswer)
  await expect(page.getByText("Trying again won't post it twice")).toBeVisible()
  // A changed address makes the next try a different post, so the promise not to post twice no
  // longer holds and a warning takes its place. Restoring the first address makes the repeat
  // harmless, as the single match at the end shows.
  await page.getByLabel("What's your email address?").fill('nina@example.test')
  await expect(page.getByText('there may be two posts')).toBeVisible()
  await page.getByLabel("What's your email address?").fill('member@sandbox.test')
  await button(page, 'Trovana it!').click()
  await expect(thanks(page)).toBeVisible()
  expect(await postsNamed(page, /Bread bin/)).toHaveLength(1)
})

// Both ways of sending an existing post out again run through the same steps. The numbers are
// posts of the member that offer the respective button.
for (const [action, id] of [
  ['Repost', 177],
  ['Edit and Resend', 174],
] as const)
  test(`${action} asks for a sign-in that has ended, and then sends the post`, async ({ page }) => {
    await signIn(page, 'member', '/myposts')
    await button(page.locator(`#post-${id}`), action).click()
    await page.getByLabel('Please give a few details:').fill('Any colour')
    await goToLastStep(page)
    await pressAsSessionEnds(page, button(page, 'Trovana it!'))
    const login = page.getByRole('dialog').filter({ has: page.getByRole('textbox', { name: 'password' }) })
    // Closing the login must leave the post unsent but intact, and the next press has to ask for
    // the sign-in again.
    await button(login, 'Close').click()
    await expect(login).toBeHidden()
    await button(page, 'Trovana it!').click()
    await signInThroughDialog(page, 'member', '/give/whoami')
    // Signing in does not send the post by itself; it takes another press.
    await button(page, 'Trovana it!').click()
    await expect(thanks(page)).toBeVisible()
    // The new text is found under the old number, so the existing post was changed and not merely
    // copied.
    const { message } = await actAs(page, 'member', 'GET', '/message', { id })
    expect(message.textbody).toBe('Any colour')
  })

test('another address opens no account when the sign-in has ended', async ({ page }) => {
  const clock = await installClock(page)
  await signIn(page, 'member', '/give')
  await describeItem(page, 'Bread bin')
  await goToLastStep(page)
  // This address differs from the member's own. Once the session has ended, it could be mistaken
  // for that of a new visitor, for whom posting would open an account.
  await page.getByRole('textbox', { name: 'email address' }).fill('mine@example.test')
  // The page has asked who is signed in by then. Without an answer, it would take them for a visitor.
  await clock.skip(1000)
  await clock.skip(0)
  await pressAsSessionEnds(page, button(page, 'Trovana it!'))
  await signInThroughDialog(page, 'member', '/give/whoami')
  await button(page, 'Trovana it!').click()
  await expect(thanks(page)).toBeVisible()
  await expect(page.getByText('Bread bin').first()).toBeVisible()
})

test('a repost that is refused leaves the live post as it was', async ({ page }) => {
  // Read through the API before and after, so that the comparison covers the whole stored post and
  // not just what the page shows.
  const fetchPost = async () => (await actAs(page, 'member', 'GET', '/message', { id: 177 })).message
  const before = await fetchPost()
  await signIn(page, 'member', '/mypost/177/repost')
  await expect(page.getByLabel('What is it?')).toHaveValue('Set of encyclopaedias')
  await describeItem(page, 'Atlas')
  // Name, text, number and community now all differ from the live post. If any of them were stored
  // before the refusal, the comparison at the end would fail.
  await page.getByRole('button', { name: 'More' }).click()
  await button(page, 'Next').click()
  await choosePostcode(page, 'SB5 5EE')
  await page.getByLabel('Community').selectOption('6')
  await button(page, 'Next').click()
  await button(page, 'Trovana it!').click()
  await expect(page.getByText('You are not allowed to post on this community.')).toBeVisible()
  expect(await fetchPost()).toEqual(before)
})

test('a repost of a post that is deleted meanwhile goes out as a new one', async ({ page }) => {
  await signIn(page, 'member', '/mypost/177/repost')
  await expect(page.getByLabel('What is it?')).toHaveValue('Set of encyclopaedias')
  await describeItem(page, 'Atlas')
  await goToLastStep(page)
  // The post is deleted after the copy has been loaded and carried to the last step, so the page
  // still takes it for a repost when the button is pressed.
  await actAs(page, 'member', 'DELETE', '/message', { id: 177 })
  await button(page, 'Trovana it!').click()
  await expect(thanks(page)).toBeVisible()
  expect(await postsNamed(page, /Atlas|encyclopaedias/)).toEqual(['Atlas'])
})

test('a copy that was left as it was gives way to a new post, and a changed one says what it replaces', async ({
  page,
}) => {
  const name = page.getByLabel('What is it?')
  const notice = page.getByText('This will replace your post Set of encyclopaedias.')
  await signIn(page, 'member', '/mypost/177/repost')
  await expect(notice).toBeVisible()
  await expectSaved(page, 'encyclopaedias')
  // A reload keeps the copy, even unchanged. It is leaving for the page of a new post that
  // discards it.
  await page.reload()
  await expect(name).toHaveValue('Set of encyclopaedias')
  await followLink(page, '/about')
  await followLink(page, '/give')
  await expect(name).toHaveValue('')
  await expect(notice).toBeHidden()

  await followLink(page, '/mypost/176/repost')
  await expect(name).toHaveValue('Office chair')
  await followLink(page, '/mypost/177/repost')
  await expect(name).toHaveValue('Set of encyclopaedias')
  // From here on the copy holds something the member has typed, so it is kept when they leave and
  // return, and the notice says which post it would replace.
  await name.fill('Sofa bed')
  await followLink(page, '/about')
  await followLink(page, '/give')
  await expect(name).toHaveValue('Sofa bed')
  await button(page, 'Next').click()
  await expect(notice).toBeVisible()
  // The typed name is kept, while the details, which came from the old post, are cleared. The link
  // to that post goes as well: at the end both posts exist side by side.
  await button(page, 'Write a new post instead').click()
  await expect(name).toHaveValue('Sofa bed')
  await expect(page.getByLabel('Please give a few details:')).toHaveValue('')
  await describeItem(page, 'Sofa bed')
  await goToLastStep(page)
  await button(page, 'Trovana it!').click()
  await expect(thanks(page)).toBeVisible()
  expect(await postsNamed(page, /Sofa bed|encyclopaedias/)).toEqual(['Sofa bed', 'encyclopaedias'])
})

test('what is written in another tab while a post goes out stays there', async ({ page, context }) => {
  await signIn(page, 'member', '/give')
  await describeItem(page, 'Bread bin')
  await goToLastStep(page)
  // The second tab starts from the saved draft, so it must not be opened before the bread bin has
  // been stored.
  await expectSaved(page, 'Bread bin')
  const other = await context.newPage()
  await other.goto('/give')
  const posting = gate()
  // Just the posting request is held. The progress bar then shows that the post is on its way
  // before the other tab changes its text.
  await page.route('**/api/message', (route) => (isPosting(route) ? posting.hold(route) : route.continue()))
  await button(page, 'Trovana it!').click()
  await expect(page.getByRole('progressbar')).toBeVisible()
  await other.getByLabel('What is it?').fill('Bread bin and board')
  await expectSaved(other, 'Bread bin and board')
  posting.open()
  await expect(page.getByRole('region', { name: 'Just posted' })).toContainText('Bread bin')
  await expect(other.getByLabel('What is it?')).toHaveValue('Bread bin and board')
  const drafts = () =>
    other.evaluate(() => {
      // Vue keeps the app on the element it is mounted on, which gives access to the Pinia state
      // of the other tab. It is turned into a string inside the page so that the poll can search
      // it.
      const { __vue_app__: app } = document.querySelector('#app') as Element & { __vue_app__: App }
      return JSON.stringify(app.config.globalProperties.$pinia.state.value.compose)
    })
  // The other tab learns of the posting on its own. Pressing Next before that would test an
  // ordinary draft instead of one whose first version has gone out.
  await expect.poll(drafts).toContain('"state":"posted"')
  await button(other, 'Next').click()
  await expect(other.getByText('1 item has been posted already')).toBeVisible()
})

test('a repost goes on in its tab when a new post is begun in another', async ({ page, context }) => {
  await signIn(page, 'member', '/mypost/177/repost')
  await goToLastStep(page)
  await expectSaved(page, 'encyclopaedias')
  const other = await context.newPage()
  await other.goto('/give')
  // The new tab must neither take over the repost nor make the first tab forget which post it is
  // sending.
  await expect(other.getByLabel('What is it?')).toHaveValue('')
  await button(page, 'Trovana it!').click()
  await expect(page.getByRole('region', { name: 'Just posted' })).toContainText('Set of encyclopaedias')
})

test('a post that goes out again keeps what a volunteer has put right meanwhile', async ({ page }) => {
  const correct = (fields: object) => actAs(page, 'moderator', 'PATCH', '/message', { id: 177, ...fields })
  await signIn(page, 'member', '/mypost/177/repost')
  await page.getByLabel('Please give a few details:').fill('All but one volume')
  // These corrections arrive after the member's copy was loaded and touch fields the member has
  // left alone, so they can be kept without asking.
  await correct({ item: 'Encyclopaedias', location: 'SB1 2BB' })
  await goToLastStep(page)
  // Now both sides have changed the text. This conflict cannot be settled silently, so the page
  // has to ask.
  await correct({ textbody: 'Volume 3 is missing' })
  await button(page, 'Trovana it!').click()
  const question = page.getByRole('dialog', { name: 'Somebody else has changed this post' })
  await expect(question).toContainText('“Volume 3 is missing”')
  await button(question, 'Cancel').click()
  // Cancelling sends nothing and settles nothing: the next press has to bring up the same
  // question.
  await button(page, 'Trovana it!').click()
  await button(question, 'Confirm').click()
  await expect(thanks(page)).toBeVisible()
  const { message } = await actAs(page, 'member', 'GET', '/message', { id: 177 })
  // The result is merged field by field: name and place come from the moderator, the text from the
  // member who confirmed.
  expect(message).toMatchObject({
    item: { name: 'Encyclopaedias' },
    location: { name: 'SB1 2BB' },
    textbody: 'All but one volume',
  })
})

test('a double tap deletes only the last item, and the first can then be cleared', async ({ page }) => {
  await page.goto('/give')
  await describeItem(page, 'Jam jars')
  for (const name of ['Bread bin', 'Kettle']) {
    await button(page, 'Add another item').click()
    await describeItem(page, name)
  }
  // At the end of the page, the button is in the same place again once a form has gone.
  await page.evaluate(() => scrollTo({ top: document.body.scrollHeight, behavior: 'instant' }))
  // Of three items, a double press may remove one, leaving two. If the second tap counted as well,
  // the jam jars alone would remain.
  await button(page, 'Delete last item').dblclick()
  await expect(page.getByLabel('What is it?')).toHaveCount(2)
  await button(page, 'Delete last item').click()
  await expect(page.getByLabel('What is it?')).toHaveValue('Jam jars')
  await button(page, 'Clear form').click()
  await expect(page.getByLabel('What is it?')).toBeEmpty()
})

test('an address that is corrected while the old one is checked needs another press', async ({ page }) => {
  await signIn(page, 'member', '/give')
  await describeItem(page, 'Bread bin')
  await goToLastStep(page)
  const address = page.getByRole('textbox', { name: 'email address' })
  await address.fill('mine@example.test')
  const check = gate()
  await page.route(/api\/session/, check.hold)
  await button(page, 'Trovana it!').click()
  // The address changes while the check of the old one is held. When that check ends, its result
  // must not send the post under an address that was never checked.
  await address.fill('newcomer@sandbox.test')
  check.open()
  // Waits until the first press has run its course; otherwise the second one could fall into the
  // time when the button is still busy.
  await expect(page.locator('[aria-busy=true]')).toHaveCount(0)
  await button(page, 'Trovana it!').click()
  await expect(page.getByText(/belongs to/)).toBeVisible()
})

test('a post does not go to an earlier place while the postcode of a link is looked up', async ({ page }) => {
  await signIn(page, 'member', '/give')
  await describeItem(page, 'Bread bin')
  await button(page, 'Next').click()
  await expect(button(page, 'Next')).toBeEnabled()
  // An earlier place has to be stored first. Without it, Next would be disabled anyway and the
  // test would prove nothing.
  await expectSaved(page, 'SB1 1AA')
  const lookup = gate()
  await page.route('**/api/locations?*', lookup.hold)
  await page.goto('/give/whereami?postcode=SB1%202BB')
  await expect(page.getByPlaceholder('Type postcode')).toHaveValue('SB1 2BB')
  // The field already shows SB1 2BB, but its lookup is held while SB1 1AA is still saved. Going on
  // now would send the post to the earlier place.
  await expect(button(page, 'Next')).toBeDisabled()
  lookup.open()
  await expect(button(page, 'Next')).toBeEnabled()
})

test('who goes back while the address is checked finds no form that changes the post', async ({ page }) => {
  await signIn(page, 'member', '/give')
  await describeItem(page, 'Bread bin')
  await goToLastStep(page)
  await page.getByRole('textbox', { name: 'email address' }).fill('mine@example.test')
  const check = gate()
  await page.route(/api\/session/, check.hold)
  await button(page, 'Trovana it!').click()
  await page.goBack()
  await page.goBack()
  // The heading shows that the page has been drawn. Without this wait, a page that is still empty
  // would pass the check for a hidden form.
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  await expect(page.getByLabel('What is it?')).toBeHidden()
  check.open()
  await expect(page.getByText('1 item has been posted already')).toBeVisible()
})

test('a post that is still on its way when My Posts opens is reported there', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  await signIn(page, 'member', '/give')
  await describeItem(page, 'Bread bin')
  await goToLastStep(page)
  const posting = gate()
  await page.route('**/api/message', posting.hold)
  await button(page, 'Trovana it!').click()
  await expect(page.getByRole('progressbar')).toBeVisible()
  await page.getByRole('link', { name: /My Posts/ }).click()
  // My Posts has to be open before the answer is let through, so that the report appears on a page
  // other than the one that sent the post.
  await expect(page.getByRole('region', { name: 'Your OFFERs' })).toBeVisible()
  posting.open()
  await expect(page.getByRole('region', { name: 'Just posted' })).toContainText('Bread bin')
})
