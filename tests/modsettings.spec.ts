/*
 * Covers the moderators' settings page with its personal, community and standard-message tabs:
 * what is saved, what can only be read, and what becomes of text that isn't saved yet. Small
 * helpers find a field by its label and wait for the answer to a save. The tests make changes
 * through the page and then compare what it shows or what the API returns for community 1. Where a
 * colleague takes part, actAs sends their change while the page still shows the old state.
 * Descriptions are tried with markup that would set a flag, lead away or cover the page if it took
 * effect.
 */
import type { Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { followLink } from './helpers/followLink'
import { gate, loseAnswer } from './helpers/requests'

const card = (page: Page, title: string) =>
  page.locator('section').filter({ has: page.getByRole('heading', { name: title }) })

// The form of another record stays, but hidden, while it is saved.
const field = (page: Page, label: string) => page.getByLabel(label, { exact: true }).filter({ visible: true })

/**
 * Fills and presses, but doesn't wait for the server. Where the next step needs the stored value,
 * the call goes inside saving.
 */
async function saveField(page: Page, label: string, text: string) {
  await field(page, label).fill(text)
  await page.getByRole('button', { name: `Save ${label}` }).click()
}

/**
 * Leaves out GET, because a read of the same path would otherwise pass for the answer to a save.
 */
const saveOf = (page: Page, path: string) =>
  page.waitForResponse(
    (answer) => answer.url().includes(`/api${path}`) && answer.request().method() !== 'GET',
  )

/**
 * Both run together, so the wait is set up before the action has been carried out. Awaiting the
 * action first could miss a fast answer, and the wait would run out.
 */
async function saving(page: Page, path: string, action: () => Promise<unknown>) {
  await Promise.all([saveOf(page, path), action()])
}

/**
 * page.request sends the page's cookies but goes around its routes and scripts, so this shows what
 * the server has stored and not what the page believes.
 */
const ashcombe = async (page: Page) => (await (await page.request.get('/api/group?id=1')).json()).group

/**
 * Without a panel the sections stay as they are, which suits callers that need none or expect
 * theirs to be open already.
 */
async function openConfig(page: Page, name: string, panel?: string) {
  await page.getByRole('tab', { name: 'Standard Messages' }).click()
  await field(page, 'Configuration').selectOption({ label: name })
  if (panel) await page.getByRole('button', { name: panel }).click()
}

test('a moderator changes their name and mail delay, without downloading what other tabs need', async ({
  page,
}) => {
  const scripts: string[] = []
  page.on('request', (request) => scripts.push(request.url()))
  await signIn(page, 'moderator', '/tendrix/settings')

  // A name of one space counts as empty, so it can't be saved.
  await field(page, 'Your visible name').fill(' ')
  await expect(page.getByRole('button', { name: 'Save Your visible name' })).toBeDisabled()
  await saving(page, '/session', () => saveField(page, 'Your visible name', 'Wenna'))
  // This choice is stored without pressing a Save button. The Saved mark is the sign that the
  // reload below may come.
  await field(page, 'Moderation Notifications (Active)').selectOption({ label: 'Never' })
  await expect(card(page, 'Your preferences').getByLabel('Saved')).toBeVisible()

  await page.reload()
  await expect(field(page, 'Your visible name')).toHaveValue('Wenna')
  await expect(field(page, 'Moderation Notifications (Active)')).toHaveValue('-1')
  await saveField(page, 'Your email address', 'wenna@sandbox.test')
  await expect(page.getByRole('dialog', { name: 'Please check your mailbox' })).toBeVisible()
  // The list holds every address requested since before the sign-in, so a script that was loaded
  // early and never used would be found too.
  expect(scripts.filter((url) => /createEditor|leaflet|VisibleAreaEditor|Draggable/.test(url))).toEqual([])
})

test('an owner changes the settings of a community, and can only read those of another', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/settings/1')
  // Kept for the comparison after the changes, which has to find the other settings as they were.
  const before = await ashcombe(page)

  await saving(page, '/memberships', () =>
    card(page, 'Your settings').getByText('Active', { exact: true }).click(),
  )
  await saveField(page, 'Tagline', 'Pass it on')
  await saveField(page, 'Your word for OFFER', 'FREE')
  await saveField(page, 'OFFER duplicate period', '28')
  await field(page, 'Region').selectOption({ label: 'Midlands East' })

  await page.getByRole('button', { name: 'Upload photo' }).click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  await expect(card(page, 'How it looks').getByAltText('Profile picture')).toHaveAttribute('src', /upload/)

  const broken = page.getByRole('listitem').filter({ hasText: 'This link has stopped working' })
  await broken.getByRole('button', { name: 'Unlink' }).click()
  await expect(broken).toBeHidden()

  await card(page, 'Post visibility').getByText('Hide map').click()
  await page.getByRole('slider').fill('5000')
  await saving(page, '/group', () => page.getByRole('button', { name: 'Save Post visibility' }).click())

  const after = await ashcombe(page)
  // The region is chosen as 'Midlands East' but stored as 'East Midlands'. After the Unlink only
  // the entry with uid 1 may be left.
  expect(after).toMatchObject({ tagline: 'Pass it on', region: 'East Midlands', facebook: [{ uid: 1 }] })
  // toEqual allows no other difference: a new word for OFFER must leave 'SEEKING' and the other
  // periods alone, and the '28' that was typed has to arrive as a number.
  expect(after.settings).toEqual({
    ...before.settings,
    keywords: { offer: 'FREE', wanted: 'SEEKING' },
    duplicates: { ...before.settings.duplicates, offer: 28 },
  })
  expect(after.postvisibility).toMatch(/^POLYGON/)
  expect(after.postvisibility).not.toBe(before.postvisibility)
  await expect(card(page, 'Short links').getByRole('link')).toHaveText([/ashcombe/, /ashfair/])

  const active = page.getByRole('switch', { name: 'actively moderating' })
  await field(page, 'Community').and(page.locator('select')).selectOption({ label: 'Birchley Trovana' })
  await expect(page.getByText('Only owners of Birchley')).toBeVisible()
  await expect(active).toBeChecked()
  await expect(field(page, 'Your word for OFFER')).toHaveValue('')
  await expect(card(page, 'Short links').getByRole('listitem')).toHaveText([/birchley.*1 click\s*$/])
  await card(page, 'Post visibility').getByText('Hide map').click()
  await expect(page.getByRole('slider')).toHaveValue('0')
  const changes = page.getByRole('button', { name: /^(Save|Upload|Edit|Unlink)/ })
  // Buttons for changes may be there but disabled; what must not exist is an enabled one.
  await expect(changes.and(page.locator(':enabled'))).toHaveCount(0)
  await expect(field(page, 'Region')).toBeDisabled()

  await page.reload()
  await expect(active).not.toBeChecked()
})

