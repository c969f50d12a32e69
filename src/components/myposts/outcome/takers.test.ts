/*
 * Checks how takers are suggested and which counts are sent, mostly on a post whose saved list
 * already gives 2 items to member 8.
 */
import { expect, it } from 'vitest'
import type { Message } from '@/records/message'
import { changedCounts, initialTakers, itemsLeft } from './takers'

const post = (availableinitially: number) =>
  ({ availableinitially, by: [{ userid: 8, count: 2 }] }) as Message

// One offered minus two taken is -1, which is raised to 0.
it('has nothing left when more was taken than offered', () => {
  expect(itemsLeft(post(1), post(1).by!)).toBe(0)
})

it.each([
  ['somebody new', 5, 9, [8, 9]],
  ['a saved taker once', 5, 8, [8]],
  ['nobody when all is gone', 2, 9, [8]],
])('suggests %s', (_, quantity, userid, listed) => {
  // With 5 offered, 3 are left, so member 9 is added; with 2 offered, none are.
  expect(initialTakers(post(quantity), { userid, count: 1 }).map((taker) => taker.userid)).toEqual(listed)
})

it('sends lowered and removed counts before raised ones, and no unchanged ones', () => {
  const saved = [
    { userid: 7, count: 1 },
    { userid: 8, count: 2 },
    { userid: 9, count: 1 },
    { userid: null, count: 1 },
  ]
  const takers = [
    { userid: 7, count: 3 },
    { userid: 8, count: 1 },
    { userid: 9, count: 1 },
  ]
  // The null entry is missing from the new list, so it is sent as 0.
  expect(changedCounts(saved, takers)).toEqual([
    { userid: 8, count: 1 },
    { userid: null, count: 0 },
    { userid: 7, count: 3 },
  ])
})
