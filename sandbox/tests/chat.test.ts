/*
 * Follows chats, and the counts and notifications around them, from several people's sides.
 * Typically one person acts through the clients that `clientsOf` hands out, and the effect is read
 * back through another person's. The sandbox starts once for the whole file, while the network is
 * restarted before each test, so tests can use fixed room and message ids and change what they
 * find. Counts that depend on what the network begins with are read first and compared afterwards.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest'
import type { Context } from '../../src/records/common'
import { restartNetwork } from '..'
import { clientsOf, startSandbox, stopSandbox } from './testing'

beforeAll(startSandbox)
afterAll(stopSandbox)
beforeEach(() => restartNetwork(0))

type Api = Awaited<ReturnType<typeof clientsOf>>

const workOf = async (api: Api) => (await api.session.fetch({ components: ['work'] })).work!
const textsOf = async (api: Api, id: number) =>
  (await api.chat.fetch(id, {})).chatmessages!.map(({ message }) => message)

/**
 * Matches the error of a refused call by the `ret` in its answer and ignores the rest. In these
 * tests 2 goes to people who may not use a room that way, and 3 to a message that has left review
 * or is held by somebody else.
 */
const refused = (ret: number) => ({ response: { data: { ret } } })

it("reaches the other person's list, and comes back when they had closed the chat", async () => {
  const [member, newcomer] = [await clientsOf('member'), await clientsOf('newcomer')]
  const id = (await member.chat.openChat({ chattype: 'User2User', userid: 6 }))!
  // Hiding empties the list first, so the next listing can hold the room only because the new
  // message brought it back.
  await newcomer.chat.hideChat(id)
  expect(await newcomer.chat.listChats({})).toEqual([])

  await member.chat.send({ roomid: id, message: 'Welcome!' })
  expect(await newcomer.chat.listChats({})).toMatchObject([{ id, snippet: 'Welcome!', unseen: 1 }])
  expect(await newcomer.chat.unseenCount(['User2User'])).toBe(1)
  expect((await member.chat.fetch(id, {})).chatmessages![0]!.seenbyall).toBe(false)

  await newcomer.chat.markSeen(id)
  expect(await newcomer.chat.unseenCount(['User2User'])).toBe(0)
  expect((await member.chat.fetch(id, {})).chatmessages![0]!.seenbyall).toBe(true)
})

it("leaves a member's question unread when a moderator writes them a letter", async () => {
  const [member, moderator] = [await clientsOf('member'), await clientsOf('moderator')]
  const roomid = (await member.chat.openChat({ chattype: 'User2Mod', groupid: 1 }))!
  await member.chat.send({ roomid, message: 'May I offer a boat?' })
  // Read after the question is sent, so the question is part of the number. An equal number
  // afterwards shows that the letter neither marks it as read nor adds an unread message of its
  // own.
  const unread = await moderator.chat.unseenCount(['User2Mod'])
  expect(unread).toBeGreaterThan(0)
  await moderator.memberships.reply({ userid: 5, groupid: 1 }, { body: 'Welcome!' })
  expect(await moderator.chat.unseenCount(['User2Mod'])).toBe(unread)
})

it('asks for a reply until there is one', async () => {
  const [member, newcomer] = [await clientsOf('member'), await clientsOf('newcomer')]
  const roomid = (await member.chat.openChat({ chattype: 'User2User', userid: 6 }))!
  const { id } = await member.chat.send({ roomid, message: 'Tomorrow?' })
  await member.chat.rsvp(roomid, id, 1)
  const waiting = () => newcomer.session.fetch({ components: ['expectedreplies'] })
  expect(await waiting()).toMatchObject({
    expectedreplies: 1,
    expectedchats: [{ id: roomid, name: 'Mel Green' }],
  })
  await newcomer.chat.send({ roomid, message: 'Yes' })
  expect(await waiting()).toMatchObject({ expectedreplies: 0, expectedchats: [] })
})

