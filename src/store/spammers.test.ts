import { expect, it, vi } from 'vitest'
import type { SpammerEntry } from '@/records/spammer'
import { useSpammersStore } from './spammers'
import { useFakeApi } from '@/testing/stores'

const entry = (id: number) => ({ id, user: { id, userid: 10 * id } }) as SpammerEntry
const page = (...ids: number[]) => ({ ret: 0, spammers: ids.map(entry), context: { last: ids.at(-1) } })
const ids = (entries: SpammerEntry[]) => entries.map(({ id }) => id)

it('goes on where the last page ended, and drops a page that comes after the list was cleared', async () => {
  let answer!: (late: object) => void
  const fetch = vi
    .fn()
    .mockResolvedValueOnce(page(1))
    .mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
    .mockResolvedValueOnce(page(7))
  useFakeApi({ spammers: { fetch } })
  const store = useSpammersStore()
  await store.fetch({ collection: 'PendingAdd' })
  const late = store.fetch({ collection: 'PendingAdd' })
  expect(fetch.mock.lastCall![0]).toMatchObject({ context: { last: 1 } })

  store.clear()
  await store.fetch({ collection: 'Spammer' })
  answer(page(2))
  await late
  expect([store.list('PendingAdd'), ids(store.list('Spammer'))]).toEqual([[], [7]])
  expect(store.getContext).toEqual({ last: 7 })
})

it.each([
  ['confirm', 'patch'],
  ['whitelist', 'patch'],
  ['requestremove', 'patch'],
  ['remove', 'del'],
] as const)('%s takes an entry off its list once the server has agreed', async (action, method) => {
  const act = vi.fn().mockRejectedValueOnce(new Error('Permission denied')).mockResolvedValue(undefined)
  useFakeApi({ spammers: { fetch: vi.fn().mockResolvedValue(page(1, 2)), [method]: act } })
  const store = useSpammersStore()
  await store.fetch({ collection: 'PendingAdd' })
  await expect(store[action]({ id: 1, userid: 10 })).rejects.toThrow('Permission denied')
  expect(ids(store.list('PendingAdd'))).toEqual([1, 2])
  await store[action]({ id: 1, userid: 10 })
  expect(ids(store.list('PendingAdd'))).toEqual([2])
})
