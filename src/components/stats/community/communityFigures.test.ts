/*
 * Checks the period that is asked for and the figures that a community's page derives from the
 * answer.
 */
import { expect, it } from 'vitest'
import { daysQuery, lastWholeMonths } from '../figures'
import { communityFigures } from './communityFigures'

/**
 * The 31st has no counterpart in February, so this date would expose month arithmetic that doesn't
 * start from the first of the month.
 */
const now = new Date(2024, 2, 31)

it('asks for whole months, up to the day after the last one', () => {
  expect(daysQuery(lastWholeMonths(13, now))).toEqual({ start: '2023-02-01', end: '2024-03-01' })
})

it('counts twelve whole months for the impact, and charts all of them', () => {
  // The twelve months start on 1 March 2023, so the 9,000 is charted but left out of the 1.5
  // tonnes.
  const Weight = [
    { date: '2023-02-28', count: 9000 },
    { date: '2023-03-01', count: 1000 },
    { date: '2024-02-01', count: 200 },
    { date: '2024-02-29', count: 300 },
  ]
  const { impact, weights } = communityFigures({ Weight }, now)
  expect(impact.totalWeight).toBe(1.5)
  expect(weights).toEqual([
    ['Feb 2023', 9000],
    ['Mar 2023', 1000],
    ['Feb 2024', 500],
  ])
})

it('turns outcomes into percentages, unless there are none', () => {
  const { offers, wanteds } = communityFigures({
    Outcomes: {
      Offer: [
        { outcome: 'Taken', count: 1 },
        { outcome: 'Withdrawn', count: 2 },
      ],
      Wanted: [{ outcome: 'Received', count: 0 }],
    },
  })
  expect(Object.fromEntries(offers)).toEqual({ Taken: 33, Withdrawn: 67 })
  expect(wanteds).toEqual([])
})
