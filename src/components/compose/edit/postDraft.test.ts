/*
 * Checks the way from a stored post to a draft with draftOf, and from somebody's changes back to
 * what editOf sends.
 */
import { expect, it } from 'vitest'
import type { Location } from '@/records/location'
import type { Message } from '@/records/message'
import { draftOf, editOf } from './postDraft'

const location = { id: 1, name: 'SB1 1AA', lat: 52, lng: -1 } as Location
const post = {
  type: 'Offer',
  subject: 'OFFER: Lamp (Town)',
  textbody: 'Works \\u{1f4a1}',
  item: { name: 'Lamp' },
  location,
  availableinitially: 3,
  availablenow: 2,
} as Message
const before = draftOf(post)

/**
 * Lays the changes over the old draft, as if nobody else had edited the post meanwhile.
 */
const send = (changes: Partial<typeof before>) => editOf(post, { changes, merged: { ...before, ...changes } })

it('edits emoji as people see them and sends them as they are stored', () => {
  expect(before.textbody).toBe('Works 💡')
  expect(send({ textbody: 'Bright 💡 ' })).toEqual({ textbody: 'Bright \\u{1f4a1}' })
})

it('sends what makes the subject together, and counts what was given away', () => {
  expect(send({ item: 'Red lamp' })).toEqual({ type: 'Offer', item: { name: 'Red lamp' }, location })
  // One was given away before (3 - 2), so 4 left means 4 + 1 = 5 at first.
  expect(send({ left: 4 })).toEqual({ availablenow: 4, availableinitially: 5 })
})
