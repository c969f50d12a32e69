/*
 * Drives `replyToPost` on the stores, with joining, opening a chat, reading it and sending
 * replaced by spies. A test calls `prepare`, which mounts the composable and stores a reply, then
 * changes what one spy answers and presses Send. Called without an argument, `replyToPost` takes
 * the stored reply; called with one, it takes a fresh press. The checks look at what reached
 * `send` and at what the reply store still holds. The reply under way is module state that
 * outlives a test, so each press is awaited to its end.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { GoneError, OutcomeUnknownError } from '@/api/errors'
import type { ChatMessage } from '@/records/chat'
import type { Message } from '@/records/message'
import { useAuthStore } from '@/store/auth'
import { useChatMessagesStore } from '@/store/chatmessages'
import { useChatsStore } from '@/store/chats'
import { useMembershipsStore } from '@/store/memberships'
import { useReplyStore } from '@/store/reply'
import { lost, showModerator } from '@/testing/screens'
import { later } from '@/testing/stores'
import { toasts } from '@/utils/toasts'
import { useReplyToPost } from './useReplyToPost'

const ME = { userid: 1 }
const DAY = 24 * 60 * 60 * 1000
const TEXT = 'Yes please 👍'

const chatWith = (message: string) => ({
  records: [{ id: 5, userid: 1, message } as ChatMessage],
  context: null,
})

// One test fakes the clock. Restoring it here works even if that test fails halfway.
afterEach(() => vi.useRealTimers())

/** User 1, a member of community 1, has stored a reply to post 7. */
function prepare({ fromuser = 9 as number | null, groupids = [1], age = 0 } = {}) {
  const post = { id: 7, fromuser, groups: groupids.map((groupid) => ({ groupid })) } as Message
  let replyToPost!: ReturnType<typeof useReplyToPost>['replyToPost']
  // `replyToPost` is only assigned while this component's `setup` runs, so mounting has to come
  // before anything that uses it.
  showModerator(
    { setup: () => void ({ replyToPost } = useReplyToPost()), render: () => null },
    {},
    { message: { fetch: async () => post }, session: { fetch: async () => ({ ret: 0, status: 'Success' }) } },
  )
  const reply = useReplyStore()
  // No writer is stored, so whoever is signed in can claim this reply.
  reply.set({ replyMsgId: 7, replyMessage: TEXT, replyingAt: Date.now() - age })
  return {
    replyToPost,
    reply,
    join: vi.spyOn(useMembershipsStore(), 'joinGroup').mockResolvedValue(),
    open: vi.spyOn(useChatsStore(), 'openChatToUser').mockResolvedValue(30),
    readChat: vi.spyOn(useChatMessagesStore(), 'fetch').mockResolvedValue(chatWith('Another message')),
    send: vi.spyOn(useChatMessagesStore(), 'send').mockResolvedValue(31),
  }
}

it('sends the stored reply once, encoded, though it is asked to twice', async () => {
  // A minute short of a day is still young enough to be sent. The test with a full day covers the
  // other side.
  const { replyToPost, reply, send } = prepare({ age: DAY - 60_000 })
  // The first call marks the reply as under way before it awaits anything, so the second, which
  // brings no text, gives up at once.
  expect(await Promise.all([replyToPost(), replyToPost()])).toEqual([true, false])
  expect(await replyToPost()).toBe(false)
  expect(send.mock.calls).toEqual([[{ roomid: 30, message: 'Yes please \\u{1f44d}', refmsgid: 7 }]])
  expect(reply.replyMessage).toBeNull()
})

it('sends a reply that is written while another is on its way after it', async () => {
  const { replyToPost, send } = prepare()
  // Holding the first send open makes the second reply wait in the loop of `replyToPost`. Its text
  // differs, so it doesn't join the first.
  const [sending, sent] = later<number>()
  send.mockReturnValueOnce(sending)
  const replies = ['First', 'Second'].map((text) => replyToPost({ id: 7, text }, ME))
  await vi.waitFor(() => expect(send).toHaveBeenCalled())
  sent(31)
  expect(await Promise.all(replies)).toEqual([true, true])
  expect(send.mock.calls.map(([{ message }]) => message)).toEqual(['First', 'Second'])
})

