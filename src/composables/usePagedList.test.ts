/*
 * Drives the paged list against a small fake server, and checks what it shows, how many requests
 * it makes and how it recovers. The fake `fetch` serves ids in the server's order, below the last
 * one of the context, and copies each row into a reactive cache, which the list reads through
 * `get`. Changing the server's ids changes the count, and a higher count makes the list look for
 * new records. Only interval timers are faked, so promises settle as usual and a test waits for
 * them before it reads the result.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, reactive, ref, type EffectScope } from 'vue'
import type { Context } from '@/records/common'
import { useAuthStore } from '@/store/auth'
import { pageOf } from '@/store/helpers/cache'
import { later, useFakeApi } from '@/testing/stores'
import { usePagedList } from './usePagedList'

type Row = { id: number; done?: boolean }

/**
 * Owns the watchers and the interval of the list under test, so that stopping it after a test
 * keeps them from acting in the next one.
 */
let scope: EffectScope

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  useFakeApi({})
  scope = effectScope()
})

afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

/** A list with pages of two, of which the first is loaded. */
async function setUp(...held: number[]) {
  // The ids must be given from high to low, since a page is simply the first ids below the last
  // one served.
  const server = ref(held)
  const groupid = ref(1)
  const cache = reactive<Record<number, Row>>({})
  const fetch = vi.fn(async ({ context, limit }: { context: Context | null; limit: number }) => {
    // Without a context nothing limits the ids, so reading starts at the top. After [30, 20] the
    // context holds 20, and the next page begins with 10.
    const below = Number(context?.last ?? Infinity)
    const rows = server.value
      .filter((id) => id < below)
      .slice(0, limit)
      .map((id) => (cache[id] = { id }))
    return pageOf<Row>(rows, { last: rows.at(-1)?.id }, context)
  })
  const list = scope.run(() =>
    usePagedList({
      // Each run builds a new object, and 1 and -1 give equal values. That lets a test tell a
      // changed filter from one that was merely worked out again.
      query: () => ({ groupid: Math.abs(groupid.value) }),
      fetch,
      get: (id) => cache[id],
      belongs: ({ done }) => !done,
      count: () => server.value.length,
      limit: 2,
    }),
  )!
  await list.loadMore()

  // Leaves the cache alone, so an id that is gone from the server can still be read through `get`.
  // A higher count starts a check, which the flush lets finish.
  async function serve(...ids: number[]) {
    server.value = ids
    await flushPromises()
  }
  return { list, fetch, cache, groupid, serve, ids: () => list.records.map(({ id }) => id) }
}

it('asks once for each page, and ends at an empty one', async () => {
  const { list, fetch, ids } = await setUp(30, 20, 10)
  // The second call joins the request of the first, so with the one from `setUp` there are two.
  // The short page [10] doesn't end the list; only the empty third page does, and the call after
  // that sends nothing.
  await Promise.all([list.loadMore(), list.loadMore()])
  expect([ids(), list.ended, fetch.mock.calls.length]).toEqual([[30, 20, 10], false, 2])
  await list.loadMore()
  await list.loadMore()
  expect([list.ended, fetch.mock.calls.length]).toEqual([true, 3])
})

it('keeps its records after a failure, and retries the same page', async () => {
  const { list, fetch, ids } = await setUp(30, 20, 10)
  // `loadMore` keeps the error in `failure` instead of rejecting. The context hasn't moved, so the
  // next call asks for the page below 20 again.
  fetch.mockRejectedValueOnce(new Error('Offline'))
  await list.loadMore()
  expect([ids(), list.ended, list.failure]).toEqual([[30, 20], false, new Error('Offline')])
  await list.loadMore()
  expect([ids(), list.failure]).toEqual([[30, 20, 10], undefined])
})