it("holds a member's mail address back until a moderator approves it", async () => {
  const [member, moderator] = [await clientsOf('member'), await clientsOf('moderator')]
  const roomid = (await member.chat.openChat({ chattype: 'User2User', userid: 1 }))!
  const before = await workOf(moderator)
  const { id } = await member.chat.send({ roomid, message: 'Write to mel@example.test' })
  expect((await workOf(moderator)).chatreview).toBe(before.chatreview! + 1)
  expect(await textsOf(moderator, roomid)).toEqual([])
  expect(await textsOf(member, roomid)).toHaveLength(1)

  // Redacting comes first because approval lets the text out and takes the message from review,
  // after which a decision such as `reject` is refused with 3.
  await moderator.chat.redact(id)
  await moderator.chat.approve(id)
  expect(await textsOf(moderator, roomid)).toEqual(['Write to (email removed)'])
  expect((await workOf(moderator)).chatreview).toBe(before.chatreview)
  await expect(moderator.chat.reject(id)).rejects.toMatchObject(refused(3))
})

it('lets only the holder deal with a held message', async () => {
  const [moderator, backup] = [await clientsOf('moderator'), await clientsOf('backup')]
  const HELD_BY_MODERATOR = 31_000
  await expect(backup.chat.approve(HELD_BY_MODERATOR)).rejects.toMatchObject(refused(3))
  await moderator.chat.release(HELD_BY_MODERATOR)
  await backup.chat.hold(HELD_BY_MODERATOR)
  // No room is named here; the message has to be among the first 50 that come back. Its holder is
  // now user 2, the backup.
  const { chatmessages } = await moderator.chat.fetch(null, { limit: 50 })
  expect(chatmessages!.find(({ id }) => id === HELD_BY_MODERATOR)).toMatchObject({ held: { id: 2 } })
})

it('pages through a long chat once, though somebody writes meanwhile', async () => {
  const member = await clientsOf('member')
  const ids: number[] = []
  let context: Context | undefined
  for (;;) {
    const page = await member.chat.fetch(1, { context })
    if (!page.chatmessages!.length) break
    ids.push(...page.chatmessages!.map(({ id }) => id))
    context = page.context
    // Each page is followed by a new message at the front of the chat. Paging by position would
    // then slip by one and give a message twice, while `context` keeps the place. The messages
    // written here are not among the 120 either.
    await member.chat.send({ roomid: 1, message: 'One more thing' })
  }
  expect(ids).toHaveLength(120)
  expect(new Set(ids).size).toBe(120)
})

it("shows moderators their members' chats, and nobody else's", async () => {
  const [moderator, newcomer] = [await clientsOf('moderator'), await clientsOf('newcomer')]
  await expect(newcomer.chat.fetchChat(3)).rejects.toMatchObject(refused(2))
  await expect(newcomer.chat.send({ roomid: 3, message: 'Hi', modnote: true })).rejects.toMatchObject(
    refused(2),
  )
  expect(await moderator.chat.fetchChat(3)).toMatchObject({ name: 'Mel Green and Wendy Marsh' })
  // `modnote` makes the difference for a moderator who is not one of the two: refused without it,
  // accepted with it. It did not help the newcomer above.
  await expect(moderator.chat.send({ roomid: 3, message: 'Hi' })).rejects.toMatchObject(refused(2))
  await moderator.chat.send({ roomid: 3, message: 'Please stay friendly.', modnote: true })
  expect((await textsOf(await clientsOf('member'), 3))[0]).toBe('Please stay friendly.')
})

it('tells members what others do with their news', async () => {
  const [member, moderator] = [await clientsOf('member'), await clientsOf('moderator')]
  const id = await member.news.send({ message: 'Who has a drill?' })
  const before = await member.notification.count()
  await moderator.news.love(id)
  const answer = await moderator.news.send({ message: 'I have.', replyto: id, threadhead: id })
  // One for the love and one for the reply. The list is then cut to the newest, which points at
  // the answer and not at the member's own post.
  expect(await member.notification.count()).toBe(before + 2)
  const { notifications } = await member.notification.list({ limit: 1 })
  expect(notifications).toMatchObject([{ type: 'CommentOnYourPost', newsfeed: { id: answer } }])
  expect(await member.news.fetch({ id })).toMatchObject({ loves: 1, replies: [{ message: 'I have.' }] })
})