it.each([
  ['goes out after the next, which is theirs', 1, 1],
  ['is dropped with a notice when somebody else signs in', 2, 0],
])('a reply that meets an expired sign-in %s', async (_, id, sends) => {
  const { replyToPost, open, send } = prepare()
  const auth = useAuthStore()
  // The sign-in ends in the middle of the delivery. Since nobody is signed in when the error is
  // caught, it isn't passed on, and the loop asks for a login instead.
  open.mockImplementationOnce(async () => {
    auth.expire()
    throw lost
  })
  // The list is shared by the tests, so notices from earlier ones would be counted below.
  toasts.length = 0
  const replying = replyToPost({ id: 7, text: TEXT }, { userid: 1, email: 'partner@example.test' })
  await vi.waitFor(() => expect(auth.forceLogin).toBe(true))
  // Ends the wait for the login. The reply was written by user 1: the same id claims it and it
  // goes out, while user 2 fails the claim and gets the notice.
  auth.setUser({ id, displayname: 'Somebody' })
  expect(await replying).toBe(!!sends)
  expect(send).toHaveBeenCalledTimes(sends)
  expect(toasts).toHaveLength(1 - sends)
})

it('sends what failed at first also when its writer had typed another address before logging in', async () => {
  const { replyToPost, open, send } = prepare()
  open.mockRejectedValueOnce(new Error('Offline'))
  // The press has both a user and an address, and the user wins. Were the address stored as the
  // writer, the retry would have to check whom it belongs to.
  await expect(
    replyToPost({ id: 7, text: TEXT }, { userid: 1, email: 'partner@example.test' }),
  ).rejects.toThrow('Offline')
  expect(await replyToPost()).toBe(true)
  expect(send).toHaveBeenCalledOnce()
})

it('leaves a reply alone that another tab has stored while the first was on its way', async () => {
  const { replyToPost, reply, send } = prepare()
  // Changes the store between the send and its answer. The text stored for post 7 is then no
  // longer what was sent, so the reply must not be noted as sent, which would touch the one to
  // post 8.
  send.mockImplementationOnce(async () => {
    reply.set({ replyMsgId: 8, replyMessage: 'To another post', replyingAt: Date.now(), replyWriter: 1 })
    return 31
  })
  expect(await replyToPost({ id: 7, text: TEXT }, ME)).toBe(true)
  expect([7, 8].map(reply.textFor)).toEqual(['', 'To another post'])
})

// The two replies are separate objects. They count as the same because id and text are equal, and
// both calls get the one promise.
it('joins a reply that is on its way already, from a box that was opened again', async () => {
  const { replyToPost, send } = prepare()
  expect(await Promise.all([1, 2].map(() => replyToPost({ id: 7, text: TEXT }, ME)))).toEqual([true, true])
  expect(send).toHaveBeenCalledOnce()
})

// Without an argument the stored reply takes the path of `sendStored`. The written one equals the
// stored one, so the chat is searched from the stored time, a minute ago, and not from this press.
it.each([undefined, { id: 7, text: TEXT }])(
  'sends nothing that another tab has sent: %j',
  async (written) => {
    const { replyToPost, readChat, send } = prepare({ age: 60_000 })
    readChat.mockResolvedValue(chatWith('Yes please \\u{1f44d}'))
    expect(await replyToPost(written)).toBe(true)
    expect(send).not.toHaveBeenCalled()
  },
)

it('finds what another tab has sent since the first press when the post is slow to be read again', async () => {
  // Only `Date` is faked, so timers and promises go on as usual.
  vi.useFakeTimers({ toFake: ['Date'] })
  const { replyToPost, readChat, send } = prepare({ age: 60_000 })
  const { records, context } = chatWith('Yes please \\u{1f44d}')
  // The message is 30 seconds old: later than the first press, 60 seconds ago, but earlier than
  // this one. Searching from the new press would miss it and send the reply twice.
  readChat.mockResolvedValue({ records: [{ ...records[0]!, secondsago: 30 }], context })
  const decide = (step: () => Promise<boolean>) => {
    vi.setSystemTime(Date.now() + 1000)
    return step()
  }
  expect(await replyToPost({ id: 7, text: TEXT }, { ...ME, decide })).toBe(true)
  expect(send).not.toHaveBeenCalled()
})

