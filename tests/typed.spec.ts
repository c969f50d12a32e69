/*
 * Checks that what people have typed, set or attached is there again after they move to other
 * pages and come back, and that a reload raises a question when it would lose something and none
 * when it would not. A table of fields drives one generated test for each role and path; the tests
 * after it take single cases that the table can't express. They move about with links and with the
 * browser's history, while page.goto and a reload load the document anew. Gates hold a request
 * wherever a test has to act while a save or an upload is still under way.
 */
import type { Page } from '@playwright/test'
import { actAs, expect, questions, signIn, signInThroughDialog, test, type SignIn } from './helpers/app'
import { installClock } from './helpers/clock'
import { followLink } from './helpers/followLink'
import { mayLeave } from './helpers/mayLeave'
import { crash, expireSignIn, gate } from './helpers/requests'
import { expectSaved } from './helpers/savedState'

/** The label or placeholder of a field, and the buttons and tabs that lead to it. */
type Place = [field: string, ...press: (string | RegExp)[]]

/** Where people write more than a word or two. A new dialog or form adds its line. */
const PLACES: Partial<Record<SignIn, Record<string, Place[]>>> = {
  moderator: {
    '/tendrix/messages/pending': [
      ['Text:', 'Edit'],
      ['Message:', 'Reject'],
    ],
    '/tendrix/members/approved/1': [
      ['Message:', 'Mail'],
      ['Enter a reason', 'More', 'Spammer'],
      ['Why have you added them?', 'Add'],
      ['Reason', 'Merge'],
    ],
    '/tendrix/members/notes': [['Line 1', 'Edit']],
    '/tendrix/chats/review': [
      ['Line 1', 'Add note'],
      ['Note', 'More', 'Add Mod Message'],
    ],
    '/tendrix/admins': [['Body of ADMIN:', /Swap day/]],
    '/tendrix/communityevents': [['What is it?', 'Edit']],
    '/tendrix/settings/1': [
      ['Tagline', 'Community'],
      ['Enter new name', 'Standard Messages'],
    ],
  },
  support: {
    '/tendrix/support': [
      ['Text version', 'Contact Group'],
      ['Core Group Area', 'Add Group'],
    ],
    '/tendrix/support/14': [['Line 1', 'Add note']],
  },
  admin: { '/tendrix/giftaid': [['Home address'], ['CSV of donations']] },
  member: {
    '/chats/1': [['Chat message'], ["What's wrong?", 'Report'], ['Directions', 'Address']],
    '/message/144': [['Your reply:'], ['Your comments', 'Report this post']],
    '/browse': [['Your reply:', 'See details and reply']],
    '/myposts': [
      ['Please give a few details:', 'Edit'],
      ['It went well/badly because:', 'Withdraw'],
    ],
    '/settings': [['Your name'], ['About you', 'Edit']],
    '/profile/9': [['Explain what happened here...', /thumbs down/]],
    '/chitchat': [["What's going on in your world?"], ['Comment'], ['Your post', 'Edit']],
    '/stories': [['Ok, now tell us why you trovana!', 'Tell us your story!']],
    '/communityevents/1': [['What is it?', 'Add an event']],
    '/noticeboards/1': [['Comments']],
    '/noticeboards': [['Anything else we need to know?', 'I put up a poster!']],
    '/giftaid': [['Your home address']],
  },
}

const WIDE = { width: 1100, height: 800 }
const TEXT = 'Half a thought'

/**
 * Brings up the login dialog if the page has not done so by itself, and signs in there. Afterwards
 * it takes away the handler for the app's questions, because from then on the test opens such a
 * dialog on purpose and the handler would interfere.
 */
