/*
 * Checks that the order in which requests and changes began, not the order in which answers
 * arrive, decides what a cache holds. Each test starts with record 1 in a fresh reactive cache and
 * takes a number with `beginRequest` before the competing step.
 */
import { reactive } from 'vue'
import { beforeEach, expect, it } from 'vitest'
import type { Stored } from '@/records/common'
import { addFields, beginRequest, change, drop, keep, keepOnly, type Cache } from './cache'

interface Thing extends Stored {
  id: number
  name?: string
  notes?: string
}

let cache: Cache<Thing>

beforeEach(() => {
  cache = reactive({})
  keep(cache, [{ id: 1, name: 'Old' }], beginRequest())
})

it.each([
  ['a change', () => change(cache, 1, { name: 'New' }), { name: 'New' }],
  ['a later request', () => keep(cache, [{ id: 1, name: 'New' }], beginRequest()), { name: 'New' }],
  ['a removal', () => drop(cache, 1), undefined],
])('does not let a late answer undo %s', (_, act, expected) => {
  const began = beginRequest()
  act()
  const found = keep(cache, [{ id: 1, name: 'Old' }], began)
  expect(found).toEqual(expected ? [expect.objectContaining(expected)] : [])
  expect(cache[1]?.name).toBe(expected?.name)
})

it('takes from a late answer the fields that the newer one did not hold', () => {
  const began = beginRequest()
  change(cache, 1, { name: 'New' })
  // The answer is late, so it is the older side in `addFields`: the cached name wins, and only the
  // notes are added.
  keep(cache, [{ id: 1, name: 'Old', notes: 'Fragile' }], began, addFields)
  expect(cache[1]).toMatchObject({ name: 'New', notes: 'Fragile' })
})

it('drops what a whole list leaves out, but not what has come since it was asked for', () => {
  const began = beginRequest()
  keep(cache, [{ id: 2 }], beginRequest())
  keepOnly(cache, [{ id: 3 }], began)
  // Record 1 was asked for before `began` and goes; record 2 came after it and stays, though the
  // list lacks it.
  expect(Object.keys(cache)).toEqual(['2', '3'])
})
