/*
 * Keeps pairs of accounts that may belong to one person, puts them in a moderators' queue and
 * merges two accounts. groupOfPair decides whose queue a pair is in. joinAccounts moves
 * memberships, posts, chats and addresses to the account that stays, and deletes the other one
 * last.
 */
import { chatMessages, rooms } from './chats'
import { membershipOf, memberships } from './groups'
import { Table } from './network'
import { people, type Person } from './people'
import { posts } from './posts'
import { countQueue } from './work'

/** Two accounts that were used on one device, and so may belong to one person. */
export interface RelatedPair {
  id: number
  user1: number
  user2: number
}

export const relatedPairs = new Table<RelatedPair>(() => [
  { id: 1, user1: 5, user2: 7 },
  { id: 2, user1: 5, user2: 8 },
])

/** The group whose moderators look at a pair: one that both belong to, or else any of the first's. */
export function groupOfPair({ user1, user2 }: RelatedPair): number | undefined {
  if (!people.get(user1) || !people.get(user2)) return undefined
  const groupids = memberships
    .where(({ userid }) => userid === user1 || userid === user2)
    .map(({ groupid }) => groupid)
  // The list mixes the groups of both in the table's order. With no group in common the first in
  // it is taken, and if neither belongs to one the result is undefined.
  return groupids.find((id) => membershipOf(user1, id) && membershipOf(user2, id)) ?? groupids[0]
}

export const findPair = (one: number, other: number) =>
  relatedPairs.find(
    ({ user1, user2 }) => (user1 === one && user2 === other) || (user1 === other && user2 === one),
  )

countQueue('relatedmembers', () =>
  relatedPairs.all().flatMap((pair) => {
    const groupid = groupOfPair(pair)
    // A pair without a group is left out of the queue.
    return groupid === undefined ? [] : { groupid }
  }),
)

/** Makes one account of two. */
export function joinAccounts(gone: Person, stays: Person) {
  for (const membership of memberships.where(({ userid }) => userid === gone.id)) {
    // Where both belong, the membership of `stays` is kept, so nobody ends up in a group twice.
    if (membershipOf(stays.id, membership.groupid)) memberships.delete(membership.id)
    else membership.userid = stays.id
  }
  for (const post of posts.where(({ fromuser }) => fromuser === gone.id)) post.fromuser = stays.id
  for (const room of rooms.where(({ user1, user2 }) => user1 === gone.id || user2 === gone.id)) {
    room[room.user1 === gone.id ? 'user1' : 'user2'] = stays.id
    // A position that `stays` already has is kept; otherwise they take over how far `gone` had
    // read, or 0.
    room.seen[stays.id] ??= room.seen[gone.id] ?? 0
  }
  for (const message of chatMessages.where(({ userid }) => userid === gone.id)) message.userid = stays.id
  // Drops all pairs with `gone`, not just the one being joined: if 5 goes, the pairs with 7 and 8
  // both do.
  for (const pair of relatedPairs.where(({ user1, user2 }) => user1 === gone.id || user2 === gone.id)) {
    relatedPairs.delete(pair.id)
  }
  // The old addresses still find the account, but none of them replaces its preferred one.
  stays.emails = [
    ...(stays.emails ?? []),
    ...(gone.emails ?? []).map((one) => ({ ...one, preferred: false })),
  ]
  people.delete(gone.id)
}
