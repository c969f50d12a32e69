/*
 * Works through the moderators' lists of posts: approved, pending and edits, and the page of a
 * single post. A test opens a list or a post, acts on a card, and checks the list or what the API
 * was sent. Where others join in, actAs makes their change through the API behind the page's back.
 * The last tests replace the source of a mail to see that showing it stays harmless and quick.
 */
import { followLink } from './helpers/followLink'
import { actAs, expect, signIn, test } from './helpers/app'
import { installClock } from './helpers/clock'

test('approved posts are found by their words, by their poster and by their number', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/approved/1')
  const headings = page.getByRole('article').getByRole('heading')
  await expect(headings.first()).toHaveText('WANTED: Moving boxes (Ashcombe SB1)')
  const words = page.getByPlaceholder('Message id/subject')

  await words.fill('camping')
  await words.press('Enter')
  await expect(headings).toHaveText(['OFFER: Camping set (Ashcombe SB1)'])

  const poster = page.getByPlaceholder('Email/name/id')
  await poster.fill('Gwen Holt')
  // The search by poster takes the place of the one by words. Camping set is second in the full
  // list, so its absence shows that the list is narrowed to this poster.
  await poster.press('Enter')
  await expect(headings.first()).toContainText('Moving boxes')
  await expect(page.getByText('Camping set')).toHaveCount(0)

  // A number finds one post, with or without the # sign. One that does not exist gives a message
  // and leaves no earlier results standing.
  await words.fill('#141')
  await words.press('Enter')
  await expect(headings).toHaveText(['OFFER: Child bike (Ashcombe SB1)'])
  await words.fill('99999')
  await words.press('Enter')
  await expect(page.getByText("Couldn't fetch that message.")).toBeVisible()
  await expect(headings).toHaveCount(0)

  await page.getByRole('button', { name: 'Show all approved messages' }).click()
  await expect(headings.first()).toContainText('Moving boxes')
  await expect(headings.nth(1)).toContainText('Camping set')
  // Both fields are emptied as well, so they do not claim a search that no longer applies.
  await expect(words).toHaveValue('')
  await expect(poster).toHaveValue('')
})

test('a post that is live here and waits elsewhere is dealt with where its queue has it from', async ({
  page,
}) => {
  await signIn(page, 'moderator', '/tendrix/messages/approved/1')
  // This post is live on community 1 and waits on community 2. In the approved list it must be
  // treated as live, so it offers a reply and no approval.
  const card = page.locator('#post-110')
  await expect(card.getByRole('button', { name: 'Blank Reply' })).toBeVisible()
  await expect(card.getByRole('button', { name: 'Approve' })).toHaveCount(0)

  await page.getByLabel('Community').selectOption({ label: '-- All my communities --' })
  // With all communities chosen, the waiting copy is within reach too, but the list is still that
  // of approved posts.
  await expect(card.getByRole('button', { name: 'Blank Reply' })).toBeVisible()
  await expect(card.getByRole('button', { name: 'Approve' })).toHaveCount(0)

  await followLink(page, '/tendrix/messages/pending/2')
  // Actions share one address, so the request is picked by its body. The listener is set before
  // the press to be sure of catching it.
  const sent = page.waitForRequest((request) => !!request.postData()?.includes('"Approve"'))
  await card.getByRole('button', { name: 'Approve' }).click()
  // The approval has to name the community whose queue is open, as the post belongs to two.
  expect((await sent).postDataJSON()).toMatchObject({ id: 110, groupid: 2 })
})

test('a queue that fails to load does not look empty', async ({ page }) => {
  await page.route('**/api/messages*', (route) => route.abort())
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  await expect(page.getByText("Sorry, this didn't load.")).toBeVisible()
  // An empty list would tell a moderator that the work is done, when in truth nothing is known.
  await expect(page.getByText('There are no messages')).toHaveCount(0)
  // The pattern must be the same text as above for the handler to be removed.
  await page.unroute('**/api/messages*')
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect(page.getByRole('article').first()).toBeVisible()
})

