/*
 * Keeps the list of reported members, adds a member's entry to what moderators see, and counts the
 * entries that await a decision. The full entry, with reason and reporter, goes out through
 * `tellModerators`, while `spammerWarning` gives a reduced one. Importing the module registers
 * that part and both counters.
 */
import type { Time } from '../../src/records/common'
import type { Spammer, SpammerCollection } from '../../src/records/member'
import { tellModerators } from './members'
import { ago, Table } from './network'
import { people } from './people'
import { countWork } from './work'

export interface ListedSpammer {
  id: number
  userid: number
  collection: SpammerCollection
  reason: string | null
  added: Time
  byuserid: number
  /**
   * Null or absent means that any spam administrator may deal with the entry.
   */
  heldby?: number | null
  sameip?: number[]
}

export const spammers = new Table<ListedSpammer>(() => [
  {
    id: 1,
    userid: 21,
    collection: 'PendingAdd',
    byuserid: 1,
    added: ago({ hours: 6 }),
    reason: 'Asks everybody for a deposit by bank transfer.',
  },
  {
    id: 2,
    userid: 10,
    collection: 'PendingAdd',
    byuserid: 2,
    added: ago({ days: 2 }),
    heldby: 3,
    reason: 'Sells on what he is given.',
  },
  {
    id: 3,
    userid: 22,
    collection: 'Spammer',
    byuserid: 4,
    added: ago({ days: 30 }),
    sameip: [10, 21],
    reason: 'Sends links to a false courier.',
  },
  {
    id: 4,
    userid: 23,
    collection: 'Whitelisted',
    byuserid: 3,
    added: ago({ days: 200 }),
    reason: 'Collects for a charity in many towns.',
  },
  {
    id: 5,
    userid: 24,
    collection: 'PendingRemove',
    byuserid: 4,
    added: ago({ days: 90 }),
    reason: 'The same message to 40 people.',
  },
])

/** The volunteer who put an entry on the list. */
export function reporterOf({ byuserid }: ListedSpammer) {
  const person = people.get(byuserid)
  return person && { id: person.id, displayname: person.displayname, email: person.email }
}

function spammerPart(person: { id: number }): Spammer | undefined {
  const entry = spammers.find(({ userid }) => userid === person.id)
  if (!entry) return undefined
  // `heldby` and `sameip` are left behind here, so they do not reach the member record.
  const { id, collection, reason, added, byuserid } = entry
  return { id, collection, reason, added, byuserid, byuser: reporterOf(entry) }
}

/** Members are told of a confirmed spammer too, so that their chat can warn them, but not why or by whom. */
export function spammerWarning(person: { id: number }) {
  const entry = spammers.find(({ userid, collection }) => userid === person.id && collection === 'Spammer')
  return entry && { spammer: { id: entry.id, collection: entry.collection } }
}

tellModerators((person) => ({ spammer: spammerPart(person) }))

/**
 * An entry held by somebody else is not counted. Of the two in 'PendingAdd', one is free and one
 * is held by 3, so a spam administrator with id 3 gets 2 and another gets 1. Without the
 * permission the count is 0, which `workOf` leaves out.
 */
const waitingIn = (collection: SpammerCollection) => (me: { id: number; permissions?: string[] }) =>
  me.permissions?.includes('SpamAdmin')
    ? spammers.where((one) => one.collection === collection && (!one.heldby || one.heldby === me.id)).length
    : 0

countWork('spammerpendingadd', waitingIn('PendingAdd'))
countWork('spammerpendingremove', waitingIn('PendingRemove'))
