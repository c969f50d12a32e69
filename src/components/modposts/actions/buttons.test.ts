/*
 * Checks which buttons a post gets for its state, and which standard messages go with them. Posts
 * are made from a list of collections, and the buttons are compared by their labels, so their
 * order is checked too.
 */
import { expect, it } from 'vitest'
import type { Message } from '@/records/message'
import type { ModConfig } from '@/records/modconfig'
import { stdMsgsFor } from '../stdmsgs/stdmsgs'
import { buttonsOf } from './buttons'

/**
 * Community ids count from 1 in the order of the collections: 'Approved', 'Pending' makes a post
 * that is live on 1 and waits on 2.
 */
const post = (more: Partial<Message>, ...collections: string[]) =>
  ({
    type: 'Offer',
    groups: collections.map((collection, i) => ({ groupid: i + 1, collection })),
    ...more,
  }) as Message

/**
 * Joins the three groups in one fixed order, so a button that moves from one group to another can
 * go unnoticed here.
 */
const labels = (message: Message, options = {}) => {
  const { main, secondary, outcomes } = buttonsOf(message, options)
  return [...main, ...secondary, ...outcomes].map(({ label }) => label).join(', ')
}

// With no community given, a waiting entry decides before a live one, and a live one before a
// rejected one. A given groupid overrides that.
it.each([
  ['waits', post({}, 'Pending'), {}, 'Approve, Reject, Delete, Hold, Spam'],
  [
    'waits on one community and is live on another',
    post({}, 'Approved', 'Pending'),
    {},
    'Approve, Reject, Delete, Hold, Spam',
  ],
  [
    'is live on the community in question, and waits on another',
    post({}, 'Approved', 'Pending'),
    { groupid: 1 },
    'Blank Reply, Delete, Spam, Mark as TAKEN, Mark as Withdrawn',
  ],
  [
    'was rejected on one community and is live on another',
    post({ type: 'Wanted' }, 'Rejected', 'Approved'),
    {},
    'Blank Reply, Delete, Spam, Mark as RECEIVED, Mark as Withdrawn',
  ],
  ['is held', post({ heldby: { id: 1, displayname: 'Mo' } }, 'Pending'), {}, 'Approve, Reject, Delete, Spam'],
  ['is by somebody who may not post', post({}, 'Pending'), { cantpost: true }, 'Reject, Delete, Hold, Spam'],
  ['is live', post({}, 'Approved'), {}, 'Blank Reply, Delete, Spam, Mark as TAKEN, Mark as Withdrawn'],
  ['was edited', post({}, 'Approved'), { editreview: true }, 'Accept Edit, Reject Edit, Blank Reply'],
  ['was rejected', post({}, 'Rejected'), {}, ''],
])('offers what fits a post that %s', (_, message, options, expected) => {
  expect(labels(message, options)).toBe(expected)
})

it('hides rarely used standard messages, and approvals when the member may not post', () => {
  // 4 falls away because the member may not post, and 6 because its action isn't offered for a
  // waiting post. The order 5, 3 comes from messageorder, not from the list, and the '1' on 3
  // keeps it out of the frequent ones.
  const config = {
    messageorder: '[5,3]',
    stdmsgs: [
      { id: 3, action: 'Reject', rarelyused: '1' },
      { id: 4, action: 'Approve' },
      { id: 5, action: 'Reject', rarelyused: 0 },
      { id: 6, action: 'Leave Approved Member' },
    ],
  } as ModConfig
  const { actions } = buttonsOf(post({}, 'Pending'), { cantpost: true })
  const { all, frequent } = stdMsgsFor(config, actions)
  expect(all.map(({ id }) => id)).toEqual([5, 3])
  expect(frequent.map(({ id }) => id)).toEqual([5])
})
