/*
 * Runs the queue of pending posts inside a bare component, against a fake API whose answers are
 * lined up one call at a time. Before each test the queue loads a first page with posts 50 and 40.
 * The tests then let a later answer arrive, through another fetch from the store or through the
 * app's return from hiding, and compare the ids that the queue shows.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { watchConnection } from '@/api/connection'
import type { MyGroup } from '@/records/group'
import type { Message } from '@/records/message'
import { useAuthStore } from '@/store/auth'
import { useMessagesStore } from '@/store/messages'
import { useFakeApi } from '@/testing/stores'
import { useMessagesPage } from './useMessagesPage'

enableAutoUnmount(afterEach)

/** A later id is a newer post. */
const post = (id: number, groupid = 1) =>
  ({
    id,
    groups: [{ groupid, collection: 'Pending', arrival: new Date(id * 1000).toISOString() }],
  }) as Message

const page = (context: number, ...messages: Message[]) => ({
  ret: 0,
  status: 'Success',
  messages,
  context: { after: context },
})

const fetchMessages = vi.fn()
const groupid = ref<number | null>(null)
let queue: ReturnType<typeof useMessagesPage>

const ids = () => queue.records.map(({ id }) => id)

beforeEach(async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  // This also discards answers that an earlier test lined up but didn't use; they would be served
  // first otherwise.
  fetchMessages.mockReset()
  groupid.value = null
  const session = { fetch: () => Promise.resolve({ ret: 0, status: 'Success' }) }
  const pinia = useFakeApi({ message: { fetchMessages }, session })
  const auth = useAuthStore()
  auth.setUser({ id: 1, displayname: 'Morwenna Ash' })
  // Communities 1 and 2 are one's own here, so an entry on 9 counts as one of others.
  auth.keepParts({
    groups: [1, 2].map((id) => ({ id, role: 'Owner' }) as MyGroup),
    work: { pending: 4 },
  })

  const Page = () => {
    // The composable has to run during setup; the outer variable lets the tests reach what it
    // returns.
    queue = useMessagesPage({ collection: 'Pending', groupid, work: ['pending'] })
    return () => null
  }
  mount({ setup: Page }, { global: { plugins: [pinia] } })
  fetchMessages.mockResolvedValueOnce(page(40, post(50), post(40)))
  await queue.loadMore()
})

it('drops a post that has moved to a community of others, and takes in none that another screen fetched', async () => {
  // Post 50 now has its only entry on 9, so it no longer belongs. Post 60 would belong, but the
  // queue didn't fetch it itself.
  fetchMessages.mockResolvedValueOnce(page(60, post(50, 9), post(60)))
  await useMessagesStore().fetchMessages({ collection: 'Approved' })
  expect(ids()).toEqual([40])
})

it('drops what colleagues have decided while the app was hidden', async () => {
  watchConnection()
  // The fresh page reaches down to 30 without 50, so 50 has left the queue.
  fetchMessages.mockResolvedValueOnce(page(30, post(40), post(30)))
  const visibility = vi.spyOn(document, 'visibilityState', 'get')
  for (const state of ['hidden', 'visible'] as const) {
    visibility.mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
    await flushPromises()
  }
  expect(ids()).toEqual([40, 30])
})
