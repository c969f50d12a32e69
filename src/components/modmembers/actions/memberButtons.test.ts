import { expect, it } from 'vitest'
import type { Member } from '@/records/member'
import { buttonsOf } from './memberButtons'

const approved = { groupid: 1, memberof: [{ id: 1, collection: 'Approved' }] }
const listed = (collection: string) => ({ ...approved, spammer: { collection } })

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