test('nothing in a description runs, and editing keeps its pictures', async ({ page }) => {
  const picture = '<img src="https://pictures.sandbox.test/hall.png">'
  // Both the failing picture and the script would set a flag on the top window. The editor keeps
  // its text in a frame, and a flag on the frame's own window would escape the check at the end.
  const attack = `<img src="/none.png" onerror="top.hacked = true"><script>top.hacked = true</script>`
  await actAs(page, 'moderator', 'PATCH', '/group', {
    id: 1,
    description: `<p>Hello</p><p>${picture}${attack}</p>`,
  })
  await signIn(page, 'moderator', '/tendrix/settings/1')
  const save = page.getByRole('button', { name: 'Save Description' })

  await page.getByRole('button', { name: 'Edit description' }).click()
  await page.frameLocator('.rich-text iframe').getByText('Hello').click()
  await page.keyboard.type(' neighbours')
  await save.click()
  await expect(card(page, 'How it looks').getByText('Hello neighbours')).toBeVisible()
  expect((await ashcombe(page)).description).toContain(picture)

  await page.getByRole('button', { name: 'Edit description' }).click()
  // The second round goes through the source mode, where the markup is filled in as it is instead
  // of being typed as text.
  await page.getByRole('button', { name: 'Change mode' }).click()
  await page.locator('.jodit-source__mirror').fill(`<h3>Welcome</h3>${attack}`)
  await save.click()
  await expect(page.getByRole('heading', { name: 'Welcome' })).toBeVisible()
  expect(await page.evaluate(() => 'hacked' in window)).toBe(false)
})

