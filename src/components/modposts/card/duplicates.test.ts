/*
 * Checks how earlier posts of the same thing are found: reducing subjects to a comparable form,
 * choosing how many days to look back, and sorting the poster's history into duplicates and
 * cross-posts.
 */
import { expect, it } from 'vitest'
import type { MyGroup } from '@/records/group'
import type { PostingHistory } from '@/records/member'
import type { Message } from '@/records/message'
import { canonSubj, duplicateAge, earlierPosts } from './duplicates'

// Only one leading tag goes, so "[b]" stays. Without its closing bracket, "(town" is not taken for
// a place and stays as well.
it.each([
  ['[Town Group] OFFER:  Two   chairs (Town N1)', 'offer: two chairs'],
  ['OFFER: table (red) (Town)', 'offer: table (red)'],
  ['OFFER:sofa(Town) extra', 'offer: sofa'],
  ['OFFER : chair (x)', 'offer : chair'],
  ['Wanted: bike', 'wanted: bike'],
  ['offer: sofa (town', 'offer: sofa (town'],
  ['[a] [b] OFFER: sofa (Town)', '[b] offer: sofa'],
  ['Re: OFFER: sofa (Town)', 're: offer: sofa'],
])('reads what %s is about', (subject, canonical) => {
  expect(canonSubj(subject)).toBe(canonical)
})

const ON = { check: 1, offer: 14, wanted: 0 } as const
const rules: Record<number, object | undefined> = {
  1: { duplicates: ON },
  2: { duplicates: { check: 1, offer: 7 } },
  3: { duplicates: { check: 0, offer: 1 } },
  4: undefined,
}
/**
 * Community 4 is known but has no settings, while 9 is not known at all. The first gets the usual
 * 31 days, the second does not count.
 */
const myGroup = (id: number) =>
  id in rules ? ({ id, settings: rules[id] } as unknown as MyGroup) : undefined

const post = (groups: number[], more: Partial<Message> = {}) =>
  ({
    id: 1,
    type: 'Offer',
    subject: 'OFFER: Sofa (Town)',
    groups: groups.map((groupid) => ({ groupid })),
    ...more,
  }) as Message

// Communities 1 and 2 give the smaller of 14 and 7. Community 3 has the check off, so its 1 day is
// ignored and 14 remains. A period of 0 for Wanted, and none at all for Other, both end as
// undefined.
it.each([
  [post([1, 2]), 7],
  [post([1, 3]), 14],
  [post([4]), 31],
  [post([3]), undefined],
  [post([9]), undefined],
  [post([1], { type: 'Wanted' }), undefined],
  [post([1], { type: 'Other' }), undefined],
])('uses the look-back period of the strictest community (%#)', (message, days) => {
  expect(duplicateAge(message, myGroup)).toBe(days)
})

it('finds the same thing posted before, here and elsewhere', () => {
  const entry = (id: number, groupid: number, daysago: number, subject = 'Offer: sofa (Village)') =>
    ({ id, groupid, daysago, subject, arrival: `day ${id}` }) as PostingHistory
  // With 14 days, entry 1 drops out as the post itself, 3 as too old by a day and 5 as another
  // item. Entry 2 is just in time and its repeat is dropped. Entry 4 counts once as a duplicate,
  // for community 1, and once as a cross-post, for 5 and 6 together.
  const messagehistory = [
    entry(1, 1, 0),
    entry(2, 1, 14),
    entry(2, 1, 14),
    entry(3, 1, 15),
    entry(4, 5, 3),
    entry(4, 1, 3),
    entry(4, 6, 3),
    entry(5, 1, 3, 'OFFER: Sofa bed (Town)'),
  ]
  const message = post([1], { fromuser: { id: 9, displayname: 'Priya', messagehistory } })
  const ids = (entries: PostingHistory[]) => entries.map(({ id }) => id)

  const { duplicates, crossposts } = earlierPosts(message, 14)
  expect(ids(duplicates)).toEqual([2, 4])
  expect(ids(crossposts)).toEqual([4])
  expect(earlierPosts(message, undefined)).toEqual({ duplicates: [], crossposts: [] })
})