async function signInAgain(page: Page, who: SignIn, path: string) {
  const password = page.getByRole('dialog').getByRole('textbox', { name: 'password' })
  const button = page.getByRole('button', { name: 'Log in or Register' })
  // Visitors may read some pages, which only have the button.
  await expect(async () => {
    // The dialog may open by itself between the look and the click, and then cover the button. The
    // short timeout ends such a click after a second, and the next round finds the password field.
    if (!(await password.isVisible())) await button.click({ timeout: 1000 })
    await expect(password).toBeVisible({ timeout: 1000 })
  }).toPass()
  await signInThroughDialog(page, who, path)
  // One of them is also opened here, to type in.
  await page.removeLocatorHandler(questions(page))
}

// Object.entries gives its keys as plain strings, so the cast brings back the role that signIn
// needs. The places of one path share a test, which means that their texts have to be kept side by
// side.
for (const [who, pages] of Object.entries(PLACES) as [SignIn, Record<string, Place[]>][]) {
  for (const [path, places] of Object.entries(pages)) {
    test(`what a ${who} has typed on ${path} stays until it is sent`, async ({ page }) => {
      const dialog = page.getByRole('dialog')

      // Returns the field of a place, pressing what leads to it if it is not on show. For 'Enter a
      // reason' that is More and then Spammer. It may be called again for a place that is open
      // already, and it closes a dialog left by the place before.
      async function open([field, ...names]: Place) {
        // An open dialog covers the controls of the page. It has to be gone from the document, not
        // just on its way out, before the next control is pressed.
        if (await dialog.isVisible()) {
          await dialog.getByRole('button', { name: 'Close', exact: true }).first().click()
          await expect(dialog).toHaveCount(0)
        }
        const exact = true
        const box = page.getByLabel(field, { exact }).or(page.getByPlaceholder(field, { exact })).first()
        const controls = names.map((name) =>
          page.getByRole('button', { name, exact }).or(page.getByRole('tab', { name, exact })).first(),
        )
        // What is open already would close.
        const last = controls.at(-1)
        // Pressing Edit again could close the form that holds the field, so a field on show is
        // taken as it is.
        if (await box.isVisible()) return box
        // If More has already unfolded its menu, Spammer is visible and is pressed alone, since
        // another press on More would fold the menu up. A place without buttons has no last
        // control and an empty list, so nothing is pressed.
        for (const control of last && (await last.isVisible()) ? [last] : controls) await control.click()
        return box
      }
      // Goes through the places in order and expects the text in each. The name of the step tells
      // in the report after which journey a text was lost. At the end the last place is still
      // open, which the check of the dialog further down builds on.
      const expectTexts = (after: string) =>
        test.step(after, async () => {
          for (const place of places) {
            const box = await open(place)
            await expect(box).toHaveValue(TEXT)
            // Its dialog may still be opening.
            await expect(box).toBeVisible()
          }
        })

      // Starting on another page puts an entry before the tested one in the history, and the
      // tested page is reached by a link as in normal use.
      await signIn(page, who, '/about')
      await followLink(page, path)
      // Opening the next place closes the dialog of the one before, so the earlier texts must
      // already outlast that.
      for (const place of places) await (await open(place)).fill(TEXT)

      // When the last field was in a dialog, Back has to take that dialog away before the test
      // moves on.
      if (await dialog.isVisible()) {
        await page.goBack()
        await expect(dialog).toHaveCount(0)
      }
      await followLink(page, '/about')
      // Meets one session request with an expired sign-in and lets later ones through, so that
      // signing in again can succeed. It has to be in place before Back brings the page up again.
      await page.route('**/api/session?*', expireSignIn, { times: 1 })
      await page.goBack()
      await signInAgain(page, who, path)
      await expectTexts('Back, and an expired sign-in')

      // Depends on the last place of the path: true if its field is in a dialog. Back from the
      // maintenance page must then show the dialog again, and otherwise must not show one.
      const isInDialog = await dialog.isVisible()
      await followLink(page, '/maintenance')
      await expect(dialog).toBeHidden()
      // Changed while the other page is on show, so that the tested page comes back at a width it
      // did not have when the text was typed.
      await page.setViewportSize(WIDE)
      await page.goBack()
      await expect(dialog).toBeVisible({ visible: isInDialog })
      await expectTexts('maintenance, and a tablet that was turned')

      await followLink(page, '/about')
      await expect(dialog).toHaveCount(0)
      // A link, unlike Back, is not expected to bring an open dialog along. The texts still have
      // to be there once their places are opened again.
      await followLink(page, path)
      await expectTexts('a link')
    })
  }
}

