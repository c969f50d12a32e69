import { expect, it } from 'vitest'
import type { Location } from '@/records/location'
import type { Message } from '@/records/message'
import { changesOf, draftOf, mergeDrafts, mergePhotos } from './postDraft'

const place = (name: string) => ({ id: 1, name, lat: 52, lng: -1 }) as Location
const before = draftOf({
  ...{ type: 'Offer', subject: 'OFFER: Lamp (Town)', textbody: 'Works \\u{1f4a1}' },
  ...{ item: { name: 'Lamp' }, location: place('SB1 1AA') },
} as Message)

it('edits emoji as people see them and sends them as they are stored', () => {
  expect(before.textbody).toBe('Works 💡')
  expect(changesOf(before)).toEqual({
    ...{ type: 'Offer', item: { name: 'Lamp' }, location: place('SB1 1AA'), textbody: 'Works \\u{1f4a1}' },
  })
})

it('keeps what somebody else has changed meanwhile, and names what both have changed', () => {
  const theirs = { ...before, item: 'Red lamp', textbody: 'Broken' }
  const mine = { ...before, location: { ...place('SB5 5EE'), id: 2 }, textbody: 'Works well' }
  const { merged, clashes } = mergeDrafts(before, mine, theirs)
  expect(merged).toMatchObject({ item: 'Red lamp', location: { name: 'SB5 5EE' }, textbody: 'Works well' })
  expect(clashes).toEqual(['text'])
  expect(mergeDrafts(before, mine, mine).clashes).toEqual([])
})

it('keeps the photos that others have added or removed meanwhile', () => {
  const photos = (...ids: number[]) => ids.map((id) => ({ id, path: '', paththumb: '' }))
  // One has removed 1 and added 4, and somebody else has removed 2 and added 5. A lost try has added 4 already.
  expect(mergePhotos(photos(1, 2, 3), photos(2, 3, 4), photos(1, 3, 5))).toEqual(photos(3, 5, 4))
  expect(mergePhotos(photos(1), photos(1, 4), photos(1, 4))).toEqual(photos(1, 4))
  expect(mergePhotos([], photos(4), null)).toEqual(photos(4))
})
