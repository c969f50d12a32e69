/*
 * Runs usePostAction with steps that fail in different ways, and checks what the moderator is told
 * and what is left of the post in the store. The server is a fake one, whose answer to the second
 * reading of the post decides whether the copy in the store is replaced, dropped or kept.
 */
import { expect, it, vi } from 'vitest'
import { APIError, MaintenanceError, NetworkError, OutcomeUnknownError } from '@/api/errors'
import type { Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { useFakeApi } from '@/testing/stores'
import { toasts } from '@/utils/toasts'
import { usePostAction } from './usePostAction'

/**
 * A refusal arrives with HTTP status 200 and a ret other than 0 in its body, unlike the 500 below,
 * which counts as a failure of the server.
 */
const refused = (status: string) =>
  new APIError({ path: '/message', method: 'POST' }, { status: 200, data: { ret: 3, status } }, 'refused')

/**
 * The action also reads the moderator's work counts again, so the fake server needs an answer for
 * the session.
 */
const session = { fetch: async () => ({ ret: 0, status: 'Success' }) }

const post = (subject: string) => ({ id: 1, type: 'Offer', subject, arrival: '' }) as Message

// Only a refused reading proves that the post is gone. After the other failures the old copy
// stays.
it.each([
  ['shows the post as others have left it', async () => post('Theirs'), 'Theirs'],
  ['drops a post that has gone', async () => Promise.reject(refused('No such post')), undefined],
  ['keeps a post that it cannot read', async () => Promise.reject(new NetworkError('GET')), 'Mine'],
  ['keeps a post during maintenance', async () => Promise.reject(new MaintenanceError()), 'Mine'],
  [
    'keeps a post when the server fails',
    async () => Promise.reject(new APIError({ path: '/message', method: 'GET' }, { status: 500 }, '')),
    'Mine',
  ],
])('after a refusal, %s', async (_, fetch, subject) => {
  useFakeApi({ message: { fetch: vi.fn(fetch) }, session })
  const messages = useMessagesStore()
  // The copy from before the action, so 'Mine' at the end means that it was left alone.
  messages.list = { 1: post('Mine') }

  const done = await usePostAction()(1, () => Promise.reject(refused('Somebody was faster.')))
  expect(done).toBe(false)
  expect(toasts.at(-1)?.text).toBe('Somebody was faster.')
  expect(messages.get(1)?.subject).toBe(subject)
})

it('does not report a decision as failed when its outcome is unknown', async () => {
  useFakeApi({ message: { fetch: vi.fn().mockResolvedValue(post('Approved')) }, session })
  await usePostAction()(1, () => Promise.reject(new OutcomeUnknownError()))
  expect(toasts.at(-1)?.title).toBe('That may have gone through')
  // The post is read again here too, so that the moderator can see whether the decision went
  // through.
  expect(useMessagesStore().get(1)?.subject).toBe('Approved')
})

it('takes the refusal of one post off the screen when the next is decided', async () => {
  useFakeApi({
    message: { fetch: vi.fn().mockResolvedValue(post('Mine')) },
    session,
  })
  const act = usePostAction()
  await act(1, () => Promise.reject(refused('Somebody was faster.')))
  // A step that resolves to undefined counts as done, since only false means that it wasn't.
  expect(await act(2, () => Promise.resolve())).toBe(true)
  expect(toasts).toEqual([])
})
