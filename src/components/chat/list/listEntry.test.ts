/*
 * Checks how a chat's snippet is tidied before its closing dots, including emoji codes cut short.
 */
import { expect, it } from 'vitest'
import { snippetOf } from './listEntry'

it.each([
  [undefined, '...'],
  ['null', '...'],
  ['false', '...'],
  ['Thanks \\u{1f44d}', 'Thanks 👍...'],
  ['Lovely \\\\', 'Lovely ...'],
  ['Lovely \\u{1f3', 'Lovely ...'],
  ['See you.', 'See you...'],
])('shows the snippet %s as %s', (snippet, text) => expect(snippetOf({ snippet })).toBe(text))

// The row is followed by '!', so a pattern that retried from each character would take quadratic
// time.
it.each(['.', '\\'])('shows a snippet with a long row of %s without a freeze', (character) => {
  const snippet = `${character.repeat(200_000)}!`
  expect(snippetOf({ snippet })).toBe(`${snippet}...`)
})
