/*
 * Checks which posts get a card, and in what circumstances repeats and successes are left out.
 * Each sample becomes a map entry with its post, and selectPosts returns the entries it keeps.
 */
import { expect, it } from 'vitest'
import type { MapMessage, Message } from '@/records/message'
import { selectPosts } from './selectPosts'

const ME = 5

/**
 * `on` is the community of the post, and `gone` marks its map entry as successful.
 */
type Sample = Omit<Partial<Message>, 'fromuser'> & { fromuser?: unknown; on?: number; gone?: boolean }

function select(samples: Sample[], searching = false) {
  // The id is the sample's place in the array, so the expected numbers are positions.
  const candidates = samples.map(({ on = 1, gone, ...more }, id) => ({
    entry: { id, successful: gone } as MapMessage,
    post: {
      id,
      subject: `Item ${id}`,
      fromuser: 9,
      groups: [{ groupid: on, collection: 'Approved' }],
      ...more,
    } as Message,
  }))
  return selectPosts(candidates, { searching, myid: ME }).map(({ id }) => id)
}

const bike = { subject: 'OFFER: Bike' }
const pending = { groups: [{ groupid: 1, collection: 'Pending' }] } as Sample

// A post that is left out is not remembered as a first copy, so its cross-post can still appear.
// In the case with seven samples, number 4 is dropped because success 0 is among the last four
// selected. Number 6 passes, since the last four are then 1, 2, 3 and 5.
it.each<[string, Sample[], number[]]>([
  ['a cross-post once', [bike, { ...bike, on: 2 }], [0]],
  ['a repeat on the same community twice', [bike, bike], [0, 1]],
  [
    "different people's records apart",
    [
      { ...bike, fromuser: { id: 1 } },
      { ...bike, on: 2, fromuser: { id: 2 } },
    ],
    [0, 1],
  ],
  [
    'the second cross-post when the first is left out',
    [
      { ...bike, gone: true, daysago: 8 },
      { ...bike, on: 2 },
    ],
    [1],
  ],
  ['no pending or deleted post', [pending, { deleted: '2026-01-01' }, {}], [2]],
  [
    'a success of up to seven days',
    [
      { gone: true, daysago: 8 },
      { gone: true, daysago: 7 },
    ],
    [1],
  ],
  [
    'a success only after four other posts',
    [{ gone: true }, {}, {}, {}, { gone: true }, {}, { gone: true }],
    [0, 1, 2, 3, 5, 6],
  ],
  ["one's own successes always", [{ gone: true }, { gone: true, daysago: 30, fromuser: { id: ME } }], [0, 1]],
])('lists %s', (_, samples, ids) => {
  expect(select(samples)).toEqual(ids)
})

it('lists each open item once in a search', () => {
  const withdrawn = { outcomes: [{ outcome: 'Withdrawn' }] } as Sample
  // In a search even a repeat on the same community is dropped, and any outcome rules a post out.
  expect(select([bike, bike, withdrawn, {}], true)).toEqual([0, 3])
})
