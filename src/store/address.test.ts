/*
 * Checks that a new address ends up selected and listed by either of two ways: from the id that
 * the server returns, or by finding it in the address book when that id never arrives.
 */
import { expect, it, vi } from 'vitest'
import { OutcomeUnknownError } from '@/api/errors'
import { useFakeApi } from '@/testing/stores'
import { useAddressStore } from './address'

const address = (id: number) => ({ id, singleline: `House ${id}`, multiline: `House\n${id}` })

it.each([
  ['while the book is read again', 3, async () => 8, () => new Promise<never>(() => {})],
  [
    'when the answer is lost',
    4,
    () => Promise.reject(new OutcomeUnknownError('')),
    async () => [address(7), address(8)],
  ],
])('selects a new address %s', async (_, pafid, add, fetch) => {
  // The first reading gives only address 7. Later readings follow the case: one never settles, the
  // other brings 7 and 8, where 8 is recognised by the line "House 8" of the chosen postal
  // address.
  const book = vi
    .fn()
    .mockResolvedValueOnce([address(7)])
    .mockImplementation(fetch)
  useFakeApi({
    address: { add, fetch: book, fetchProperties: async () => [{ id: pafid, singleline: 'House 8' }] },
  })
  const store = useAddressStore()
  await Promise.all([store.fetch(), store.fetchProperties({ postcodeid: 1 })])
  // Not awaited, because in the first case the second reading of the book never ends; the
  // selection alone shows success.
  void store.add({ pafid })
  await vi.waitFor(() => expect(store.selected).toBe(8))
  expect(store.list.map(({ singleline }) => singleline)).toEqual(['House 7', 'House 8'])
})
