/*
 * Checks the ranking, the accuracy and the daily counts of volunteers with responses dated back
 * from now.
 */
import { expect, it } from 'vitest'
import type { MicroVolunteering } from '@/records/microvolunteering'
import { dayjs } from '@/utils/dates'
import { accuracyOf, activityOf, topVolunteers } from './volunteers'

const response = (more: object = {}, daysAgo = 0) =>
  ({ timestamp: dayjs().subtract(daysAgo, 'day').toISOString(), ...more }) as MicroVolunteering

it('lists the ten busiest, with the lower id first among equals', () => {
  // Person 12 has two responses and leads; the other eleven have one each, so 10 and 11 fall off
  // the end.
  const responses = [12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 12].map((id) => response({ user: { id } }))
  // The three responses without a user would come first if they were counted as one person's.
  const top = topVolunteers([...responses, response(), response(), response()])
  expect(top.map(({ user }) => user.id)).toEqual([12, 1, 2, 3, 4, 5, 6, 7, 8, 9])
})

it('judges accuracy only by the tasks with a consensus', () => {
  // One right of eight is 12.5 percent, rounded to 13. The response without a score is left out of
  // the total.
  const wrong = Array.from({ length: 7 }, () => response({ score_negative: 1 }))
  expect(accuracyOf([response({ score_positive: 1 }), ...wrong, response()])).toEqual({
    total: 8,
    percentage: 13,
  })
  expect(accuracyOf([response()])).toBeUndefined()
})

it('counts every day of the period, also those without a task', () => {
  // Today and the 90 days before it make 91 entries, with the oldest first.
  const counts = activityOf([response(), response(), response({}, 90)]).map(([, count]) => count)
  expect(counts).toEqual([1, ...Array(89).fill(0), 2])
})
