/*
 * Checks what a poster may do with a post in each state, when an automatic repost is announced,
 * and how posts are sorted.
 */
import { expect, it } from 'vitest'
import type { Message } from '@/records/message'
import { allowedActions, postSort, willAutoRepost } from './postState'

/**
 * By default an open post that fits the form and is not due for repost until far in the future.
 */
const post = (fields: object) =>
  ({ type: 'Offer', item: {}, location: {}, canedit: true, canrepostat: '2999-01-01', ...fields }) as Message

it.each([
  ['an open OFFER', {}, 'taken edit withdraw repostLater promise share'],
  ['a WANTED that is due', { type: 'Wanted', canrepost: true }, 'received edit withdraw repost share'],
  ['a taken OFFER', { outcomes: [{ outcome: 'Taken' }] }, 'edit share'],
  ['a post that came by mail', { item: undefined }, 'taken withdraw promise share'],
  ['a rejected WANTED', { type: 'Wanted', groups: [{ collection: 'Rejected' }] }, 'resend withdraw'],
])('offers the actions for %s', (_, fields, expected) => {
  const allowed = Object.entries(allowedActions(post(fields))).filter(([, isAllowed]) => isAllowed)
  // The names come in the key order of `allowedActions`, so reordering its keys breaks these
  // strings.
  expect(allowed.map(([name]) => name).join(' ')).toBe(expected)
})

it('announces an automatic repost only for an open post that is not due yet', () => {
  const posts = [{}, { canrepostat: '2020-01-01' }, { outcomes: [{ outcome: 'Withdrawn' }] }].map(post)
  expect(posts.map(willAutoRepost)).toEqual([true, false, false])
})

it('sorts promised posts first, then by their latest activity', () => {
  const posts = [
    post({ id: 1, arrival: '2024-03-03', lastdate: '2024-03-03' }),
    post({ id: 2, arrival: '2024-03-02', lastdate: '2024-03-04' }),
    post({ id: 3, arrival: '2024-03-01', promised: true }),
    post({ id: 4, arrival: '2024-03-05' }),
  ]
  // Post 4 has no `lastdate`, so it is compared by arrival and comes before 1 and 2. Those two
  // both have one, so 2 beats 1 despite its earlier arrival.
  expect(posts.sort(postSort).map(({ id }) => id)).toEqual([3, 4, 2, 1])
})
