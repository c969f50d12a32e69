/*
 * Runs usePostList on its own against a fake message API, with map entries that the tests can
 * replace. The tests cover loading in batches, the change from one set of entries to another,
 * failed requests and the second reading of posts whose state may have changed.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import type { MessageQuery } from '@/api/MessageAPI'
import type { MapMessage, Message } from '@/records/message'
import { later, useFakeApi } from '@/testing/stores'
import { usePostList } from './usePostList'

const entriesOf = (...ids: number[]) => ids.map((id) => ({ id }) as MapMessage)
const postOf = ({ id }: MessageQuery) =>
  ({ id, subject: `Item ${id}`, groups: [{ groupid: 1, collection: 'Approved' }] }) as Message

async function open(answer = async (query: MessageQuery) => postOf(query)) {
  const fetch = vi.fn(answer)
  useFakeApi({ message: { fetch } })
  // Seven entries make one full batch of five and a rest of two.
  const entries = shallowRef(entriesOf(1, 2, 3, 4, 5, 6, 7))
  // The scope gives the composable's watchers an owner, as there is no component here.
  const list = effectScope().run(() =>
    usePostList(() => entries.value, { searching: () => false, firstCount: () => 0 }),
  )!
  await flushPromises()
  return { list, entries, fetch, ids: () => list.records.map(({ id }) => id) }
}

it('fetches five posts at a time, and keeps its place when the map reports the same ones', async () => {
  const { list, entries, fetch, ids } = await open()
  expect(fetch).toHaveBeenCalledTimes(5)
  await list.loadMore()
  // A new array with the same ids sets off a change, but must not send the list back to its first
  // batch.
  entries.value = [...entries.value]
  await flushPromises()
  expect([ids().length, list.ended]).toEqual([7, true])
})

it('keeps the old cards until the new ones are there, and drops a late answer', async () => {
  const { entries, fetch, ids } = await open()
  const [slow, answer] = later<Message>()
  // Only the next request, the one for post 20, waits for `answer`. Later ones are answered at
  // once.
  fetch.mockReturnValueOnce(slow)
  entries.value = entriesOf(20)
  await flushPromises()
  expect(ids()).toEqual([1, 2, 3, 4, 5])
  entries.value = entriesOf(30)
  await flushPromises()
  // Post 30 has replaced 20 by now, so this answer belongs to a list that is no longer wanted.
  answer(postOf({ id: 20 }))
  await flushPromises()
  expect(ids()).toEqual([30])
})

it('passes over one post that fails, but reports it when all do', async () => {
  const { list, fetch, ids } = await open(async (query) => {
    if ([2, 6, 7].includes(Number(query.id))) throw new Error('Offline')
    return postOf(query)
  })
  // Four of the first five posts arrived, so the failure of post 2 is not reported.
  expect([ids(), list.failure]).toEqual([[1, 3, 4, 5], undefined])
  await list.loadMore()
  // The second batch holds only 6 and 7, and both fail. The list must not count as ended, or the
  // next call could not try them again.
  expect([list.failure, list.ended]).toEqual([new Error('Offline'), false])
  fetch.mockImplementation(async (query) => postOf(query))
  await list.loadMore()
  expect(ids()).toEqual([1, 3, 4, 5, 6, 7])
})

it('reads again what is promised or was taken, also when the map reports the same posts', async () => {
  const { entries, fetch } = await open(async (query) => ({ ...postOf(query), promised: query.id === 1 }))
  // This forgets the calls of the first load but keeps the answers.
  fetch.mockClear()
  entries.value = entries.value.map((entry) => ({
    ...entry,
    promised: entry.id === 2,
    successful: entry.id === 3,
  }))
  await flushPromises()
  // Post 1 is promised by its own record, 2 by the new entry, and 3 is now taken. Posts 4 and 5
  // have no such sign and are not fetched again.
  expect(fetch.mock.calls.map(([{ id }]) => id)).toEqual([1, 2, 3])
})
