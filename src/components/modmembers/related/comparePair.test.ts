/*
 * Checks the length of common runs, and how pairs of accounts are ordered and judged by them.
 */
import { expect, it } from 'vitest'
import type { Member, Membership } from '@/records/member'
import { commonRun } from './commonRun'
import { comparePair } from './comparePair'

// Case matters: the two foxes share “reen ox”, 7 characters. “ptools” is found in order within
// “pstools”, which would make 6, but the greedy search gets only “tools”, 5.
it.each([
  ['Green Fox', 'green fox', 7],
  ['abcd', 'abce', 3],
  ['garden.tools', 'gtools', 6],
  ['abcdef', 'fedcba', 1],
  ['pstools', 'ptools', 5],
  ['tomato', 'potato', 4],
  ['abc', 'xyz', 0],
])('the common run of %s and %s is %i', (one, other, length) => {
  expect(commonRun(one, other)).toBe(length)
})

const account = (userid: number, more: Partial<Member>): Member => ({
  id: userid,
  userid,
  displayname: '',
  ...more,
})
const memberof = [{ id: 1 } as Membership]

// Only a strictly later time puts account 1 first; an equal or missing one leaves the lead to
// account 2.
it.each([
  ['2026-03-01T12:00:01Z', 1],
  ['2026-03-01T12:00:00Z', 2],
  [undefined, 2],
])('with the entry last active at %s, account %i comes first', (lastaccess, first) => {
  const pair = comparePair(account(1, { lastaccess }), account(2, { lastaccess: '2026-03-01T12:00:00Z' }))
  expect(pair.user1.userid).toBe(first)
})

// “Bob” twice is just 3 characters, too few to be alike, whereas both addresses contain “green”,
// 5.
it.each([
  ['alike names alone', { displayname: 'Mel Green' }, { displayname: 'Melanie Green' }, false],
  ['a common group alone', { displayname: 'Bob', memberof }, { displayname: 'Bob', memberof }, false],
  [
    'alike addresses and a common group',
    { email: 'mel.green@a.test', memberof },
    { email: 'green@b.test', memberof },
    true,
  ],
  ['a common mail domain', { email: 'ab@same.test', memberof }, { email: 'cd@same.test', memberof }, false],
])('judges %s', (_, one, other, probablySame) => {
  expect(comparePair(account(1, one), account(2, other))).toMatchObject({ probablySame })
})
