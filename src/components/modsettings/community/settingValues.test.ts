/*
 * Pins down how settings are read and written by path, how stored flags are read, and when the
 * usual rules stand in for missing ones.
 */
import { expect, it } from 'vitest'
import { getDeep, inForce, isOn, setDeep } from './settingValues'

it('sets one value in a copy, and keeps the others', () => {
  const held = { closed: 0, duplicates: { offer: 14, wanted: 7 } }
  expect(setDeep(held, ['duplicates', 'offer'], 28)).toEqual({
    closed: 0,
    duplicates: { offer: 28, wanted: 7 },
  })
  expect(held.duplicates.offer).toBe(14)
})

// Each inner array is one argument list, so the last row passes an empty array. That counts as an
// object too, but spreading it adds no keys, and the result is a plain object.
it.each([[undefined], [null], [[]]])(
  'reads nothing and writes an object where the path holds %j',
  (keywords) => {
    expect(getDeep({ keywords }, ['keywords', 'offer'])).toBeUndefined()
    expect(setDeep({ keywords }, ['keywords', 'offer'], 'GIVING')).toEqual({ keywords: { offer: 'GIVING' } })
  },
)

it('reads flags in all their stored forms', () => {
  expect([true, 1, '1'].filter((flag) => !isOn(flag))).toEqual([])
  expect([false, 0, '0', '', null, undefined].filter(isOn)).toEqual([])
})

it('shows and saves the usual rules where a community has none of its own', () => {
  const usual: [string, object] = ['duplicates', { check: 1, offer: 31, wanted: 31 }]
  expect(setDeep(inForce({ closed: 0 }, usual), ['duplicates', 'offer'], 14)).toEqual({
    closed: 0,
    duplicates: { check: 1, offer: 14, wanted: 31 },
  })
  // A stored part is taken whole: `offer` and `wanted` stay absent instead of being filled in from
  // the usual rules.
  expect(inForce({ duplicates: { check: 0 } }, usual)).toEqual({ duplicates: { check: 0 } })
})
