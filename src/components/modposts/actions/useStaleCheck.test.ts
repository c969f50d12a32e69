/*
 * Checks which changes to a post are worth telling a moderator who is about to decide on it. Each
 * case lays its changes over the same post, which waits on two communities, and compares the two
 * as seen from community 1.
 */
import { expect, it } from 'vitest'
import type { Message } from '@/records/message'
import { describeChange } from './useStaleCheck'

const on = (groupid: number, collection: string) => ({ groupid, collection })
const seen = {
  subject: 'Lamp',
  textbody: 'Works',
  edits: [{ reviewrequired: 1 }],
  groups: [on(1, 'Pending'), on(2, 'Pending')],
}
/**
 * Tells the moderator's own hold from a colleague's.
 */
const MY_ID = 7

it.each([
  ['approved', { groups: [on(1, 'Approved'), on(2, 'Pending')] }, 'has been approved'],
  ['taken off this community only', { groups: [on(2, 'Pending')] }, 'off the community'],
  ['held by a colleague', { heldby: { id: 2, displayname: 'Bashir' } }, 'Bashir has held'],
  ['edited', { textbody: 'Broken' }, 'edited'],
  ['reviewed by a colleague', { edits: [{ reviewrequired: 0 }] }, 'edit has been reviewed'],
  ['held by oneself', { heldby: { id: MY_ID, displayname: 'Mo' } }, undefined],
  ['approved on another community', { groups: [on(1, 'Pending'), on(2, 'Approved')] }, undefined],
])('describes the change to a post that was %s', (_, changes, words) => {
  const change = describeChange(seen as Message, { ...seen, ...changes } as Message, 1, MY_ID)
  // Without words the expected value is undefined, so the case demands that no change is reported.
  expect(change).toEqual(words && expect.stringContaining(words))
})
