/*
 * Drives the reply queue through a fake API, whose `send` and `fetch` mocks decide how each
 * attempt ends. The queue lives in the misc store and the failures show up in `toasts`, so the
 * tests read both besides the calls. Attempts run as promises behind one another, which is why the
 * tests await a reply or poll with `vi.waitFor`.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { APIError, NetworkError, OutcomeUnknownError } from '@/api/errors'
import { useAuthStore } from '@/store/auth'
import { useMiscStore } from '@/store/misc'
import { useFakeApi } from '@/testing/stores'
import { toasts } from '@/utils/toasts'
import { createReplies } from './replies'

const send = vi.fn()
const fetch = vi.fn()
const refused = new APIError(
  { path: '/chatmessages', method: 'POST' },
  { data: { ret: 2, status: 'Not your chat' } },
  '',
)
const first = { chatid: 5, message: 'Yes, please' }
const second = { chatid: 6, message: 'On my way 👍' }

beforeEach(() => {
  send.mockReset().mockResolvedValue({})
  fetch.mockReset().mockResolvedValue({ chatmessages: [] })
  // The array is shared by the whole module, so it is emptied in place.
  toasts.length = 0
  useFakeApi({ chat: { send, fetch } })
  useAuthStore().setUser({ id: 1, displayname: 'Mo' })
  // Vitest runs the returned function after each test, so fake timers don't outlast a test that
  // fails.
  return () => vi.useRealTimers()
})

it('sends replies in the order in which they were typed', async () => {
  let answer = () => {}
  send.mockReturnValueOnce(new Promise<void>((resolve) => (answer = resolve)))
  const reply = createReplies()
  const sent = reply(first)
  void reply(second)
  await vi.waitFor(() => expect(send).toHaveBeenCalled())
  await Promise.resolve()
  expect(send).toHaveBeenCalledOnce()
  answer()
  await sent
  expect(send.mock.calls).toEqual([
    [{ roomid: 5, message: 'Yes, please' }],
    [{ roomid: 6, message: 'On my way \\u{1f44d}' }],
  ])
})

it('says that a reply waits for the network, and sends it when there is one', async () => {
  send.mockRejectedValueOnce(new NetworkError())
  await createReplies()(first)
  // `tell` first waits until the page is visible, so the toast can come after the reply's promise
  // has settled.
  await vi.waitFor(() => expect(toasts[0]?.text).toContain('Yes, please'))
  dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(send).toHaveBeenCalledTimes(2))
  expect(send).toHaveBeenLastCalledWith({ roomid: 5, message: 'Yes, please' })
})

it('keeps the text of a refused reply, says why, and goes on with the next', async () => {
  send.mockRejectedValueOnce(refused)
  const reply = createReplies()
  await Promise.all([reply(first), reply(second)])
  expect(useMiscStore().get('chatdraft-5')).toBe('Yes, please')
  expect(send).toHaveBeenLastCalledWith({ roomid: 6, message: 'On my way \\u{1f44d}' })
  await vi.waitFor(() => expect(toasts[0]?.text).toContain('Not your chat'))
})

it.each([
  ['sends it again when the chat lacks it', 60, 2],
  ['leaves it at that when the chat has it', 0, 1],
])('checks the chat some time after a lost answer, and %s', async (_, age, attempts) => {
  vi.useFakeTimers()
  send.mockRejectedValueOnce(new OutcomeUnknownError())
  fetch.mockRejectedValueOnce(new APIError({ path: '/chat', method: 'GET' }, { status: 500 }, ''))
  const message = { id: 3, userid: 1, message: first.message }
  // At the retry, 30 seconds after the attempt, `secondsago` is 90 or 30. A message 90 seconds old
  // was there before the attempt, so it can't be this reply.
  fetch.mockImplementation(async () => ({ chatmessages: [{ ...message, secondsago: 30 + age }] }))
  const reply = createReplies()
  // Lets the run that `createReplies` starts find an empty queue. Otherwise it would send the
  // reply itself, and the run queued by `reply` would try again at once instead of after the
  // delay.
  await vi.advanceTimersByTimeAsync(0)
  await reply(first)
  expect(useMiscStore().get('replies')).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(send).toHaveBeenCalledTimes(attempts)
  expect(useMiscStore().get('replies')).toEqual([])
})

it('keeps a reply through an expired sign-in', async () => {
  const auth = useAuthStore()
  // The sign-in ends during the request, so `sendNext` returns before it would turn the refused
  // text into a draft.
  send.mockImplementationOnce(async () => {
    auth.expire()
    throw refused
  })
  await createReplies()(first)
  auth.setUser({ id: 1, displayname: 'Mo' })
  await vi.waitFor(() => expect(send).toHaveBeenCalledTimes(2))
})