test('nothing in a description that is being edited leads away, and an embedded page stays in it', async ({
  page,
}) => {
  // The later check wants this exact string, with its unquoted width, so an edit to another
  // paragraph may not rewrite it.
  const video = '<iframe width=560 src="https://videos.sandbox.test/embed/7" allowfullscreen></iframe>'
  // An invisible button over the whole frame, in a form that would open /trap in the top window.
  // If the style took effect, a click meant for the text would land on it.
  const cover = '<button style="position: fixed; inset: 0; opacity: 0">Win</button>'
  const form = `<form action="/trap" target="_top">${cover}</form>`
  const drawing = '<svg height="30"><a href="/trap"><text y="20">A prize</text></a></svg>'
  await actAs(page, 'moderator', 'PATCH', '/group', {
    id: 1,
    description: `<p>Hello</p>${video}<p>${drawing}</p>${form}`,
  })
  await signIn(page, 'moderator', '/tendrix/settings/1')
  await page.getByRole('button', { name: 'Edit description' }).click()
  const visited: string[] = []
  // Counts from here on, after the settings page itself has loaded. A navigation inside a frame is
  // reported too, not only one of the whole page.
  page.on('request', (request) => request.isNavigationRequest() && visited.push(request.url()))

  const text = page.frameLocator('.rich-text iframe')
  await text.getByText('A prize').click()
  await text.getByRole('button', { name: 'Win' }).press('Space')
  await text.getByText('Hello').click()
  // Moves to the end of the line, so that the typed '!' makes 'Hello!' and shows that the text can
  // still be edited.
  await page.keyboard.press('End')
  await page.keyboard.type('!')
  await page.getByRole('button', { name: 'Save Description' }).click()

  await expect(card(page, 'How it looks').getByText('Hello!')).toBeVisible()
  expect((await ashcombe(page)).description).toContain(video)
  expect(visited).toEqual([])
})

test('nothing that is pasted into a description runs, and its text and formatting stay', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/settings/1')
  await page.getByRole('button', { name: 'Edit description' }).click()
  const text = page.frameLocator('.rich-text iframe').locator('body')
  // Builds the paste event inside the frame, so the system clipboard isn't needed. The browser
  // inserts nothing for an event that a script has made; whatever appears in the text was put
  // there by the editor's handling.
  const paste = (type: string, content: string) =>
    text.evaluate(
      (body, { type, content }) => {
        const clipboardData = new DataTransfer()
        clipboardData.setData(type, content)
        body.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
      },
      { type, content },
    )

  // The misnested tags get the handler past the editor's own cleaning.
  const misnested = '<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=1&gt;">'
  const attack = `${misnested}<video src="/none" onloadstart="top.hacked = true"></video>`

  await text.click()
  await paste('text/html', `<b>Open daily</b>${attack}`)
  // As plain text the < is a character and not the start of a tag, so it has to show as typed.
  await paste('text/plain', 'Ages 3 < 5')
  await page.getByRole('button', { name: 'Save Description' }).click()

  await expect(card(page, 'How it looks').getByText('Ages 3 < 5')).toBeVisible()
  expect((await ashcombe(page)).description).toContain('<b>Open daily</b>')
  expect(await page.evaluate(() => 'hacked' in window)).toBe(false)
})

test("a description can't cover the page around it", async ({ page }) => {
  const cover = '<p style="position: fixed; inset: 0; z-index: 9999">Log in again here</p>'
  await actAs(page, 'moderator', 'PATCH', '/group', { id: 1, description: `<p>Hello</p>${cover}` })
  await signIn(page, 'member', '/explore/1')

  // Stretched to all four edges, the paragraph would be as high as the window. Less than half of
  // that shows that it keeps to a place in the text.
  const box = await page.getByText('Log in again here').boundingBox()
  expect(box!.height).toBeLessThan(page.viewportSize()!.height / 2)
})