test('a reply stays when its dialog is closed before it has faded in', async ({ page }) => {
  await signIn(page, 'member', '/browse')
  await page.evaluate(() => {
    // Stretches the fade to five seconds, so that Escape surely falls into it. Filling does not
    // wait for the end, because Playwright counts an element with little or no opacity as visible.
    const slowly = new CSSStyleSheet()
    slowly.replaceSync('.modal.show { transition: opacity 5s !important }')
    document.adoptedStyleSheets.push(slowly)
  })
  const open = page.getByRole('button', { name: 'See details and reply' }).first()
  const reply = page.getByLabel('Your reply:')
  await open.click()
  await reply.fill(TEXT)
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await open.click()
  await expect(reply).toHaveValue(TEXT)
})

test('a comment outlasts another thread and many other pages', async ({ page }) => {
  await signIn(page, 'member', '/chitchat/2')
  const comment = page.getByRole('textbox', { name: 'Comment' })
  await comment.fill(TEXT)
  const others = ['/chitchat/103', '/about', '/help', '/terms', '/privacy']
  for (const path of others) await followLink(page, path)
  // The slash at the end makes this another spelling of the same address, and the comment must be
  // found under both.
  await followLink(page, '/chitchat/2/')
  await expect(comment).toHaveValue(TEXT)

  // The history now holds the thread, the five other pages and the thread again. Five steps back
  // from the seventh entry lead to the second, which is /chitchat/103, and its own field must be
  // empty.
  await page.evaluate((steps) => history.go(-steps), others.length)
  await expect(page).toHaveURL('/chitchat/103')
  await expect(comment).toHaveValue('')
  await page.goBack()
  await expect(comment).toHaveValue(TEXT)
})

// A tab's first entry in the history looks like one whose address was corrected.
test('a comment outlasts Back to the first page of a tab', async ({ page }) => {
  await signIn(page, 'member', '/chitchat')
  await followLink(page, '/chitchat/2')
  const comment = page.getByRole('textbox', { name: 'Comment' })
  await comment.fill(TEXT)
  await page.goBack()
  await expect(page.getByRole('textbox', { name: 'Chat to nearby trovanars!' })).toBeVisible()
  await page.goForward()
  await expect(comment).toHaveValue(TEXT)
})

test('a photo goes out after Back to the first page of a tab', async ({ page }) => {
  await signIn(page, 'member', '/chats')
  await followLink(page, '/chats/1')
  const answer = gate()
  await page.route('**/api/image', answer.hold)
  await page.getByTitle('Photo').click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  // Going back before the upload has begun would test something else. The answer is still held
  // here, so the chat is left with its photo on the way.
  await page.waitForRequest('**/api/image')
  await page.goBack()
  // Listens before the gate opens, since the message may follow the answer at once and would then
  // be missed.
  const message = page.waitForRequest((request) => !!request.postData()?.includes('imageid'))
  answer.open()
  await message
})

