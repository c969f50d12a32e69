import type { Work, WorkCounter } from '../../src/records/work'
import { isActive, memberships } from './groups'
import type { Person } from './people'

/** Something that waits for the moderators of a group, or for the one who holds it. */
export interface Waiting {
  groupid: number
  heldby?: number | null
}

interface Queue {
  counter: WorkCounter
  /** Counts what waits on groups where the moderator is a backup, and what somebody else holds. */
  other?: WorkCounter
  waiting: () => Waiting[]
}

const queues: Queue[] = []
const personal: { counter: WorkCounter; count: (me: Person) => number }[] = []

/** Registers a moderators' queue. Its counts are computed for each request, so they are never stale. */
export const countQueue = (counter: WorkCounter, waiting: Queue['waiting'], other?: WorkCounter) =>
  queues.push({ counter, other, waiting })

/** Counts work that belongs to no group. */
export const countWork = (counter: WorkCounter, count: (me: Person) => number) =>
  personal.push({ counter, count })

// These have a blue badge, or none in the menu of somebody without the permission.
const QUIET: WorkCounter[] = ['pendingother', 'chatreviewother', 'happiness']

function totalOf(work: Work) {
  return Object.entries(work)
    .filter(([counter]) => !QUIET.includes(counter as WorkCounter))
    .reduce((sum, [, count]) => sum + count, 0)
}

export function workOf(me: Person): { work: Work; byGroup: Map<number, Work> } {
  const mine = memberships.where(({ userid, role }) => userid === me.id && role !== 'Member')
  const work: Work = {}
  const byGroup = new Map<number, Work>(mine.map(({ groupid }) => [groupid, {}]))

  for (const { counter, other, waiting } of queues) {
    for (const { groupid, heldby } of waiting()) {
      const membership = mine.find((one) => one.groupid === groupid)
      if (!membership) continue
      const forMe = isActive(membership) && (!heldby || heldby === me.id)
      const name = forMe ? counter : other
      if (!name) continue
      for (const counts of [work, byGroup.get(groupid)!]) counts[name] = (counts[name] ?? 0) + 1
    }
  }
  for (const { counter, count } of personal) {
    const waiting = count(me)
    if (waiting) work[counter] = (work[counter] ?? 0) + waiting
  }
  work.total = totalOf(work)
  for (const counts of byGroup.values()) counts.total = totalOf(counts)
  return { work, byGroup }
}
