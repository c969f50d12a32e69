/*
 * Follows one item through a whole exchange between people. In the first test a visitor, a
 * moderator and a member each have a page of their own, and the steps build on one another: the
 * post must be approved before the member can find it, and the chat that the reply opens then
 * carries the promise, the hand-over and the rating. The second test stays in one page with a
 * single new member, plays the other people through API calls, and moves a clock on so that the
 * page asks for news.
 */
import dayjs from 'dayjs'
import { actAs, expect, test } from './helpers/app'
import { browseAs, card, searchPosts } from './helpers/browsing'
import { button, confirmDialog } from './helpers/buttons'
import { chatParts } from './helpers/chat'
import { installClock } from './helpers/clock'

const ITEM = 'Rocking horse'
/**
 * Expected as user2 of the tryst, which ties the hand-over to the account that the member's page
 * is signed in with.
 */
const MEMBER_ID = 5

test('an item goes from a visitor to a member, and a moderator sees how it went', async ({
  page: member,
  openAs,
}) => {
  // Triples the time limit, as the steps of three people run one after another in a single test.
  test.slow()
  const giver = await openAs('visitor', '/give')
  const giverChat = chatParts(giver)
  const memberChat = chatParts(member)

  await test.step('a visitor offers it, and so signs up', async () => {
    await giver.getByLabel('What is it?').fill(ITEM)
    await giver.getByLabel('Please give a few details:').fill('Dappled grey 🐴')
    await button(giver, 'Add photos').click()
    // The file is set on the input directly, without a file chooser. The new label of the button
    // is awaited before Next, so that the post doesn't go on without its photo, which the
    // moderator's step looks for.
    await giver.locator('input[type=file]').setInputFiles('tests/pictures/turned.jpg')
    await expect(button(giver, 'Add more photos')).toBeVisible()
    await button(giver, 'Next').click()
    await giver.getByPlaceholder('Type postcode').fill('SB1 1AA')
    await button(giver, 'Next').click()
    await giver.getByLabel("What's your email address?").fill('nina@example.test')
    await button(giver, 'Trovana it!').click()
    // The pattern is not anchored, so it asks for six word characters in a row and accepts a
    // longer password too.
    await expect(giver.getByRole('dialog').locator('.password')).toHaveText(/\w{6}/)
    await confirmDialog(giver, 'Close and Continue')
    await expect(giver.getByRole('region', { name: 'Your OFFERs' })).toContainText(ITEM)
  })

  // Opened only now, so that the pending list is loaded with the item already in it.
  const moderator = await openAs('moderator', '/tendrix/messages/pending')

  await test.step('a moderator approves it', async () => {
    await expect(card(moderator, ITEM).locator('img[src*="/upload/"]')).toBeVisible()
    await button(card(moderator, ITEM), 'Approve').click()
    await expect(card(moderator, ITEM)).toBeHidden()
  })

  await test.step('a member finds it on Browse and replies', async () => {
    await browseAs(member, 'member')
    await searchPosts(member, 'rocking')
    await button(card(member, ITEM), 'See details and reply').click()
    await expect(member.getByRole('dialog')).toContainText('Dappled grey 🐴')
    await member.getByLabel('Your reply:').fill('My niece would love it')
    await member.getByRole('button', { name: /^Send (your )?reply/ }).click()
    await expect(memberChat.last).toContainText('My niece would love it')
  })

  await test.step('they chat', async () => {
    // This page was opened before the reply came. Loading it again shows the unread count without
    // waiting for the page to ask by itself.
    await giver.reload()
    await expect(card(giver, ITEM)).toContainText('1 unread')
    await card(giver, ITEM).getByRole('button', { name: /Chat$/ }).click()
    await expect(giverChat.last).toContainText('My niece would love it')
    await giverChat.box.fill('She is welcome to it')
    await giverChat.box.press('Enter')
    await button(giver, 'Yes, I expect a reply').click()
    await expect(giverChat.last).toContainText('RSVP - reply requested')
  })

  await test.step('it is promised, and the member confirms the hand-over', async () => {
    await giver.getByTitle('Promise an item to this person').click()
    // Counted from today, so that the hand-over lies in the future whenever the test runs.
    await giver.getByLabel('Handover on:').fill(dayjs().add(2, 'day').format('YYYY-MM-DD'))
    await giver.getByLabel('at:').fill('10:30')
    await confirmDialog(giver, 'Promise')
    // The s flag lets the dots run across line breaks, so the promise, the date and the time may
    // stand on separate lines.
    await expect(giverChat.last).toContainText(/You promised.*Handover arranged for.*10:30/s)

    await member.reload()
    await expect(memberChat.messages).toContainText('She is welcome to it')
    await expect(memberChat.last).toContainText(/You've been promised this.*Rocking horse.*10:30/s)

    // The sandbox sends no reminder, so the address of its link is put together here.
    const { trysts } = await actAs(member, 'member', 'GET', '/tryst')
    // The last tryst in the answer is taken for the one just arranged. Checking user2 first keeps
    // the test from following the link of a hand-over with somebody else.
    expect(trysts.at(-1)).toMatchObject({ user2: MEMBER_ID })
    await member.goto(`/handover/${trysts.at(-1).id}`)
    await expect(member.getByRole('heading', { name: /^Handover with nina.*10:30/i })).toBeVisible()
    await button(member, 'Yes, still OK').click()
    await expect(member.getByText('Hope it goes smoothly!')).toBeVisible()
  })

  await test.step('it is marked as taken, with a rating', async () => {
    await button(giverChat.last, 'Mark as TAKEN').click()
    const { dialog } = giverChat
    await dialog.getByRole('button', { name: /thumbs up/ }).click()
    await expect(dialog.getByRole('button', { name: /You gave them a thumbs up/ })).toBeVisible()
    await button(dialog, 'Happy').click()
    await dialog.getByLabel('It went well/badly because:').fill('Collected on the dot 👍')
    await confirmDialog(giver, 'Mark as TAKEN')
    await expect(giverChat.messages).toContainText('This has now been taken.')
    // Looked for in the whole page, so the button must have gone from the post as well as from the
    // chat.
    await expect(button(giver, 'Mark as TAKEN')).toHaveCount(0)
  })

  await test.step('the moderator finds the feedback and the log', async () => {
    await moderator.goto('/tendrix/members/feedback')
    await expect(card(moderator, ITEM)).toContainText('Collected on the dot 👍')
    await moderator.getByRole('tab', { name: /Thumbs Up\/Down/ }).click()
    await expect(moderator.getByRole('article').first()).toContainText(/nina.*gave a thumbs up to/is)

    await moderator.goto('/tendrix/logs')
    await moderator.getByLabel('Community').selectOption({ label: 'Ashcombe Trovana' })
    // The array fixes both the number and the order of the entries: three for this item, from the
    // newest down to the oldest.
    await expect(moderator.locator('.log').filter({ hasText: ITEM })).toHaveText([
      /Taken/,
      /Approved message/,
      /Posted/,
    ])
  })
})

test('a new member replies, browses, gives something and hears of it, without loading the page anew', async ({
  page,
}) => {
  test.slow()
  // Installed before the first page.goto, so that the timers which the page sets can be moved on
  // by the test.
  const clock = await installClock(page)
  let loads = 0
  // Moves within the running app fire no load event, so the single page.goto below should leave
  // the count at 1.
  page.on('load', () => loads++)
  const chat = chatParts(page)
  // Goes by the menu, since page.goto would load the document and spoil the count.
  async function goTo(name: string) {
    await button(page, 'Menu').click()
    await page.getByRole('navigation', { name: 'Main' }).getByRole('link', { name }).click()
  }

  await test.step('they register with a reply', async () => {
    await page.goto('/message/144')
    await page.getByLabel('Your reply:').fill('We would love the tent')
    await page.getByLabel('Your email address:').fill('nina@example.test')
    await button(page, 'Send reply').click()
    await confirmDialog(page, 'Close and Continue')
    await expect(chat.last).toContainText('We would love the tent')
  })

  await test.step('they give their postcode, and see the posts around it', async () => {
    await goTo('Settings')
    await page.getByLabel('Your postcode:').fill('SB1 1AA')
    await button(page, 'Save your postcode').click()
    await goTo('Browse')
    await expect(card(page, 'Deckchairs')).toBeVisible()
  })

  await test.step('they offer something, which a moderator has to check', async () => {
    await goTo('Give')
    await page.getByLabel('What is it?').fill(ITEM)
    await page.getByLabel('Please give a few details:').fill('Dappled grey')
    await button(page, 'Next').click()
    await expect(page.getByLabel('Community')).toBeVisible()
    await button(page, 'Next').click()
    await button(page, 'Trovana it!').click()
    await expect(page.getByRole('region', { name: 'Your OFFERs' })).toContainText(
      'This post is not public yet',
    )
  })

  await test.step('My Posts shows the approval, and the first reply', async () => {
    const offers = page.getByRole('region', { name: 'Your OFFERs' })
    const { messages } = await actAs(page, 'moderator', 'GET', '/messages', {
      groupid: 1,
      collection: 'Pending',
    })
    // The id is renamed because the chat message further down refers to the post as refmsgid. If
    // the post is not pending, find gives undefined and the test stops here with an error.
    const { id: refmsgid } = messages.find(({ subject }: { subject: string }) => subject.includes(ITEM))
    await actAs(page, 'moderator', 'POST', '/message', { id: refmsgid, groupid: 1, action: 'Approve' })
    // Just over a minute, after which the open page must have noticed the approval without being
    // loaded again.
    await clock.skip(61_000)
    await expect(offers).not.toContainText('not public yet')
    const { message } = await actAs(page, 'member', 'GET', '/message', { id: refmsgid })
    // The room is opened from the member's side with the author of the post. Its id is needed
    // before a message can be put into it.
    const room = { userid: message.fromuser.id, chattype: 'User2User' }
    const { id: roomid } = await actAs(page, 'member', 'PUT', '/chat/rooms', room)
    await actAs(page, 'member', 'POST', '/chatmessages', { roomid, refmsgid, message: 'Is she still there?' })
    await clock.skip(31_000)
    await expect(offers).toContainText('Is she still there?')
    await offers.getByRole('button', { name: /Chat$/ }).click()
  })

  await test.step('they answer in the chat', async () => {
    await expect(chat.last).toContainText('Is she still there?')
    await chat.box.fill('She is')
    await chat.box.press('Enter')
    await expect(chat.last).toContainText('She is')
  })
  // The one load is the page.goto of the first step. A second would mean that some step had left
  // the running app.
  expect(loads).toBe(1)
})
