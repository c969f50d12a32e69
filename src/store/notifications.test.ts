/*
 * Tests how the notifications store keeps its unread count and its seen marks when reads, repeated
 * calls and newly arrived notifications overlap. The fake API lists notifications in chunks and
 * gives an unread count of 2 unless a test sets another.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { Notification } from '@/records/newsfeed'
import type { Me } from '@/records/user'
import { useAuthStore } from './auth'
import { useNotificationsStore } from './notifications'
import { later, useFakeApi } from '@/testing/stores'

const notification = (id: number, hour = id): Notification => ({
  id,
  type: 'AboutMe',
  seen: false,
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

it('counts a notification as read once', async () => {
  const store = useNotificationsStore()
  list.mockResolvedValue(chunk(2, 9, 8))
  await store.updateNotifications()
  await store.fetchPage({})
  await store.seen({ id: 9 })
  // The first call takes the count from 2 to 1; the second finds 9 already seen and leaves it.
  await store.seen({ id: 9 })
  expect(store.unreadCount).toBe(1)
})

it('drops a count that was requested before all were marked as read', async () => {
  const [count, answer] = later<number>()
  list.mockResolvedValue(chunk(2, 9))
  useFakeApi({ notification: { list, count: () => count, allSeen: vi.fn() } })
  const store = useNotificationsStore()
  await store.fetchPage({})
  const counting = store.count()
  await store.allSeen()
  // The count of 6 dates from before the marking, so it must be ignored when it arrives at last.
  answer(6)
  await counting
  expect(store.unreadCount).toBe(0)
})

it('leaves a notification new that came after the list when all are marked as read', async () => {
  const store = useNotificationsStore()
  // The store knows 7 and 8 when 9 turns up in the second answer, so only those two may be marked.
  list.mockResolvedValueOnce(chunk(2, 8, 7)).mockResolvedValue(chunk(2, 9, 8, 7))
  await store.fetchPage({})
  await store.allSeen()
  expect([9, 8, 7].map((id) => store.get(id)?.seen)).toEqual([false, true, true])
})