test('a link opens a page anew although a text was left in a dialog of the header', async ({ page }) => {
  await signIn(page, 'member', '/help')
  await page.getByRole('button', { name: 'Notifications' }).click()
  await page.getByRole('button', { name: 'Tell us about yourself!' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('About you').fill(TEXT)
  await dialog.getByRole('button', { name: 'Close' }).click()
  // The chosen tab serves as a mark of the old page. If Giving is selected again at the end, the
  // page was built anew and the text left in the header's dialog did not cause the old one to be
  // kept.
  await page.getByRole('tab', { name: 'Finding' }).click()
  await followLink(page, '/about')
  await followLink(page, '/help')
  await expect(page.getByRole('tab', { name: 'Giving' })).toHaveAttribute('aria-selected', 'true')
})

test('a field that was emptied is still empty after other pages', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  const text = page.getByLabel('Text:')
  // Waits until the post's own text is in the field, so that emptying it is a real change. The
  // empty value must later be kept as typed, not taken for a field that nobody touched.
  await expect(text).not.toHaveValue('')
  await text.fill('')
  await followLink(page, '/about')
  await followLink(page, '/tendrix/messages/pending')
  await expect(text).toHaveValue('')
})

test('pressing the entry of the page on show asks before it reloads what was typed', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  const subject = page.getByLabel('Item')
  const question = page.getByRole('dialog', { name: 'Discard your changes?' })
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  await subject.fill(TEXT)
  // In the first round the edited card is on the page itself. In the second the page on show is
  // another, and the question must still come, as a reload would also lose the text that waits on
  // the first.
  for (const path of ['/tendrix/messages/pending', '/tendrix/members/notes']) {
    await followLink(page, path)
    await page.locator(`nav a[href="${path}"]`).click()
    await question.getByRole('button', { name: 'Cancel' }).click()
    await expect(question).toHaveCount(0)
  }
  await followLink(page, '/tendrix/messages/pending')
  await expect(subject).toHaveValue(TEXT)
  // Discard is the counterpart of Cancel above: the reload goes ahead, the form is closed and the
  // card offers Edit again.
  await page.locator('nav a[href="/tendrix/messages/pending"]').click()
  await question.getByRole('button', { name: 'Discard' }).click()
  await expect(subject).toHaveCount(0)
  await expect(page.getByRole('button', { name: 'Edit', exact: true }).first()).toBeVisible()
})

test("a reload asks nothing about a visitor's post, which the device keeps", async ({ page }) => {
  await page.goto('/give')
  await page.getByLabel('What is it?').fill('Kettle')
  await page.getByLabel('Please give a few details:').fill(TEXT)
  await expectSaved(page, TEXT)
  expect(await mayLeave(page)).toBe(true)
  await page.getByRole('button', { name: 'Next' }).click()
  await expect(page).toHaveURL('/give/whereami')
  expect(await mayLeave(page)).toBe(true)
})

test('a reload asks nothing about dates, nor about a post, which the device keeps', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  await signIn(page, 'moderator', '/tendrix')
  await page.getByLabel('Show info from:').selectOption('Specific dates')
  await page.getByLabel('From:', { exact: true }).fill('2026-01-01')
  // Resolves once the page has really loaded anew. If the app asked a question instead, no load
  // would come and the test would time out. The wait starts before the click, or a quick load
  // could be missed.
  const press = async (path: string) => {
    const loaded = page.waitForEvent('load')
    await page.locator(`nav a[href="${path}"]`).first().click()
    await loaded
  }
  await press('/tendrix')
  await page.goto('/give')
  const item = page.getByLabel('What is it?')
  await item.fill(TEXT)
  await expectSaved(page, TEXT)
  await press('/give')
  await expect(item).toHaveValue(TEXT)
})

test('a reload asks nothing about a letter that was sent from another page, nor about a look-up', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  const letter = page.getByRole('dialog').getByLabel('Message:')
  const reject = page.getByRole('button', { name: 'Reject', exact: true })
  await page.locator('#post-101').locator(reject).click()
  await letter.fill(TEXT)
  // Another page shows the same post, and the letter must be there too. It is sent from here,
  // after which the copy typed on the first page must no longer count as unsaved.
  await followLink(page, '/tendrix/message/101')
  await reject.click()
  await expect(letter).toHaveValue(TEXT)
  await page.getByRole('button', { name: 'Send and Reject' }).click()
  await expect(letter).toHaveCount(0)

  await followLink(page, '/tendrix/map/1')
  // A postcode typed to look something up is no work to lose, so the reload at the end has to go
  // through without a question.
  await page.getByRole('combobox', { name: 'Postcode' }).fill('SB1 1AA')
  await followLink(page, '/tendrix/members/notes')
  const loaded = page.waitForEvent('load')
  await page.locator('nav a[href="/tendrix/members/notes"]').click()
  await loaded
})

