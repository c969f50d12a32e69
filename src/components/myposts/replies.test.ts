/*
 * Checks which replies are listed and in what order, and which repliers get a mark when compared
 * with the others.
 */
import { expect, it } from 'vitest'
import type { Message } from '@/records/message'
import type { User } from '@/records/user'
import { marksOf, repliersOf, sortedReplies } from './replies'

/**
 * The chat's id doubles as the member's id, so both lists can be compared by the same numbers.
 */
const reply = (chatid: number, day: number) => ({ chatid, user: { id: chatid }, lastdate: `2024-03-0${day}` })

it('lists each replier once, unread chats first, and nobody whose account is gone', () => {
  const replies = [reply(1, 1), reply(2, 2), reply(3, 3), reply(1, 1), { chatid: 4 }]
  const message = { replies } as Message
  expect(repliersOf(message).map(({ id }) => id)).toEqual([1, 2, 3])
  // Chat 1 has two unread messages and leads despite the oldest date; 3 and 2 have none and go by
  // date.
  expect(sortedReplies(message, (id) => (id === 1 ? 2 : 0)).map(({ chatid }) => chatid)).toEqual([1, 3, 2])
})

const thumbs = (Up: number, Down: number) => ({ ratings: { Up, Down } })

// Thumbs of 10 and 5 give a share down of 0.33, which loses to 0 from 3 and 0. A distance of 0
// counts, but a reply time of 0 means unknown.
it.each([
  ['a single replier', [{ milesaway: 1 }], [[]]],
  ['the earlier of two equals', [{ milesaway: 0 }, { milesaway: 0 }], [['Nearby'], []]],
  ['the best share of thumbs', [thumbs(10, 5), thumbs(3, 0)], [[], ['Good rating']]],
  ['too few good ratings', [thumbs(2, 0), thumbs(4, 4)], [[], []]],
  ['an unknown reply time', [{ replytime: 0 }, undefined, { replytime: 90 }], [[], [], ['Quick reply']]],
])('marks repliers: %s', (_, infos, marks) => {
  const users = infos.map((info, id) => ({ id, info }) as User)
  expect(users.map(({ id }) => marksOf(id, users))).toEqual(marks)
})
