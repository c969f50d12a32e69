/*
 * Checks the order of adverts and the repair of their texts.
 */
import { expect, it } from 'vitest'
import type { Job } from '@/records/job'
import { filterNonsense, prioritise } from './jobs'

it('puts the lowest costs first, as numbers, and leaves the given list alone', () => {
  // Sorted as strings, 10.5 would come before 9.99 and take the third place.
  const costs = [10.5, 0.2, 9.99, 0.15]
  const jobs = costs.map((cpc) => ({ cpc }) as Job)
  expect(prioritise(jobs, 3).map(({ cpc }) => cpc)).toEqual([0.15, 0.2, 9.99])
  expect(jobs.map(({ cpc }) => cpc)).toEqual(costs)
})

// The order is random, so 100 draws make it all but certain that both come first at least once.
it('gives each advert of equal cost a turn at the top', () => {
  const jobs = [1, 2].map((id) => ({ id, cpc: 0.1 }) as Job)
  const firsts = Array.from({ length: 100 }, () => prioritise(jobs, 1)[0]!.id)
  expect(new Set(firsts).size).toBe(2)
})

it.each([
  ['Â£14, or Â£16 at night', '£14, or £16 at night'],
  [' Café\\nmanager<br>wanted<br>', 'Cafe\nmanager\nwanted'],
  [null, ''],
])('cleans %j', (text, cleaned) => {
  expect(filterNonsense(text)).toBe(cleaned)
})
