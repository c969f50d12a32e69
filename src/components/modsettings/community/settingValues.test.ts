import { expect, it } from 'vitest'
import { getDeep, isOn, setDeep } from './settingValues'

it('sets one value in a copy, and keeps the others', () => {
  const held = { closed: 0, duplicates: { offer: 14, wanted: 7 } }
  expect(setDeep(held, ['duplicates', 'offer'], 28)).toEqual({
    closed: 0,
    duplicates: { offer: 28, wanted: 7 },
  })
  expect(held.duplicates.offer).toBe(14)
})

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