test('a name that was saved and then changed back stays', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/settings')
  const name = page.getByRole('textbox', { name: 'Your visible name' })
  const before = await name.inputValue()
  await name.fill(TEXT)
  await name.press('Enter')
  const save = page.getByRole('button', { name: 'Save Your visible name' })
  await expect(save.getByRole('img', { name: 'Saved' })).toBeVisible()
  // The field holds its first value again, but the saved name is now the other text. Comparing
  // with the value from before the save would call this unchanged and lose it.
  await name.fill(before)
  await followLink(page, '/about')
  await followLink(page, '/tendrix/settings')
  await expect(name).toHaveValue(before)
})

test('a half-written note is there again on another page, and only about the same person', async ({
  page,
}) => {
  const note = page.getByRole('dialog').getByLabel('Line 1', { exact: true })
  // Follows the link, presses the named buttons in turn and gives back the field of the note. The
  // locator is looked up anew at each use, so one serves for the notes on different pages.
  async function openNote(path: string, ...press: string[]) {
    await followLink(page, path)
    for (const name of press) await page.getByRole('button', { name, exact: true }).first().click()
    return note
  }
  await signIn(page, 'moderator', '/about')
  // The number of this membership is that of Wendy Marsh.
  await (await openNote('/tendrix/members/approved/search/1/17', 'More', 'Add note')).fill('Always late')
  // Two notes are now waiting, one under membership 17 and one under 9. If they were kept by that
  // number alone, 'Always late' would turn up for Wendy Marsh, whose field must be empty.
  await (await openNote('/tendrix/members/approved/search/1/9', 'More', 'Add note')).fill(TEXT)
  const onPost = ['Show actions', 'Add note']
  await expect(await openNote('/tendrix/message/102', 'Wendy Marsh', ...onPost)).toHaveValue('')
  await expect(await openNote('/tendrix/message/101', 'Priya Nair', ...onPost)).toHaveValue(TEXT)
})

test('a photo for a new thread outlasts other pages without any text', async ({ page }) => {
  await signIn(page, 'member', '/chitchat')
  await page.getByRole('button', { name: 'Add photo' }).click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  const photo = page.getByRole('img', { name: 'Your photo' })
  await expect(photo).toBeVisible()
  await followLink(page, '/about')
  await expect(photo).toBeHidden()
  await followLink(page, '/chitchat')
  await expect(photo).toBeVisible()
})

test('a new photo without a text stays on the card of a post', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  await page.getByRole('button', { name: 'Add photo' }).click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  // Picks out the new photo by its address, so that a picture the post already had does not
  // satisfy the check.
  const photo = page.locator('.editor img[src*=upload]')
  await expect(photo).toBeVisible()
  await followLink(page, '/about')
  await followLink(page, '/tendrix/messages/pending')
  await expect(photo).toBeVisible()
})

test('a photo that could not be uploaded stays in its chat, and in no other', async ({ page }) => {
  await signIn(page, 'member', '/chats/1')
  // The upload fails, so the chat has just the chosen file to show, and the picture is found by
  // the name of that file.
  await page.route('**/api/image', crash)
  await page.getByTitle('Photo').click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  const photo = page.getByRole('img', { name: 'turned.jpg' })
  await expect(photo).toBeVisible()
  await followLink(page, '/chats/3')
  await expect(photo).toBeHidden()
  await followLink(page, '/chats/1')
  await expect(photo).toBeVisible()
})

