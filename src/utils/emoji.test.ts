/*
 * Checks that emoji turn into codes for storing and come back unchanged.
 */
import { expect, it } from 'vitest'
import { twem, untwem } from './emoji'

it.each([
  ['Thanks 👍🏽!', 'Thanks \\u{1f44d}\\u{1f3fd}!'],
  ['👩‍💻', '\\u{1f469}\\u{200d}\\u{1f4bb}'],
  ['❤️ 🇬🇧', '\\u{2764}\\u{fe0f} \\u{1f1ec}\\u{1f1e7}'],
  ['2 chairs, #1, café £5', '2 chairs, #1, café £5'],
])('stores %s and shows it again', (typed, stored) => {
  expect(untwem(typed)).toBe(stored)
  expect(twem(stored)).toBe(typed)
})

// Hexadecimal 999999 lies above the highest code point, 10ffff, and empty braces hold no digits.
it('leaves alone what is no emoji', () => {
  expect(twem('C:\\users \\u{999999} \\u{}')).toBe('C:\\users \\u{999999} \\u{}')
})
