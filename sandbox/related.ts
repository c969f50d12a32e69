import { membershipOf, memberships } from './groups'
import { Table } from './network'
import { people } from './people'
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
  return groupids.find((id) => membershipOf(user1, id) && membershipOf(user2, id)) ?? groupids[0]
}

export const findPair = (one: number, other: number) =>
  relatedPairs.find(
    ({ user1, user2 }) => (user1 === one && user2 === other) || (user1 === other && user2 === one),
  )

countQueue('relatedmembers', () =>
  relatedPairs.all().flatMap((pair) => {
    const groupid = groupOfPair(pair)
    return groupid === undefined ? [] : { groupid }
  }),
)