test.describe('with a finger', () => {
  test.use({ hasTouch: true })

  test('a new standard message, dragged first, is the first on a pending post', async ({ page }) => {
    await signIn(page, 'moderator', '/tendrix/settings')
    await openConfig(page, 'Standard replies')
    await page.getByPlaceholder('Copy this whole config to...').fill('Our replies')
    await page.getByRole('button', { name: 'Copy' }).click()
    await expect(page.getByRole('button', { name: 'Delete' })).toBeVisible()

    await page.getByRole('button', { name: 'Pending Messages' }).click()
    await page.getByRole('button', { name: 'Add new standard message' }).click()
    const add = page.getByRole('dialog').getByRole('button', { name: 'Add' })
    await field(page, 'Title').fill('No tyres')
    await expect(add).toBeDisabled()
    await field(page, 'Action').selectOption('Reject')
    await add.click()

    await page.getByRole('checkbox', { name: 'Click to enable dragging' }).check()
    // Leaves out the copy that the drag library moves along under the finger, which would
    // otherwise count as a fourth button.
    const buttons = page.locator('.messages > .btn:not(.sortable-fallback)')
    await expect(buttons).toHaveText(['Not free', 'Add a photo', 'No tyres'])
    await buttons.last().hover()
    const from = (await buttons.last().boundingBox())!
    const to = (await buttons.first().boundingBox())!
    // Playwright's own touchscreen can only tap, so the drag is sent as raw touch events over a
    // DevTools session, which needs Chromium.
    const devtools = await page.context().newCDPSession(page)
    // Ten pixels in from the corner, so the finger lands on the button and not on its edge.
    const touch = (type: 'touchStart' | 'touchMove', { x, y }: typeof from) =>
      devtools.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x: x + 10, y: y + 10 }] })
    await touch('touchStart', from)
    // Each try moves the finger 5 pixels aside and back, so there is a real movement to react to,
    // and this repeats until the first button has changed.
    await expect(async () => {
      await touch('touchMove', { ...to, x: to.x + 5 })
      await touch('touchMove', to)
      await expect(buttons.first()).toHaveText('No tyres', { timeout: 500 })
    }).toPass()
    // The order is saved when the finger is lifted, so the wait is wrapped around touchEnd. That
    // event takes an empty list of points, since none is left on the screen.
    await saving(page, '/modconfig', () =>
      devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
    )

    // After the drag the order is 'No tyres', 'Not free', 'Add a photo'. One step left for the
    // last gives 'No tyres', 'Add a photo', 'Not free', and the focus has to travel with the moved
    // button.
    await buttons.last().focus()
    await saving(page, '/modconfig', () => page.keyboard.press('ArrowLeft'))
    await expect(buttons).toHaveText(['No tyres', 'Add a photo', 'Not free'])
    await expect(buttons.nth(1)).toBeFocused()

    await page.getByRole('tab', { name: 'Community' }).click()
    await page.getByRole('combobox', { name: 'Community' }).selectOption('1')
    await saving(page, '/memberships', () =>
      field(page, 'Standard messages to use').selectOption({ label: 'Our replies' }),
    )
    await page.getByRole('button', { name: /^Menu/ }).click()
    await page.getByRole('link', { name: 'Pending' }).click()
    await page.getByRole('button', { name: 'More', exact: true }).first().click()
    await expect(page.locator('main .quiet-buttons.d-grid').first()).toHaveText('No tyres')
  })
})

test('a locked configuration can only be read and copied, and an unused one can be deleted', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/settings')
  await openConfig(page, 'Birchley replies', 'Pending Messages')
  await expect(page.getByText('This is locked by #2.')).toBeVisible()
  await expect(field(page, 'Specific address:')).toBeDisabled()
  await page.getByRole('button', { name: 'Too far away' }).click()
  await expect(field(page, 'Message Body')).toHaveValue(/nearest to you/)
  await expect(page.getByRole('button', { name: /^(Save|Delete|Add new)/ })).toHaveCount(0)
  await page
    .getByRole('dialog', { name: 'View Too far away' })
    .getByRole('button', { name: 'Cancel' })
    .click()
  await expect(page.getByPlaceholder('Copy this whole config to...')).toBeEditable()

  await openConfig(page, 'Ideas for later')
  await page.getByRole('button', { name: 'Delete' }).click()
  await page
    .getByRole('dialog', { name: 'Delete: Ideas for later' })
    .getByRole('button', { name: 'Confirm' })
    .click()
  // The chooser goes back to 0 when the configuration that was chosen is gone.
  await expect(field(page, 'Configuration')).toHaveValue('0')
  await expect(field(page, 'Configuration')).not.toContainText('Ideas for later')
})

