/*
 * Checks that drafts decode and encode emoji, and that text from a photo doesn't replace what was
 * typed.
 */
import { expect, it } from 'vitest'
import { EVENTS } from '../kinds'
import { draftOf, fillFromPhoto, textsOf } from './draft'

it('edits emoji as emoji, and stores them as codes', () => {
  const draft = draftOf(EVENTS, { id: 1, title: 'Toys', description: 'A \\u{1f9f8}', dates: [], groups: [] })
  expect(draft.description).toBe('A 🧸')
  draft.title = ' Toys 🎈 '
  expect(textsOf(EVENTS, draft)).toMatchObject({ title: 'Toys \\u{1f388}', description: 'A \\u{1f9f8}' })
})

// Without a line break, as in the second case, no title can be split off, so the whole text
// becomes the description.
it.each([
  ['Fair\nAll day\nFree', {}, { title: 'Fair', description: 'All day\nFree' }],
  ['All day', {}, { title: '', description: 'All day' }],
  ['Fair\nAll day', { title: 'Fete', description: 'Mine' }, { title: 'Fete', description: 'Mine' }],
])('fills only what is empty from the text %j in a photo', (text, typed, expected) => {
  const draft = { ...draftOf(EVENTS), ...typed }
  fillFromPhoto(draft, text)
  expect(draft).toMatchObject(expected)
})