it('leaves a reply that is a day old alone', async () => {
  const { replyToPost, reply } = prepare({ age: DAY })
  expect(await replyToPost()).toBe(false)
  // The reply is no longer offered for sending, yet it isn't erased either.
  expect(reply.replyMsgId).toBe(7)
})

// Being in one of the post's communities is enough, wherever it stands in the list. Otherwise a
// single one is joined, here 4 and not 3.
it.each([
  [[3, 1, 4], []],
  [[3, 4], [4]],
  [[], []],
])('for a post on %j joins %j', async (groupids, joined) => {
  const { replyToPost, join } = prepare({ groupids })
  await replyToPost()
  expect(join.mock.calls.map(([{ groupid }]) => groupid)).toEqual(joined)
})

it('drops a reply to one’s own post with a notice', async () => {
  const { replyToPost, reply } = prepare({ fromuser: 1 })
  expect(await replyToPost()).toBe(false)
  expect(reply.pending()).toBeUndefined()
  // Dropping a reply must not look like having sent it.
  expect(reply.isSent).toBe(false)
  expect(toasts.at(-1)?.text).toContain('your own post')
})

it('keeps the reply when there is no poster', async () => {
  const { replyToPost, reply } = prepare({ fromuser: null })
  await expect(replyToPost()).rejects.toThrow()
  // Only a refusal or an explained error takes a reply out of the queue. This is neither, so it
  // can be tried again.
  expect(reply.pending()).toBeDefined()
})

it('does not try a refused reply again by itself, but keeps its text for the box', async () => {
  const { replyToPost, reply, send } = prepare()
  const refusal = new GoneError('chat')
  send.mockRejectedValueOnce(refusal)
  await expect(replyToPost()).rejects.toBe(refusal)
  // After a refusal the reply is kept for its box only, so nothing is pending. A new press with
  // the same text is still allowed, as the last line shows.
  expect(await replyToPost()).toBe(false)
  expect(reply.textFor(7)).toBe(TEXT)
  expect(await replyToPost({ id: 7, text: TEXT }, ME)).toBe(true)
})

it.each([
  ['rewritten', 'No hurry', ['No hurry']],
  ['emptied', ' ', []],
])('sends what the box last showed: %s', async (_, text, sent) => {
  const { replyToPost, reply, send } = prepare()
  // Passing through an empty box, as when somebody retypes everything, must not lose the reply.
  // The edit for post 8 must not replace it.
  reply.edit({ id: 7, text: '' })
  reply.edit({ id: 7, text })
  reply.edit({ id: 8, text: 'About another post' })
  expect(await replyToPost()).toBe(!!sent.length)
  expect(send.mock.calls.map(([{ message }]) => message)).toEqual(sent)
})

it('keeps the reply when no chat opens or the send fails', async () => {
  const { replyToPost, reply, open, send } = prepare()
  open.mockRejectedValueOnce(lost)
  await expect(replyToPost()).rejects.toThrow()
  // This failure can only be reached if the one before left the reply pending.
  send.mockRejectedValueOnce(lost)
  await expect(replyToPost()).rejects.toBe(lost)
  expect(reply.pending()).toBeDefined()
})

it.each([
  ['is not sent again when it is in the chat', 'Yes please \\u{1f44d}', 1],
  ['is sent again when it is not in the chat', 'An earlier message', 2],
])('a reply whose answer was lost %s', async (_, message, sends) => {
  const { replyToPost, reply, readChat, send } = prepare()
  // Starts with an empty store, so only the press below counts.
  reply.drop()
  send.mockRejectedValueOnce(new OutcomeUnknownError())
  // The first press gets as far as `send` all the same: it is under `QUICK_MS` old, so the chat
  // isn't read before sending. The retry from the store does read it.
  readChat.mockRejectedValue(lost)
  await expect(replyToPost({ id: 7, text: TEXT }, ME)).rejects.toThrow(OutcomeUnknownError)
  // Nothing is sent while the chat can't be read.
  await expect(replyToPost()).rejects.toBe(lost)
  expect(send).toHaveBeenCalledOnce()

  readChat.mockResolvedValue(chatWith(message))
  expect(await replyToPost()).toBe(true)
  // The count includes the first send, whose answer was lost.
  expect(send).toHaveBeenCalledTimes(sends)
  expect(reply.pending()).toBeUndefined()
})