test("a colleague's edit is kept, and a configuration that they delete is forgotten", async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/settings')
  await openConfig(page, 'Ideas for later', 'Pending Messages')
  await expect(page.getByRole('button', { name: 'Nicely put' })).toBeVisible()
  // The button was drawn before this change, so opening the message has to bring the new body and
  // not one read earlier.
  await actAs(page, 'support', 'PATCH', '/stdmsg', { id: 51, body: 'Changed meanwhile' })

  await page.getByRole('button', { name: 'Nicely put' }).click()
  await expect(field(page, 'Message Body')).toHaveValue('Changed meanwhile')
  await field(page, 'Title').fill('Well put')
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click()
  await page.getByRole('button', { name: 'Well put' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByText('no standard messages in this section').first()).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()

  // 'Ideas for later' has to be in the chooser still when it is selected again below. Choosing it
  // then leads back to 0 and closes the sections.
  await actAs(page, 'support', 'DELETE', '/modconfig', { id: 5 })
  await openConfig(page, 'Standard replies')
  await expect(page.getByText('This is locked.')).toBeVisible()
  await openConfig(page, 'Ideas for later')
  await expect(field(page, 'Configuration')).toHaveValue('0')
  await expect(page.getByRole('button', { name: 'General Settings' })).toBeHidden()
})

test('switching tabs keeps what was typed', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/settings/1')
  await field(page, 'Tagline').fill('Half a thought')
  await page.getByRole('tab', { name: 'Personal' }).click()
  await expect(field(page, 'Your visible name')).toBeVisible()
  await page.getByRole('tab', { name: 'Community' }).click()
  await expect(field(page, 'Tagline')).toHaveValue('Half a thought')
})

test('what was typed is there again when its community or configuration is', async ({ page }) => {
  const tagline = field(page, 'Tagline').and(page.locator(':visible'))
  const chooser = page.getByRole('combobox', { name: 'Community', exact: true })
  await signIn(page, 'moderator', '/tendrix/settings/1')
  await tagline.fill('Half a thought')
  await chooser.selectOption({ label: 'Birchley Trovana' })
  await expect(page.getByText('Only owners of Birchley')).toBeVisible()
  // The field now belongs to Birchley. Text typed for one community must not turn up under
  // another, where it could be taken for that one's tagline.
  await expect(tagline).not.toHaveValue('Half a thought')
  await followLink(page, '/about')
  await followLink(page, '/tendrix/settings/1')
  await chooser.selectOption({ label: 'Ashcombe Trovana' })
  await expect(tagline).toHaveValue('Half a thought')

  const name = page.getByRole('textbox', { name: 'Name', exact: true })
  await openConfig(page, 'Ideas for later', 'General Settings')
  await name.fill('Half an idea')
  await openConfig(page, 'Birchley replies', 'General Settings')
  await expect(name).toHaveValue('Birchley replies')
  // No panel is named here, as General Settings is expected to be open still.
  await openConfig(page, 'Ideas for later')
  await expect(name).toHaveValue('Half an idea')
  await page.getByRole('button', { name: 'Save Name' }).click()
  await expect(field(page, 'Configuration').locator('option:checked')).toHaveText('Half an idea')
})

test("a community's photo arrives when another community is chosen while it is sent", async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/settings/1')
  const before = await ashcombe(page)
  // The gate keeps the upload unfinished until the other community is on the screen.
  const answer = gate()
  await page.route('**/api/image', answer.hold)
  await page.getByRole('button', { name: 'Upload photo' }).click()
  await page.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
  await page.waitForRequest('**/api/image')
  const chooser = page.getByRole('combobox', { name: 'Community', exact: true })
  await chooser.selectOption({ label: 'Birchley Trovana' })
  await expect(page.getByText('Only owners of Birchley')).toBeVisible()
  answer.open()
  // Asks the server repeatedly, because the photo is attached some time after the gate opens and
  // the page shows Birchley by then.
  await expect.poll(async () => (await ashcombe(page)).profile).not.toEqual(before.profile)
})