test('a post that arrives waits behind a button, and "Load all" finds one that no count announced', async ({
  page,
}) => {
  // Posting takes two steps: PUT creates the post and returns its number, and JoinAndPost then
  // hands it in to the community.
  async function post(item: string) {
    const offer = { msgtype: 'Offer', item, location: 'SB1 1AA', textbody: 'Works well.', groupid: 1 }
    const { id } = await actAs(page, 'member', 'PUT', '/message', offer)
    await actAs(page, 'member', 'POST', '/message', {
      action: 'JoinAndPost',
      id,
      email: 'member@sandbox.test',
    })
  }
  const clock = await installClock(page)
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Pending')
  const first = page.getByRole('article').first().getByRole('heading')
  await expect(first).toContainText('Oak bookcase')
  // Remembered to show that an arriving post does not push down the one being read.
  const place = await first.boundingBox()

  await post('Kettle')
  // Long enough for the page to ask for new posts by itself.
  await clock.skip(31_000)
  const showNew = page.getByRole('button', { name: 'Show 1 new post' })
  await expect(showNew).toBeVisible()
  await expect(first).toContainText('Oak bookcase')
  expect(await first.boundingBox()).toEqual(place)
  const { y, height } = (await showNew.boundingBox())!
  // The lower edge of the button lies above the upper edge of the community field, so it takes no
  // room from the list.
  expect(y + height).toBeLessThan((await page.getByLabel('Community').boundingBox())!.y)
  // The list is scrolled away first, so that showing the new post is tested from further down.
  await page.mouse.wheel(0, 2000)
  await expect(first).not.toBeInViewport()
  await showNew.click()
  await expect(first).toContainText('Kettle')

  // The clock is not moved on after this post, so no button announces it and "Load all" has to
  // find it alone.
  await post('Toaster')
  await page.getByRole('button', { name: 'Load all' }).click()
  // Loading may still be going on and move the page. Scrolling up and looking are therefore
  // repeated together.
  await expect(async () => {
    await page.evaluate(() => scrollTo(0, 0))
    await expect(first).toContainText('Toaster', { timeout: 1000 })
  }).toPass()
})

test('an edit is shown beside what was there before, and accepted or taken back', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/edits')
  const desk = page.locator('#post-131')
  // Words that were put in are marked by a title, and so are those taken out, which lets the test
  // tell them apart without relying on colours.
  await expect(desk.getByRole('heading').getByTitle('Added')).toHaveText('and chair ')
  const breadMaker = page.locator('#post-132')
  await expect(breadMaker.getByTitle('Removed').first()).toContainText('Any make')

  await desk.getByRole('button', { name: 'Accept Edit' }).click()
  await expect(desk).toHaveCount(0)
  await breadMaker.getByRole('button', { name: 'Reject Edit' }).click()
  await expect(page.getByText('There are no messages at the moment.')).toBeVisible()

  // Taking the edit back must restore the earlier text, which the post's own page shows.
  await page.goto('/tendrix/message/132')
  await expect(page.getByRole('article')).toContainText('Any make, as long as it still kneads.')
})

test('an edit is not accepted unread when the post has changed again', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/edits')
  const desk = page.locator('#post-131')
  await expect(desk).toContainText('White desk')
  // The poster changes the text after the moderator has seen the edit, so accepting now would
  // approve words nobody has read.
  await actAs(page, 'member', 'PATCH', '/message', { id: 131, textbody: 'Yours for 50 pounds.' })
  await desk.getByRole('button', { name: 'Accept Edit' }).click()
  await expect(desk.getByRole('status')).toHaveText(
    'The text has changed meanwhile. Please read this post again.',
  )
  // The card stays and shows the new text, ready to be decided on again.
  await expect(desk).toContainText('Yours for 50 pounds.')

  // This time the colleague has already decided. There is nothing left to reject, so the card
  // leaves with the reason.
  await actAs(page, 'backup', 'POST', '/message', { id: 131, action: 'ApproveEdits' })
  await desk.getByRole('button', { name: 'Reject Edit' }).click()
  await expect(page.getByText('This post has had its edit reviewed meanwhile.')).toBeVisible()
  await expect(desk).toHaveCount(0)
})

