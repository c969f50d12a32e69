/*
 * Checks how the spammers store keeps its list in step with decisions, against a fake API whose
 * answers come in a chosen order. The cases cover a page that arrives after a decision, decisions
 * that the server first refuses and then accepts, and a report that the server refuses because the
 * person is listed already.
 */
import { expect, it, vi } from 'vitest'
import { APIError } from '@/api/errors'
import type { SpammerEntry } from '@/records/spammer'
import { useSpammersStore } from './spammers'
import { later, useFakeApi } from '@/testing/stores'

const entry = (id: number) => ({ id, user: { id, userid: 10 * id } }) as SpammerEntry
const page = (...ids: number[]) => ({ ret: 0, spammers: ids.map(entry), context: { last: ids.at(-1) } })
const ids = (entries: SpammerEntry[]) => entries.map(({ id }) => id)

it('does not bring back a decided entry with a page that was on its way, and goes on after it', async () => {
  // `late` stays open until `answer` is called, so the entry is confirmed before the page that
  // holds it arrives.
  const [late, answer] = later<ReturnType<typeof page>>()
  useFakeApi({ spammers: { fetch: vi.fn().mockReturnValue(late), patch: vi.fn() } })
  const store = useSpammersStore()
  const fetching = store.fetch({ collection: 'PendingAdd' })
  await store.confirm({ id: 1, userid: 10 })
  answer(page(1))
  // The records leave out entry 1, but the context still names it as the last, so the next page
  // starts after it.
  expect(await fetching).toEqual({ records: [], context: { last: 1 } })
  expect(store.get(1)).toBeUndefined()
})

it.each([
  ['confirm', 'patch'],
  ['whitelist', 'patch'],
  ['requestremove', 'patch'],
  ['remove', 'del'],
] as const)('%s takes an entry off its list once the server has agreed', async (action, method) => {
  // The first call fails and the second succeeds, which shows that the entry stays until then.
  const act = vi.fn().mockRejectedValueOnce(new Error('Permission denied')).mockResolvedValue(undefined)
  useFakeApi({ spammers: { fetch: vi.fn().mockResolvedValue(page(1, 2)), [method]: act } })
  const store = useSpammersStore()
  await store.fetch({ collection: 'PendingAdd' })
  await expect(store[action]({ id: 1, userid: 10 })).rejects.toThrow('Permission denied')
  expect(ids(Object.values(store.list))).toEqual([1, 2])
  await store[action]({ id: 1, userid: 10 })
  expect(ids(Object.values(store.list))).toEqual([2])
})

it("takes a colleague's report for one's own only if it says the same", async () => {
  const refusal = new APIError(
    { path: '', method: '' },
    { status: 200, data: { ret: 2 } },
    'On the list already',
  )
  const spammer = { collection: 'PendingAdd', reason: 'Asks for money' }
  useFakeApi({
    spammers: { add: vi.fn().mockRejectedValue(refusal) },
    user: { fetch: vi.fn().mockResolvedValue({ id: 10, spammer }) },
  })
  const store = useSpammersStore()
  // The space at the end of the reason doesn't make it another one, so this resolves although the
  // server refused it.
  await store.report({ userid: 10, reason: 'Asks for money ' })
  await expect(store.report({ userid: 10, reason: 'Sells watches' })).rejects.toThrow('On the list already')
})
