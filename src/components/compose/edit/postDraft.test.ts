import { expect, it } from 'vitest'
import type { Location } from '@/records/location'
import type { Message } from '@/records/message'
import { changesOf, draftOf, mergeDrafts } from './postDraft'

const place = (name: string) => ({ id: 1, name, lat: 52, lng: -1 }) as Location
const before = draftOf({
  ...{ type: 'Offer', subject: 'OFFER: Lamp (Town)', textbody: 'Works \\u{1f4a1}' },
  ...{ item: { name: 'Lamp' }, location: place('SB1 1AA') },
} as Message)

it('edits emoji as people see them and sends them as they are stored', () => {
  expect(before.textbody).toBe('Works 💡')
  expect(changesOf(before)).toEqual({
    ...{ msgtype: 'Offer', item: 'Lamp', location: 'SB1 1AA', textbody: 'Works \\u{1f4a1}' },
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