test('an edit with a standard message keeps what somebody else has changed meanwhile', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/message/101')
  const card = page.getByRole('article')
  const letter = page.getByRole('dialog', { name: 'Oak bookcase' })
  const tidyUp = async () => {
    await card.getByRole('button', { name: 'More' }).click()
    await card.getByRole('button', { name: 'Tidy up' }).click()
    // The standard message turns "Oak" into "oak". Waiting for it makes sure that the form was
    // filled before the colleague's change comes in.
    await expect(letter.getByLabel('Item')).toHaveValue('oak bookcase')
  }
  await tidyUp()
  // The letter changes the item and the colleague changes the text. They do not clash, so both are
  // kept and no question is asked.
  await actAs(page, 'backup', 'PATCH', '/message', { id: 101, textbody: 'Solid oak.' })
  await letter.getByRole('button', { name: 'Save Edit' }).click()
  await expect(card.getByRole('heading')).toContainText('oak bookcase')
  await expect(card).toContainText('Solid oak.')

  await tidyUp()
  // Now both have changed the text, and one version has to give way.
  await letter.getByLabel('Message').fill('Mine')
  await actAs(page, 'backup', 'PATCH', '/message', { id: 101, textbody: 'Theirs' })
  await letter.getByRole('button', { name: 'Save Edit' }).click()
  const question = page.getByRole('dialog', { name: 'Somebody else has changed this post' })
  // Cancel leads back to the letter with its text intact. Saving once more asks again, and Confirm
  // then replaces "Theirs" with "Mine".
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(letter.getByLabel('Message')).toHaveValue('Mine')
  await letter.getByRole('button', { name: 'Save Edit' }).click()
  await question.getByRole('button', { name: 'Confirm' }).click()
  await expect(card).toContainText('Mine')
})

test('a link opens one post, and leads on to posts like it', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/message/111')
  const card = page.getByRole('article')
  await expect(card).toContainText('Our youngest has outgrown it.')
  // The card links to another post by its number. Going back has to bring up the first one again.
  await card.getByRole('link', { name: '141' }).click()
  await expect(card).toContainText('WITHDRAWN')
  await page.goBack()
  await expect(card).toContainText('Our youngest has outgrown it.')

  await actAs(page, 'backup', 'POST', '/message', { id: 111, action: 'Delete', groupid: 1 })
  // The page still shows the post it loaded before, so it has to be read afresh to notice the
  // deletion.
  await page.reload()
  await expect(page.getByText("Couldn't fetch that message.")).toBeVisible()
  await expect(card).toHaveCount(0)
})

test('the mail behind a post is shown, but loads nothing and runs nothing', async ({ page, baseURL }) => {
  const outside: string[] = []
  // Listening starts before the sign-in, so nothing sent by the page goes unnoticed. Addresses of
  // the app itself and those that carry their own data do not count as outside.
  page.on('request', (request) => {
    const url = request.url()
    if (!url.startsWith(baseURL!) && !/^(data|blob):/.test(url)) outside.push(url)
  })
  await signIn(page, 'moderator', '/tendrix/message/103')
  await page.getByRole('button', { name: 'View Email Source' }).click()
  const dialog = page.getByRole('dialog')
  // Bold text shows that the mail is displayed with its formatting and not merely as plain text.
  await expect(dialog.getByText('good home', { exact: true })).toHaveCSS('font-weight', '700')
  await dialog.getByText('My other things', { exact: true }).click()
  await dialog.getByRole('tab', { name: 'Raw Message Source' }).click()
  // The picture's address can be read in the source, which proves that the mail does ask for
  // something from outside. The empty list below thus means that it was not fetched.
  await expect(dialog).toContainText('http://tracker.example.test/open.gif')
  expect(outside).toEqual([])
  expect(await page.evaluate(() => 'hacked' in window)).toBe(false)
})

// The tags are opened and not closed, so they nest. Repeated 300 times, the first two go 300 deep,
// and the last comes to 20 × 300 = 6000 videos.
for (const { name, open } of [
  { name: 'columns', open: '<div style="columns: 2">' },
  { name: 'running texts', open: '<marquee>' },
  { name: 'thousands of videos', open: '<video>'.repeat(20) },
]) {
  test(`a mail with ${name} inside each other does not freeze the app`, async ({ page }) => {
    await page.route('**/api/message?*', async (route) => {
      const answer = await (await route.fetch()).json()
      // The blank line separates the mail's header from its body. Everything else in the server's
      // answer is kept, so the page opens as usual.
      const message = `Content-Type: text/html\r\n\r\n<p>Four chairs</p>${open.repeat(300)}`
      await route.fulfill({ json: { ...answer, message: { ...answer.message, message } } })
    })
    await signIn(page, 'moderator', '/tendrix/message/103')
    await page.getByRole('button', { name: 'View Email Source' }).click()
    await expect(page.getByRole('dialog').getByText('Four chairs', { exact: true })).toBeVisible()
    // The text may appear before the page gets stuck, so closing the dialog shows that it still
    // responds.
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).first().click()
    await expect(page.getByRole('dialog')).toBeHidden()
  })
}