it('drops what leaves the store or no longer belongs, and does not list it again', async () => {
  const { cache, ids } = await setUp(30, 20, 10)
  delete cache[30]
  cache[20]!.done = true
  // The watcher has to shorten the list before 30 comes back. Without this wait the list would
  // still hold 30 and show it in its old place.
  await flushPromises()
  cache[30] = { id: 30 }
  expect(ids()).toEqual([])
})

it.each(['filter', 'person'])('starts anew for another %s, and drops the late page', async (change) => {
  const { list, fetch, groupid, ids } = await setUp(30, 20, 10)
  const [late, answer] = later<ReturnType<typeof pageOf<Row>>>()
  fetch.mockReturnValueOnce(late)
  // Not awaited, because the second page has to be under way when the list starts anew.
  void list.loadMore()
  if (change === 'filter') groupid.value = 2
  else useAuthStore().setUser({ id: 7, displayname: 'Mo' })
  await flushPromises()
  expect(ids()).toEqual([])
  await list.loadMore()
  // If this late page were taken, its missing context would end the list. Its request is stale by
  // now, so `ended` stays false.
  answer({ records: [], context: null })
  await flushPromises()
  expect([ids(), list.ended]).toEqual([[30, 20], false])
})

it('stays as it is when its filters are worked out again with the same values', async () => {
  const { groupid, ids } = await setUp(30, 20, 10)
  groupid.value = -1
  await flushPromises()
  expect(ids()).toEqual([30, 20])
})

it('holds back new records until they are asked for, and goes on where it was', async () => {
  const { list, serve, ids } = await setUp(30, 20, 10)
  // The count rises from 3 to 6 and starts a check, which reads [60, 50] and [40, 30] and stops at
  // the known 30. The three above it wait, and the next page still continues below 20.
  await serve(60, 50, 40, 30, 20, 10)
  expect([ids(), list.newCount]).toEqual([[30, 20], 3])
  list.showNew()
  await list.loadMore()
  expect([ids(), list.newCount]).toEqual([[60, 50, 40, 30, 20, 10], 0])
})

it('forgets a new record that has left before it was shown', async () => {
  const { list, serve, ids } = await setUp(30, 20, 10)
  await serve(60, 50, 40, 30, 20, 10)
  // The count stays at 6, so the check is called by hand. It reads [70, 50]: 60 should have come
  // before 50 and is dropped, while 40 lies beyond what was read and goes on waiting.
  await serve(70, 50, 40, 30, 20, 10)
  await list.checkForNew()
  expect(list.newCount).toBe(3)
  list.showNew()
  expect(ids()).toEqual([70, 50, 40, 30, 20])
})

it('finds a record that came while another went', async () => {
  const { list, serve } = await setUp(30, 20)
  // The count is 2 before and after, so only the interval can find 40.
  await serve(40, 30)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(list.newCount).toBe(1)
})

it('takes nothing for new that only comes next when others have dealt with all that is listed', async () => {
  const { list, serve } = await setUp(60, 50, 40, 30, 20, 10)
  // Both listed records, 60 and 50, are gone. The check asks what follows 50, gets 40, and so
  // knows that 40 belongs to the next page and isn't new.
  await serve(40, 30, 20, 10)
  await list.checkForNew()
  expect(list.newCount).toBe(0)
  await serve(70, 40, 30, 20, 10)
  await list.checkForNew()
  expect(list.newCount).toBe(1)
})

it('finds a counted record that sorts far down a list that has ended', async () => {
  const { list, serve } = await setUp(40, 30, 20)
  while (!list.ended) await list.loadMore()
  // Meeting 40 and 30 isn't enough here: three known ids against a count of 4 mean that one is
  // missing, so the check reads on to 10.
  await serve(40, 30, 20, 10)
  expect(list.newCount).toBe(1)
})

