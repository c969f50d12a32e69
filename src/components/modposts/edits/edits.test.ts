/*
 * Checks how a list of edits, newest first, becomes one change to review, and how photos are
 * marked as added or removed.
 */
import { expect, it } from 'vitest'
import type { Message, MessageEdit } from '@/records/message'
import { changesToReview, marksOf } from './edits'

/**
 * Edits wait for review unless they say otherwise, since their own values are spread last.
 */
const changes = (edits: Partial<MessageEdit>[], textbody: string | null = 'Now') =>
  changesToReview({ textbody, edits: edits.map((edit) => ({ reviewrequired: 1, ...edit })) } as Message)

// The subject runs from A, in the last entry, to C, in the second. The first entry does not wait,
// so its X and Y are ignored. The new body is the text of the post itself.
it('spans all the edits that wait, from the oldest text to the newest', () => {
  expect(
    changes([
      { reviewrequired: 0, oldsubject: 'X', newsubject: 'Y', oldtext: 'X' },
      { oldsubject: 'B', newsubject: 'C', oldtext: 'Later' },
      { oldsubject: 'A \\u{1f35e}', newsubject: 'B', oldtext: 'First' },
    ]),
  ).toEqual({ subject: { old: 'A 🍞', new: 'C' }, body: { old: 'First', new: 'Now' } })
})

it('tells a text that was emptied or filled from one that was left alone', () => {
  expect(changes([{ oldtext: 'Gone', newtext: '' }], '').body).toEqual({ old: 'Gone', new: '' })
  expect(changes([{ oldtext: null, newtext: 'Now' }]).body).toEqual({ old: '', new: 'Now' })
  // With null before and nothing after, neither side is a text, so there is no change of the body.
  expect(changes([{ oldsubject: 'A', newsubject: 'B', oldtext: null }]).body).toBeUndefined()
})

it('marks a photo that one edit added and another removed with both, whether they wait or not', () => {
  const edits: MessageEdit[] = [
    { reviewrequired: 1, oldimages: '[1,2]', newimages: '[2]' },
    { reviewrequired: 0, newimages: '[1]' },
    { reviewrequired: 1, oldimages: 'unreadable' },
  ]
  // The first edit removed photo 1 and the second added it. The list that cannot be parsed counts
  // as empty.
  expect(marksOf(1, edits)).toEqual({ added: true, removed: true })
  expect(marksOf(2, edits)).toEqual({ added: false, removed: false })
})

it('finds no changes when the server sends null for the edits', () => {
  // `toEqual` passes over keys that are undefined, so a subject and a body without a value match
  // the empty object.
  expect(changesToReview({ textbody: 'Now', edits: null } as Message)).toEqual({})
  expect(marksOf(1, null)).toEqual({ added: false, removed: false })
})
