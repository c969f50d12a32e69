/*
 * Checks that a group's entry shows both names only if they differ in more than case, hyphens,
 * underscores and spaces.
 */
import { expect, it } from 'vitest'
import { entryText } from './groupNames'

it.each([
  ['Upper-Ash_Trovana', 'upper ash trovana', 'Upper-Ash_Trovana'],
  ['Birchley', 'Birchley Trovana', 'Birchley / Birchley Trovana'],
  ['Birchley', '', 'Birchley'],
])('lists %s, shown as "%s", as %s', (nameshort, namedisplay, text) => {
  expect(entryText({ nameshort, namedisplay })).toBe(text)
})