it('starts anew instead of leaving a gap after very many new records', async () => {
  const { list, serve, ids } = await setUp(2, 1)
  // A check gives up after five pages of two, at 21, without meeting 2 or 1. Adding those ten
  // would hide the gap from 20 to 3, so `showNew` empties the list instead.
  await serve(...Array.from({ length: 30 }, (_, n) => 30 - n))
  list.showNew()
  await list.loadMore()
  expect(ids()).toEqual([30, 29])
})

it('loads all from the newest, and is left alone when that fails', async () => {
  const { list, fetch, serve, ids } = await setUp(30, 20, 10)
  await serve(30, 25, 10)
  // The list is only replaced once all pages have come, so a failure on the way leaves [30, 20]
  // standing.
  fetch.mockRejectedValueOnce(new Error('Offline'))
  await expect(list.loadAll()).rejects.toThrow('Offline')
  expect(ids()).toEqual([30, 20])
  await list.loadAll()
  expect([ids(), list.ended]).toEqual([[30, 25, 10], true])
})

it.each([
  { what: 'drops what has left, and holds back what is new', server: [50, 40, 20, 10, 5], newCount: 1 },
  { what: 'shows what follows when all has left', server: [25, 15, 5], expected: [25, 15, 5] },
  { what: 'reads on below many new records', server: [90, 80, 70, 60, 50, 40, 30, 20, 10, 5], newCount: 5 },
  { what: 'keeps a card that is in use', server: [40, 10, 5], inUse: 30, expected: [40, 30, 10, 5] },
])(
  '$what when it is read again, and goes on from there',
  async ({ server, inUse, newCount = 0, ...given }) => {
    // The first `newCount` ids of the server are the ones held back, so the rest is what the list
    // should show.
    const expected = given.expected ?? server.slice(newCount)
    const { list, fetch, serve, ids } = await setUp(40, 30, 20, 10, 3)
    await list.loadMore()
    list.inUse.add(inUse)
    await serve(...server, 3, 2, 1)
    fetch.mockClear()
    const reading = list.refresh()
    // Called while the list is being read again, this waits for that reading instead of sending a
    // request of its own, which would start from an outdated context.
    const nextPage = list.loadMore()
    expect(ids()).toEqual([40, 30, 20, 10])
    await Promise.all([reading, nextPage])
    expect([ids().slice(0, 3), list.newCount]).toEqual([expected.slice(0, 3), newCount])
    expect(fetch.mock.calls.length).toBeLessThan(4)
    // Loading to the end shows that the context fits the new list: a wrong one would skip or
    // repeat ids.
    while (!list.ended) await list.loadMore()
    expect(ids()).toEqual([...expected, 3, 2, 1])
  },
)

it('reads a list of hundreds again in two requests, and changes nothing when that fails', async () => {
  const { list, fetch, ids } = await setUp(...Array.from({ length: 300 }, (_, n) => 300 - n))
  await list.loadAll()
  const before = [...list.records]
  fetch.mockClear()
  fetch.mockRejectedValueOnce(new Error('Offline'))
  await expect(list.refresh()).rejects.toThrow('Offline')
  expect(list.records).toEqual(before)
  // The list had ended, so 301 records are asked for. 300 come, and a request for one more finds
  // the end. With the failed request that makes three.
  await list.refresh()
  expect([ids().length, list.ended, fetch.mock.calls.length]).toEqual([300, true, 3])
})

it('retries a failed page after a sign-in that had expired', async () => {
  const auth = useAuthStore()
  const user = { id: 1, displayname: 'Morwenna Ash' }
  auth.setNeedsLogin(true)
  // Signed in before the list exists, since a change of person would empty it. Signing in again as
  // the same user must only retry the failed page.
  auth.setUser(user)
  const { list, fetch, ids } = await setUp(30, 20, 10)
  auth.expire()
  fetch.mockRejectedValueOnce(new Error('Signed out'))
  await list.loadMore()
  auth.setUser(user)
  await flushPromises()
  expect([ids(), list.failure]).toEqual([[30, 20, 10], undefined])
})
