/*
 * Checks that case and accents don't affect the order and that a missing name comes first.
 */
import { expect, it } from 'vitest'
import { compareNames } from './compareNames'

it('sorts names as a directory does', () => {
  // 'Ynys Môn' precedes 'ynys mona' because 'ynys mon' is the start of it.
  const names = ['Ynys Môn', 'éclair', 'Ynys Mawr', 'Ely', 'Eastbourne', 'ynys mona', null, 'Ely and Soham']
  expect(names.toSorted(compareNames)).toEqual([
    null,
    'Eastbourne',
    'éclair',
    'Ely',
    'Ely and Soham',
    'Ynys Mawr',
    'Ynys Môn',
    'ynys mona',
  ])
})