test('what was created shows even when the answer is lost', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/settings')
  await openConfig(page, 'Ideas for later')
  // The $ leaves out addresses with a query string, so reads such as modconfig?id=5 still get
  // their answers.
  await page.route(/api\/(modconfig|stdmsg)$/, loseAnswer)

  await page.getByPlaceholder('Enter new name').fill('Winter replies')
  await page.getByRole('button', { name: 'Create' }).click()
  await expect(field(page, 'Configuration').locator('option:checked')).toHaveText('Winter replies')

  await page.getByRole('button', { name: 'Approved Members' }).click()
  await page.getByRole('button', { name: 'Add new standard message' }).click()
  const dialog = page.getByRole('dialog')
  await field(page, 'Title').fill('Hello there')
  await field(page, 'Action').selectOption({ label: 'Reply' })
  await dialog.getByRole('button', { name: 'Add' }).click()
  await expect(dialog).toBeHidden()
  await expect(page.getByRole('button', { name: 'Hello there' })).toBeVisible()
})

test('a message that a colleague has deleted loses its button', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/settings')
  await openConfig(page, 'Ideas for later', 'Pending Messages')
  const message = page.getByRole('button', { name: 'Nicely put' })
  await expect(message).toBeVisible()
  await actAs(page, 'support', 'DELETE', '/stdmsg', { id: 51, configid: 5 })

  await message.click()
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByText('No such standard message')).toBeVisible()
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(page.getByText('no standard messages in this section').first()).toBeVisible()
})

test('a message that was left half-edited keeps its button until the text is thrown away', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/settings')
  await openConfig(page, 'Ideas for later', 'Pending Messages')
  const message = page.getByRole('button', { name: 'Nicely put' })
  const text = field(page, 'Message Body')
  await message.click()
  await text.fill('Half a thought')
  await page.keyboard.press('Escape')
  await followLink(page, '/about')
  await actAs(page, 'support', 'DELETE', '/stdmsg', { id: 51, configid: 5 })
  // Set up before going back, which makes the page read the configuration again. The button has to
  // outlive that answer, although the message is deleted by then.
  const listed = page.waitForResponse('**/api/modconfig?*')
  await page.goBack()
  await listed

  await message.click()
  const dialog = page.getByRole('dialog')
  await expect(text).toHaveValue('Half a thought')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog.getByRole('alert')).toHaveText("This message isn't there any more.")
  // Escape kept the text earlier on. Cancel gives it up, and with it goes the last reason to show
  // the button.
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(message).toBeHidden()
})

test("the post visibility shows a colleague's area after another page, but keeps a distance that isn't saved", async ({
  page,
}) => {
  // A closed triangle: the last point repeats the first. Only the eastern edge varies, so -1.3 and
  // then -1.2 give a different area each time.
  const colleague = (east: number) =>
    actAs(page, 'support', 'PATCH', '/group', {
      id: 1,
      postvisibility: `POLYGON((-1.7 52.4,${east} 52.4,${east} 52.6,-1.7 52.4))`,
    })
  await signIn(page, 'moderator', '/tendrix/settings/1')
  await card(page, 'Post visibility').getByText('Hide map').click()
  const slider = page.getByRole('slider')
  await slider.fill('5000')
  await saving(page, '/group', () => page.getByRole('button', { name: 'Save Post visibility' }).click())
  await expect(page.getByRole('img', { name: 'Saved' })).toBeVisible()
  // In the first round nothing is left unsaved, so the slider goes from the stored 5000 to 0 for
  // the colleague's area. In the second, 7000 was set but not saved, and has to win over the area
  // that is read.
  for (const [east, unsaved, shown] of [
    [-1.3, undefined, '0'],
    [-1.2, '7000', '7000'],
  ] as const) {
    if (unsaved) await slider.fill(unsaved)
    await followLink(page, '/about')
    await colleague(east)
    // Without waiting for this answer, the check for 7000 could pass before the new area had a
    // chance to overwrite it.
    const read = page.waitForResponse(/api\/group\?/)
    await page.goBack()
    await read
    await expect(slider).toHaveValue(shown)
  }
})