test('a photo from the camera stays in a dialog without any text', async ({ page }) => {
  await signIn(page, 'member', '/stories')
  const dialog = page.getByRole('dialog')
  const tell = page.getByRole('button', { name: 'Tell us your story!' })
  await tell.click()
  await dialog.getByRole('button', { name: 'Add a photo' }).click()
  // The button opens the browser's file chooser, and the wait for it has to begin before the
  // press.
  const camera = page.waitForEvent('filechooser')
  await dialog.getByRole('button', { name: 'Take Photo' }).click()
  await (await camera).setFiles('tests/pictures/turned.jpg')
  const photo = dialog.getByRole('img', { name: 'The photo' })
  await expect(photo).toBeVisible()
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(dialog).toHaveCount(0)
  await tell.click()
  await expect(photo).toBeVisible()
})

test('a time for a hand-over that was not sent comes back only for the same member', async ({ page }) => {
  await signIn(page, 'member', '/myposts')
  await page.getByRole('button', { name: /Standing lamp/ }).click()
  const dialog = page.getByRole('dialog')
  // Opens the dialog from the reply of one member and makes sure that this member is the one
  // selected. The options of a closed list do not count as visible, so the check asks whether the
  // option is attached.
  async function promiseTo(name: string) {
    const reply = page.locator('#post-171').getByRole('listitem').filter({ hasText: name })
    await reply.getByRole('button', { name: 'Promise', exact: true }).click()
    await expect(dialog.getByRole('option', { name, selected: true })).toBeAttached()
  }
  const time = dialog.getByLabel('at:')
  const cancel = dialog.getByRole('button', { name: 'Cancel', exact: true })

  await promiseTo('Dana Crook')
  await time.fill('18:15')
  await cancel.click()
  await promiseTo('Priya Nair')
  await expect(time).not.toHaveValue('18:15')
  await cancel.click()
  await promiseTo('Dana Crook')
  await expect(time).toHaveValue('18:15')
})

test('a visitor who closes the registration finds their name and address there again', async ({ page }) => {
  await page.goto('/about')
  const register = page.getByRole('button', { name: 'Log in or Register' })
  const dialog = page.getByRole('dialog')
  await register.click()
  await dialog.getByLabel('First name').fill('Nia')
  await dialog.getByLabel('Email address').fill('nia@sandbox.test')
  await dialog.getByRole('button', { name: 'Close', exact: true }).click()
  await expect(dialog).toHaveCount(0)
  await register.click()
  await expect(dialog.getByLabel('First name')).toHaveValue('Nia')
  await expect(dialog.getByLabel('Email address')).toHaveValue('nia@sandbox.test')
})

test('a half-typed address stays when another has become the main one meanwhile', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  const email = page.getByLabel('Your email address:')
  await expect(email).toHaveValue('member@sandbox.test')
  await email.fill('mel@')
  // Sent under another sign-in, so the open page does not make this change itself and first learns
  // of it when the settings are shown again.
  const other = { id: 5, action: 'AddEmail', email: 'other@sandbox.test', primary: true }
  await actAs(page, 'support', 'POST', '/user', other)
  await followLink(page, '/about')
  await followLink(page, '/settings')
  // This button shows that the new main address has arrived. Without the wait, the half-typed text
  // could be checked against the old state and prove nothing.
  await expect(page.getByRole('button', { name: 'Remove member@sandbox.test' })).toBeVisible()
  await expect(email).toHaveValue('mel@')
})

test('numbers that were set with buttons stay in a dialog without any text', async ({ page }) => {
  await signIn(page, 'member', '/myposts')
  const dialog = page.getByRole('dialog')
  const taken = page.locator('#post-172').getByRole('button', { name: /TAKEN/ })
  const count = dialog.getByRole('spinbutton').first()
  await taken.click()
  await expect(count).toHaveText('2 taken')
  // One press takes the count from 2 to 3. Cancel must keep the 3, although no field was typed in.
  await dialog.getByRole('button', { name: 'More' }).first().click()
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(dialog).toHaveCount(0)
  await taken.click()
  await expect(count).toHaveText('3 taken')
})

