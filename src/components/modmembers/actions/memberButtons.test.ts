/*
 * Checks `buttonsOf` case by case: first the actions for spam administrators and for others, then
 * where Ignore goes when it is allowed. The members are fragments that hold only the fields the
 * function reads.
 */
import { expect, it } from 'vitest'
import type { Member } from '@/records/member'
import { buttonsOf } from './memberButtons'

/**
 * Approved means that the entry for the member's own `groupid` says so, hence the 1 in both
 * places.
 */
const approved = { groupid: 1, memberof: [{ id: 1, collection: 'Approved' }] }
const listed = (collection: string) => ({ ...approved, spammer: { collection } })

// The last two columns are the actions for a spam administrator and for anybody else. They list
// `main` before `secondary`, and `leave` belongs to the Mail button.
it.each([
  ['an approved member', approved, ['leave'], ['leave']],
  ['a pending member', { groupid: 1, memberof: [{ id: 1, collection: 'Pending' }] }, [], []],
  [
    'a report',
    listed('PendingAdd'),
    ['spamconfirm', 'spamremove', 'spamwhitelist', 'spamhold'],
    ['spamrequestremove'],
  ],
  ['a held report', { ...listed('PendingAdd'), heldby: { id: 2 } }, [], []],
  ['a confirmed spammer', listed('Spammer'), ['spamremove'], ['spamrequestremove']],
  ['a whitelisted member', listed('Whitelisted'), ['spamremove'], []],
  ['a disputed spammer', listed('PendingRemove'), ['spamremove'], []],
])('offers the right actions for %s', (_, member, forSpamAdmin, forOthers) => {
  const actions = (isSpamAdmin: boolean) =>
    Object.values(buttonsOf(member as Member, isSpamAdmin))
      .flat()
      .map(({ action }) => action)
  expect(actions(true)).toEqual(forSpamAdmin)
  expect(actions(false)).toEqual(forOthers)
})

// Ignore leads the main buttons while there are fewer than two: `leave` alone becomes
// `spamignore`, `leave`. A report already has two, so there it leads the secondary ones.
it.each([
  ['a suspected member', { ...approved, suspectreason: 'Joined 9 communities' }, ['spamignore', 'leave'], []],
  ['an unsuspected member', approved, ['leave'], []],
  ['a held report', { ...listed('PendingAdd'), heldby: { id: 2 } }, ['spamignore'], []],
  [
    'a report',
    listed('PendingAdd'),
    ['spamconfirm', 'spamremove'],
    ['spamignore', 'spamwhitelist', 'spamhold'],
  ],
])('offers to ignore the suspicion against %s, if there is any', (_, member, main, secondary) => {
  const buttons = buttonsOf(member as Member, true, true)
  expect(buttons.main.map(({ action }) => action)).toEqual(main)
  expect(buttons.secondary.map(({ action }) => action)).toEqual(secondary)
})
