/*
 * Checks the three-way merge of a record: what it was, what one person made of it and what the
 * server has now. A result has the changes to send, the merged record and the clashes to ask
 * about. The cases go from clean merges through clashes and repeated tries to an open form that
 * takes in news.
 */
import { expect, it } from 'vitest'
import { mergeEdits, takeIn } from './mergeEdits'

const names = { title: 'title', text: 'text', photos: 'photos', dates: 'dates', order: 'order' }
const photos = (...ids: number[]) => ids.map((id) => ({ id, path: `/${id}` }))
/**
 * Dates have no id, so they are compared by their whole content, while photos are the same if
 * their ids are.
 */
const dates = (...days: string[]) => days.map((start) => ({ start }))
const before = {
  title: 'Lamp',
  text: 'Works' as string | null,
  photos: photos(1, 2, 3),
  dates: dates('Mon', 'Tue'),
  order: [1, 2, 3],
}
type Changes = Partial<typeof before>

const merge = (mine: Changes, theirs: Changes, tries: Changes[] = []) =>
  mergeEdits(names, { before, mine: { ...before, ...mine }, theirs: { ...before, ...theirs }, tries })

// With the photos, 1 goes because it is old and missing from mine, 3 stays, 5 is new from the
// others and 4 is added last: 3, 5, 4. In the order, 4 has no place in mine and therefore sorts to
// the end.
it.each<[string, Changes, Changes, Changes]>([
  ['keeps what only others have changed', { title: 'Red' }, { text: 'Broken' }, { title: 'Red' }],
  ['sends nothing that others have changed alike', { title: 'Red' }, { title: 'Red ' }, {}],
  ['takes an empty text for an absent one', { text: '' }, { text: null }, {}],
  [
    'merges what was added and removed',
    { photos: photos(2, 3, 4) },
    { photos: photos(1, 3, 5) },
    { photos: photos(3, 5, 4) },
  ],
  [
    'keeps a date that was cancelled away',
    { dates: dates('Mon', 'Tue', 'Fri') },
    { dates: dates('Tue') },
    { dates: dates('Tue', 'Fri') },
  ],
  [
    'merges an order with an addition',
    { order: [3, 1, 2] },
    { order: [1, 2, 3, 4] },
    { order: [3, 1, 2, 4] },
  ],
])('%s', (_, mine, theirs, changes) => {
  const result = merge(mine, theirs)
  expect(result).toEqual({ changes, merged: { ...before, ...theirs, ...changes }, clashes: [] })
})

// Both have replaced Mon, one by Wed and the other by Thu, so the lists can't be merged. The
// changes still hold the person's own value beside the clash.
it.each<[Changes, Changes, string]>([
  [{ title: 'Red' }, { title: 'Blue' }, 'title'],
  [{ dates: dates('Wed', 'Tue') }, { dates: dates('Thu', 'Tue') }, 'dates'],
])('names what both have changed: %j, %j', (mine, theirs, name) => {
  const { clashes, changes } = merge(mine, theirs)
  expect(clashes.map((clash) => clash.name)).toEqual([name])
  expect(changes).toEqual(mine)
})

// The server already has the tried value here. Fri counts as old because it was tried, so leaving
// it out of mine removes it, and Sat is added.
it.each<[string, Changes, Changes, Changes]>([
  ['changes it again', { text: 'Well' }, { text: 'Very well' }, { text: 'Very well' }],
  ['puts the old text back', { text: 'Well' }, {}, { text: 'Works' }],
  ['sends the same again', { text: 'Well' }, { text: 'Well' }, {}],
  [
    'replaces an added date',
    { dates: dates('Mon', 'Tue', 'Fri') },
    { dates: dates('Mon', 'Tue', 'Sat') },
    { dates: dates('Mon', 'Tue', 'Sat') },
  ],
])(
  'takes an earlier try, whose answer was lost, for no change of others when somebody %s',
  (_, tried, mine, changes) => {
    expect(merge(mine, tried, [tried])).toMatchObject({ changes, clashes: [] })
  },
)

it("takes others' changes into an open form, but not over its own", () => {
  const started = { title: 'Lamp', text: 'Works' }
  const theirs = { title: 'Lamp, blue', text: 'Broken' }
  const fields = { title: 'title', text: 'text' }
  // This also writes into `started`: its text becomes "Broken", but its title stays "Lamp", which
  // is why the title still clashes below.
  const mine = takeIn(fields, { before: started, mine: { title: 'Lamp, red', text: 'Works' }, theirs })
  expect(mine).toEqual({ title: 'Lamp, red', text: 'Broken' })
  // Saving still asks about the title, and about nothing else.
  expect(mergeEdits(fields, { before: started, mine, theirs }).clashes).toEqual([
    { name: 'title', theirs: 'Lamp, blue' },
  ])
})
