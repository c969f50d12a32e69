import { beforeEach, expect, it, vi } from 'vitest'
import type { Notification } from '@/records/newsfeed'
import type { Me } from '@/records/user'
import { useAuthStore } from './auth'
import { useNotificationsStore } from './notifications'
import { useFakeApi } from '@/testing/stores'

const notification = (id: number, hour = id): Notification => ({
  ...{ id, type: 'AboutMe', seen: false },
  timestamp: new Date(Date.UTC(2024, 2, 4, hour)).toISOString(),
})

const chunk = (next: number, ...ids: number[]) => ({
  notifications: ids.map((id) => notification(id)),
  context: { next },
})

const list = vi.fn()

beforeEach(() => {
  vi.resetAllMocks()
  const seen = vi.fn().mockResolvedValue({ ret: 0 })
  useFakeApi({ notification: { list, seen, count: async () => 2 } })
  useAuthStore().user = { id: 5 } as Me
})

const count = () => useNotificationsStore().getCurrentList.length

it('gives both of the requests of an opening menu the same chunk', async () => {
  const store = useNotificationsStore()
  list.mockResolvedValueOnce(chunk(2, 9, 8)).mockResolvedValueOnce(chunk(4, 7, 6))
  await Promise.all([store.fetchNextListChunk(), store.fetchNextListChunk()])
  expect(count()).toBe(2)
  await store.fetchNextListChunk()
  expect(count()).toBe(4)
  expect(list).toHaveBeenLastCalledWith({ context: { next: 2 } })
})

it('drops a chunk that comes after the list was cleared', async () => {
  const store = useNotificationsStore()
  list.mockResolvedValueOnce(chunk(4, 7, 6)).mockResolvedValueOnce(chunk(2, 9, 8))
  const late = store.fetchNextListChunk()
  store.clear()
  await Promise.all([late, store.fetchNextListChunk()])
  expect(store.getCurrentListInDescendingDateOrder.map(({ id }) => id)).toEqual([9, 8])
})

it('goes on with the second chunk after the poll has brought the first', async () => {
  const store = useNotificationsStore()
  list.mockResolvedValueOnce(chunk(2, 9, 8)).mockResolvedValueOnce(chunk(4, 7, 6))
  await store.updateNotifications()
  expect(store.getUnreadCount).toBe(2)
  await store.fetchNextListChunk()
  expect(count()).toBe(4)
})

it('counts a notification as read once', async () => {
  const store = useNotificationsStore()
  list.mockResolvedValue(chunk(2, 9, 8))
  await store.updateNotifications()
  await store.seen({ id: 9 })
  await store.seen({ id: 9 })
  expect(store.getUnreadCount).toBe(1)
})