test('an introduction that was begun when the app asked for one goes on in the settings', async ({
  page,
}) => {
  const clock = await installClock(page)
  await signIn(page, 'member', '/browse')
  // Moves the page's clock on by 200 days, which makes the app ask for an introduction by itself.
  // The clock is installed before the sign-in, so that the app starts out with it.
  await clock.skip(200 * 24 * 60 * 60 * 1000)
  const text = page.getByRole('dialog').getByLabel('About you')
  await text.fill(TEXT)
  await followLink(page, '/settings')
  await expect(text).toHaveCount(0)
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await expect(text).toHaveValue(TEXT)
})

test('the browser asks before a reload that would end a change or lose a text, but not before a mail', async ({
  page,
}) => {
  await signIn(page, 'member', '/settings')
  const questions: string[] = []
  // Once there is a listener, it has to answer the question itself or the page would hang.
  // Dismissing means staying, so the page and its text are still there after a question.
  page.on('dialog', (question) => {
    questions.push(question.type())
    return question.dismiss()
  })
  // Started from within the page, because page.reload would wait for a load that does not come
  // when the question is dismissed.
  const reload = () => page.evaluate(() => location.reload())

  const mails = page.getByRole('switch', { name: 'Mail me Chat messages' })
  const slow = gate()
  await page.route('**/api/session', slow.hold)
  await mails.press('Space')
  await reload()
  await expect.poll(() => questions.length).toBe(1)
  slow.open()
  await expect(page.getByRole('img', { name: 'Saved' })).toBeVisible()
  await Promise.all([page.waitForEvent('load'), reload()])

  await followLink(page, '/message/144')
  await page.getByLabel('Your reply:').fill(TEXT)
  await followLink(page, '/councils')
  // Following a mail address can look to the page like leaving it, though the document stays. The
  // count must therefore still be 1 afterwards, with the unsent reply still waiting.
  await page.getByRole('link', { name: /@/ }).first().click()
  await page.goBack()
  expect(questions).toHaveLength(1)
  await reload()
  await expect.poll(() => questions.length).toBe(2)
  await expect(page.getByLabel('Your reply:')).toHaveValue(TEXT)
})

test('a reload asks about directions until those of each address are saved', async ({ page }) => {
  await signIn(page, 'member', '/settings')
  await page.getByRole('button', { name: 'Open Address Book' }).click()
  const dialog = page.getByRole('dialog')
  const address = dialog.getByRole('combobox', { name: 'Address', exact: true })
  const save = dialog.getByRole('button', { name: 'Save' })
  // Ends on address 1 with texts for both. Saving then settles that one alone, so the directions
  // of address 2 must still cause a question.
  for (const id of ['2', '1']) {
    await address.selectOption(id)
    await dialog.getByLabel('Directions').fill(TEXT)
  }
  await save.click()
  await expect(save).toHaveAttribute('aria-busy', 'false')
  expect(await mayLeave(page)).toBe(false)

  await address.selectOption('2')
  const slow = gate()
  await page.route('**/api/address', slow.hold, { times: 1 })
  await save.click()
  // Address 1 is on show when the answer for address 2 arrives. The save has to be credited to the
  // address it was sent for, even with the dialog closed, before a reload may go without a
  // question.
  await address.selectOption('1')
  await dialog.getByRole('button', { name: 'Close' }).last().click()
  slow.open()
  await expect.poll(() => mayLeave(page)).toBe(true)
  await expect(dialog).toHaveCount(0)
})

test('a reload asks nothing about a name that was saved only after its page was left', async ({ page }) => {
  await signIn(page, 'member', '/browse')
  await followLink(page, '/settings')
  const slow = gate()
  await page.route('**/api/session', slow.hold)
  await page.getByPlaceholder('Your name').fill(TEXT)
  await page.getByRole('button', { name: 'Save your name' }).click()
  // The page is left with the save still under way, so a reload must ask at first. The poll then
  // gives the answer time to arrive and lift the question, though the field is no longer on show.
  await page.goBack()
  expect(await mayLeave(page)).toBe(false)
  slow.open()
  await expect.poll(() => mayLeave(page)).toBe(true)
})
