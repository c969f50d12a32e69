import { beforeEach, expect, it, vi } from 'vitest'
import type { Api } from '@/api'
import { APIError, NetworkError } from '@/api/errors'
import { useMiscStore } from '@/store/misc'
import { useFakeApi } from '@/testing/stores'
import { toasts } from '@/utils/toasts'
import { createReplies } from './replies'

const send = vi.fn()
const api = { chat: { send } } as unknown as Api
const refused = new APIError(
  { path: '/chatmessages', method: 'POST' },
  { data: { ret: 2, status: 'Not your chat' } },
  '',
)
const first = { chatid: 5, message: 'Yes, please' }
const second = { chatid: 6, message: 'On my way 👍' }

beforeEach(() => {
  send.mockReset().mockResolvedValue({})
  toasts.length = 0
  useFakeApi({})
})

it('sends replies in the order in which they were typed', async () => {
  let answer = () => {}
  send.mockReturnValueOnce(new Promise<void>((resolve) => (answer = resolve)))
  const reply = createReplies(api)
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
  await createReplies(api)(first)
  await vi.waitFor(() => expect(toasts[0]?.text).toContain('Yes, please'))
  dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(send).toHaveBeenCalledTimes(2))
  expect(send).toHaveBeenLastCalledWith({ roomid: 5, message: 'Yes, please' })
})

it('keeps the text of a refused reply, says why, and goes on with the next', async () => {
  send.mockRejectedValueOnce(refused)
  const reply = createReplies(api)
  await Promise.all([reply(first), reply(second)])
  expect(useMiscStore().get('chatdraft')).toEqual({ id: 5, message: 'Yes, please' })
  expect(send).toHaveBeenLastCalledWith({ roomid: 6, message: 'On my way \\u{1f44d}' })
  await vi.waitFor(() => expect(toasts[0]?.text).toContain('Not your chat'))
})
