import { beforeEach, expect, it, vi } from 'vitest'
import type { NewsItem } from '@/records/newsfeed'
import { useNewsfeedStore } from './newsfeed'
import { useFakeApi } from '@/testing/stores'

const item = (id: number, more: Partial<NewsItem> = {}): NewsItem => ({
  ...{ id, type: 'Message', threadhead: id, added: '2024-03-04T09:00:00Z', visible: true },
  ...more,
})

const fetchFeed = vi.fn()
const fetch = vi.fn()
const send = vi.fn()
const seen = vi.fn()

beforeEach(() => {
  vi.resetAllMocks()
  seen.mockResolvedValue(undefined)
  useFakeApi({ news: { fetchFeed, fetch, send, seen, count: async () => 0 } })
})

const feed = () => useNewsfeedStore().newsfeed.map(({ id }) => id)

it('holds replies at any depth, each thread once, and the authors of both', async () => {
  const store = useNewsfeedStore()
  const answer = item(3, { threadhead: 1, user: { id: 9, displayname: 'Priya' } })
  const first = item(1, { replies: [item(2, { threadhead: 1, replies: [answer] })] })
  fetchFeed.mockResolvedValueOnce({ newsfeeds: [first, item(5)], users: { 8: { id: 8 } }, context: { a: 1 } })
  fetchFeed.mockResolvedValueOnce({ newsfeeds: [item(5), item(4)], context: { a: 2 } })
  await store.fetchFeed({ distance: 0 })
  await store.fetchFeed({ distance: 0, context: store.getContext })
  expect(feed()).toEqual([1, 5, 4])
  expect(store.get('3')).toMatchObject({ threadhead: 1 })
  expect(Object.keys(store.users)).toEqual(['8', '9'])
})

it('drops a page that comes after another area was chosen', async () => {
  const store = useNewsfeedStore()
  fetchFeed.mockResolvedValueOnce({ newsfeeds: [item(1)], context: { a: 1 } })
  const late = store.fetchFeed({ distance: 0 })
  store.setArea({ area: 'nearby' })
  store.clearFeed()
  await late
  expect(feed()).toEqual([])
  expect(store.getContext).toBeNull()
})

it('counts nothing as new once the newest threads have been on the screen', async () => {
  const store = useNewsfeedStore()
  store.count = 3
  fetchFeed.mockResolvedValueOnce({ newsfeeds: [item(9), item(8)], context: { a: 1 } })
  fetchFeed.mockResolvedValueOnce({ newsfeeds: [item(7)], context: { a: 2 } })
  await store.fetchFeed({ distance: 0 })
  await store.fetchFeed({ distance: 0, context: store.getContext })
  await vi.waitFor(() => expect(store.count).toBe(0))
  expect(seen.mock.calls).toEqual([[9]])
})

it('puts a new thread first, and a reply into its thread', async () => {
  const store = useNewsfeedStore()
  fetchFeed.mockResolvedValue({ newsfeeds: [item(1), item(2)] })
  await store.fetchFeed({ distance: 0 })
  send.mockResolvedValueOnce(3)
  fetch.mockResolvedValueOnce(item(3))
  await store.send({ message: 'Hello' })
  expect(feed()).toEqual([3, 1, 2])

  send.mockResolvedValueOnce(4)
  fetch.mockResolvedValueOnce(item(2, { replies: [item(4, { threadhead: 2 })] }))
  await store.send({ message: 'Hello back', replyto: 2, threadhead: 2 })
  expect(feed()).toEqual([3, 1, 2])
  expect(store.get(2)?.replies).toHaveLength(1)
})

it('does not report a message as unsent when only its thread cannot be shown', async () => {
  const store = useNewsfeedStore()
  send.mockResolvedValueOnce(3)
  fetch.mockRejectedValueOnce(new Error('Offline'))
  await store.send({ message: 'Hello' })
  expect(feed()).toEqual([])
})
