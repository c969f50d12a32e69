/*
 * Follows findThreadHead from item 1 through a fake fetch, and checks both the result and the
 * number of requests.
 */
import { expect, it, vi } from 'vitest'
import { findThreadHead } from './findThreadHead'

// In the loop, 3 - id leads from 1 to 2 and back to 1, which ends the walk after two fetches.
it.each<[string, (id: number) => number | undefined, number | null, number]>([
  ['a head', (id) => id, 1, 1],
  ['a reply', () => 7, 7, 2],
  ['a refused item', () => undefined, null, 1],
  ['a loop', (id) => 3 - id, null, 2],
  ['an endless chain', (id) => id + 1, null, 99],
])('follows %s', async (_, headOf, expected, fetches) => {
  const fetch = vi.fn(async ({ id }: { id: number }) => {
    const threadhead = headOf(id)
    return threadhead ? { id, threadhead, type: 'Message', added: '' } : undefined
  })
  expect(await findThreadHead(1, fetch)).toBe(expected)
  expect(fetch).toHaveBeenCalledTimes(fetches)
})
