/*
 * Exercises the newsfeed store against a fake news API, with a signed-in user whose id is 5. The
 * cases cover how threads and replies are stored, how something sent is shown or found again after
 * a lost answer, and how late, repeated or refused answers are treated. The mocks are shared by
 * the tests, and queued answers are used up in the order in which the store makes its calls.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { APIError, MissingPayloadError, OutcomeUnknownError } from '@/api/errors'
import type { NewsItem } from '@/records/newsfeed'
import type { Me } from '@/records/user'
import { useAuthStore } from './auth'
import { useNewsfeedStore } from './newsfeed'
import { later, useFakeApi } from '@/testing/stores'

const item = (id: number, more: Partial<NewsItem> = {}): NewsItem => ({
  id,
  type: 'Message',
  threadhead: id,
  added: '2024-03-04T09:00:00Z',
  visible: true,
  ...more,
})

const fetchFeed = vi.fn()
const fetch = vi.fn()
const send = vi.fn()
const seen = vi.fn()

beforeEach(() => {
  vi.resetAllMocks()
  seen.mockResolvedValue(undefined)
  useFakeApi({ news: { fetchFeed, fetch, send, seen, love: async () => {}, count: async () => 0 } })
  useAuthStore().user = { id: 5, displayname: 'Mo' } as Me
})

it('holds replies at any depth, and the authors of threads and replies', async () => {
  const store = useNewsfeedStore()
  // Reply 3 sits two levels below thread 1. Its author, 9, comes embedded in the reply, while user
  // 8 comes from the answer's own users.
  const answer = item(3, { threadhead: 1, user: { id: 9, displayname: 'Priya' } })
  const first = item(1, { replies: [item(2, { threadhead: 1, replies: [answer] })] })
  fetchFeed.mockResolvedValueOnce({ newsfeeds: [first, item(5)], users: { 8: { id: 8 } }, context: { a: 1 } })
  await store.fetchFeed({ distance: 0 })
  expect(store.get('3')).toMatchObject({ threadhead: 1 })
  expect(Object.keys(store.users)).toEqual(['8', '9'])
})

it('counts nothing as new once the newest threads have been on the screen', async () => {
  const store = useNewsfeedStore()
  store.count = 3
  fetchFeed.mockResolvedValueOnce({ newsfeeds: [item(9), item(8)], context: { a: 1 } })
  fetchFeed.mockResolvedValueOnce({ newsfeeds: [item(7)], context: { a: 2 } })
  await store.fetchFeed({ distance: 0 })
  await store.fetchFeed({ distance: 0, context: { a: 1 } })
  // fetchFeed does not wait for the marking, so the count is polled until it drops. Only the first
  // page marks anything: thread 9 is its first record, and the second page is asked for with a
  // context.
  await vi.waitFor(() => expect(store.count).toBe(0))
  expect(seen.mock.calls).toEqual([[9]])
})

it('resolves to a new thread, and puts a reply into its thread', async () => {
  const store = useNewsfeedStore()
  fetchFeed.mockResolvedValue({ newsfeeds: [item(1), item(2)] })
  await store.fetchFeed({ distance: 0 })
  send.mockResolvedValueOnce(3)
  fetch.mockResolvedValueOnce(item(3))
  expect(await store.send({ message: 'Hello' })).toMatchObject({ id: 3 })

  send.mockResolvedValueOnce(4)
  fetch.mockResolvedValueOnce(item(2, { replies: [item(4, { threadhead: 2 })] }))
  await store.send({ message: 'Hello back', replyto: 2, threadhead: 2 })
  expect(store.get(2)?.replies).toHaveLength(1)
})

it('shows what was sent, also while its thread cannot be read', async () => {
  const store = useNewsfeedStore()
  store.keepItems([item(1, { replies: [item(2, { threadhead: 1, replyto: 1 })] })])
  send.mockResolvedValueOnce(3)
  // Reply 3 answers reply 2, not the thread itself, so it has to turn up under 2 even though the
  // fetch of thread 1 fails.
  fetch.mockRejectedValueOnce(new Error('Offline'))
  expect(await store.send({ message: 'Hello', replyto: 2, threadhead: 1 })).toMatchObject({
    message: 'Hello',
  })
  expect(store.get(2)?.replies).toMatchObject([{ id: 3, userid: 5 }])
})

it.each([
  ['in the answer to a new request', [], 1],
  ['only when it is sent again', [new Error('Offline')], 2],
])(
  'does not send a thread twice when the first answer is lost, and it is found %s',
  async (_, lost, tries) => {
    const store = useNewsfeedStore()
    // This older thread has the same author and text, but its id is not above the newest known, 1,
    // so it is not mistaken for the lost one. Thread 4 is above it and matches.
    store.keepItems([item(1, { userid: 5, message: 'Hello' })])
    send.mockRejectedValueOnce(new OutcomeUnknownError(''))
    for (const error of lost) fetchFeed.mockRejectedValueOnce(error)
    fetchFeed.mockResolvedValue({ newsfeeds: [item(4, { userid: 5, message: 'Hello' }), item(3)] })
    let thread: NewsItem | undefined
    for (let n = 0; n < tries; n++) thread = await store.send({ message: 'Hello' }).catch(() => undefined)
    expect(thread?.id).toBe(4)
    expect(send).toHaveBeenCalledOnce()
  },
)

it('does not send an edited thread when the first one has gone out after all', async () => {
  const store = useNewsfeedStore()
  send.mockRejectedValueOnce(new OutcomeUnknownError(''))
  fetchFeed.mockRejectedValueOnce(new Error('Offline'))
  await expect(store.send({ message: 'Whose cat?' })).rejects.toThrow()
  fetchFeed.mockResolvedValue({ newsfeeds: [item(4, { userid: 5, message: 'Whose cat?' })] })
  // The text differs, so this is another thread; the store must first learn what became of the
  // earlier one, and rejects instead of sending once it finds it.
  const second = store.send({ message: 'Whose cat is this?' })
  await expect(second).rejects.toMatchObject({ advice: expect.stringContaining('went through after all') })
  expect(send).toHaveBeenCalledOnce()
})

it('drops an item only when the server refuses it', async () => {
  const store = useNewsfeedStore()
  store.keepItems([item(1)])
  // An answer without its payload does not say that the item is gone, so it stays and the error
  // reaches the caller.
  fetch.mockRejectedValueOnce(new MissingPayloadError('newsfeed'))
  await expect(store.fetch({ id: 1 })).rejects.toThrow()
  expect(store.get(1)).toBeDefined()

  fetch.mockRejectedValueOnce(
    new APIError({ path: '', method: 'GET' }, { status: 200, data: { ret: 3 } }, ''),
  )
  // A refusal is not thrown: fetch resolves, and the item is gone.
  await store.fetch({ id: 1 })
  expect(store.get(1)).toBeUndefined()
})

it('ends the feed when the server repeats its context', async () => {
  fetchFeed.mockResolvedValue({ newsfeeds: [item(1)], context: { a: 1 } })
  const page = await useNewsfeedStore().fetchFeed({ distance: 0, context: { a: 1 } })
  expect(page.context).toBeNull()
})

it('keeps a love when an older answer arrives after it', async () => {
  const store = useNewsfeedStore()
  store.keepItems([item(1, { loves: 2 })])
  const [early, answerEarly] = later<NewsItem>()
  fetch.mockReturnValueOnce(early)
  const fetching = store.fetch({ id: 1 })
  await store.love({ id: 1 })
  expect(store.get(1)).toMatchObject({ loved: true, loves: 3 })

  // Must be queued before the early answer is released: that answer was requested before the love,
  // so the store discards it and fetches once more.
  fetch.mockResolvedValueOnce(item(1, { loved: true, loves: 3 }))
  answerEarly(item(1, { loves: 2 }))
  expect(await fetching).toMatchObject({ loved: true, loves: 3 })
})
