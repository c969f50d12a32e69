/*
 * Plays two tabs: the difference between the texts of two states is put into a copy of the first,
 * which must then equal the second. The store ids matter, since `textsOf` divides records by key
 * only for functional parts.
 */
import { expect, it } from 'vitest'
import { changesBetween, putTexts, textsOf } from './savedTexts'

// When key 1 goes, `compose/messages/1` changes to undefined and is deleted, while key 2 has no
// change. A postcode is one text, so its old `area` doesn't linger.
it.each([
  ['a record that comes', { postcode: null }, { postcode: { id: 1 } }],
  ['a record that goes', { unconfirmed: { sentAt: 1 } }, { unconfirmed: undefined }],
  ['a record that is replaced', { postcode: { id: 1, area: 2 } }, { postcode: { id: 3 } }],
  ['another value', { group: 1, list: [1, 2] }, { group: null, list: [1] }],
  ['a new key', { messages: {} }, { messages: { 1: {} } }],
  ['a key that goes', { messages: { 1: { item: 'Lamp' }, 2: {} } }, { messages: { 2: {} } }],
  ['the last key', { messages: { 1: { item: 'Lamp' } } }, { messages: {} }],
])('brings another tab up to date with %s', (_, before, after) => {
  const other = structuredClone(before)
  putTexts(other, changesBetween(textsOf('compose', before), textsOf('compose', after)))
  expect(other).toEqual(after)
})

it('leaves what another tab has written in the same record', () => {
  const other = { messages: { 2: 'Kettle' } }
  // The text `{}` for `compose/messages` only creates a missing record, so key 2 stays.
  putTexts(other, changesBetween({}, textsOf('compose', { messages: { 1: 'Lamp' } })))
  expect(other).toEqual({ messages: { 1: 'Lamp', 2: 'Kettle' } })
})

it('empties a record that its store needs when nothing of it is kept', () => {
  const other = { unsent: { 1: 'Yes please' } }
  putTexts(other, changesBetween(textsOf('reply', other), {}), { unsent: {} })
  expect(other).toEqual({ unsent: {} })
})
