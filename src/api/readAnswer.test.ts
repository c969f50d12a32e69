/*
 * Checks that readAnswer turns numeric text into numbers in the fields it knows and leaves other
 * values alone. The first test converts fields at several depths, the table lists answers that
 * must come back unchanged, and the last test takes direction characters out of names.
 */
import { expect, it } from 'vitest'
import { readAnswer } from './readAnswer'

it('reads ids, flags and counts that came as text', () => {
  const answer = {
    ret: '0',
    messages: [{ id: '12', heldby: null, promised: '0', lat: '-1.50', fromuser: { modmails: '3' } }],
    chatrooms: [{ id: '1', user1: '5', refmsgids: ['7', '8'] }],
    group: { settings: { closed: '0', duplicates: { offer: '14' } }, facebook: [{ uid: '2', valid: '1' }] },
  }
  expect(readAnswer(answer)).toEqual({
    ret: 0,
    messages: [{ id: 12, heldby: null, promised: 0, lat: -1.5, fromuser: { modmails: 3 } }],
    chatrooms: [{ id: 1, user1: 5, refmsgids: [7, 8] }],
    group: { settings: { closed: 0, duplicates: { offer: 14 } }, facebook: [{ uid: 2, valid: 1 }] },
  })
})

it.each([
  ['what the server wants back as it came', { context: { id: '5' }, persistent: { id: '1', series: '2' } }],
  ['settings that the app does not know', { settings: { rows: '3', theme: { id: '1' } } }],
  ['free text', { messages: [{ subject: '12' }], user: { displayname: '1', phone: '07700900123' } }],
  ["a community's own words", { group: { settings: { keywords: { offer: '1' } } } }],
  ['the lines of a note', { comments: [{ user1: '5', user2: '6' }] }],
  ['the ids of other networks', { group: { facebook: [{ id: '123' }] }, id: '10150000000000001' }],
  ['a text where others have a flag', { reviewed: '2026-05-01T10:00:00Z', deleted: '', happiness: 'Fine' }],
])('leaves %s', (_, answer) => {
  // readAnswer changes its argument in place, so without the clone the answer would be compared
  // with itself and the test could not fail.
  expect(readAnswer(structuredClone(answer))).toEqual(answer)
})

it('drops what would turn round the text beside a name', () => {
  // The names lose U+202E, U+2067 and U+200F. The message keeps its character because it isn't a
  // name field, and context is left alone as a whole.
  const chat = { name: 'Sam\u202e', user1: { displayname: '\u2067Sam\u200f' }, message: '\u202eHi' }
  expect(readAnswer({ chatroom: chat, context: { name: '\u202e' } })).toEqual({
    chatroom: { name: 'Sam', user1: { displayname: 'Sam' }, message: '\u202eHi' },
    context: { name: '\u202e' },
  })
})
