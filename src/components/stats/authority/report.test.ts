/*
 * Checks an authority's report from raw community figures to table cells. The helpers build
 * communities through `communityOf`, so monthly averages are worked out as in a real run, and a
 * fixed date decides which months are complete.
 */
import { expect, it } from 'vitest'
import type { Dashboard } from '@/records/statistics'
import { last3Months, problemWith } from './months'
import { buildReport, communityOf } from './report'
import { reportTables } from './reportTables'

/**
 * Twelve months, both ends included, so a weight of 12 kilograms averages 1 a month.
 */
const months = { first: '2023-03', last: '2024-02' }
const now = new Date(2024, 2, 15)

const community = (id: number, overlap: number, figures: Dashboard = {}) =>
  communityOf(
    { id, overlap, nameshort: '', namedisplay: `Town ${id}`, poly: '', lat: 0, lng: 0 },
    figures,
    months,
  )
const series = (counts: Record<string, number>) =>
  Object.entries(counts).map(([date, count]) => ({ date, count }))

it('leaves out communities that add next to nothing, unless they come first or lie wholly inside', () => {
  // At half overlap, these weights count for 0.5, 3 and 1 kilogram a month. Exactly 1 isn't
  // enough, so community 3 drops out, while 9 stays for being first and 4 for its full overlap.
  const yearly = (count: number) => ({ Weight: series({ '2023-05-01': count }) })
  const all = [
    community(9, 0.5, yearly(12)),
    community(2, 0.5, yearly(72)),
    community(3, 0.5, yearly(24)),
    community(4, 1),
  ]
  // The result is sorted by id, although the rule about the first community goes by the order
  // given.
  expect(buildReport(all, months).communities.map(({ id }) => id)).toEqual([2, 4, 9])
})

it('weights each community by its overlap', () => {
  // The gifts of 2023-02 and 2024-03 lie just outside the report, which leaves half of 30.
  const half = community(1, 0.5, {
    Weight: series({ '2023-03-01': 24000 }),
    ApprovedMemberCount: series({ '2024-02-29': 1001 }),
    OutcomesPerMonth: series({ '2023-02': 500, '2023-03': 30, '2024-03': 500 }),
  })
  const whole = community(2, 1, {
    Weight: series({ '2024-02-29': 345 }),
    ApprovedMemberCount: series({ '2024-02-28': 7, '2024-02-29': 10 }),
  })
  // Weight is 12,000 + 345 kilograms, or 12.3 tonnes. Members are those of the latest day only:
  // 500.5 rounds to 501, plus 10.
  expect(buildReport([half, whole], months).impact).toMatchObject({
    totalWeight: 12.3,
    totalBenefit: expect.closeTo(8777.295),
    totalGifts: 15,
    totalMembers: 511,
    range: 'MAR 23 - FEB 24',
  })
})

it('fills the tables, with dashes and gaps where there are no figures', () => {
  const busy = community(1, 1, {
    Weight: series({ '2023-12-05': 1234, '2024-01-09': 980 }),
    ApprovedMemberCount: series({ '2023-12-01': 1000, '2023-12-31': 1010, '2024-02-29': 1050 }),
  })
  // Community 2 has no figures and only half an overlap, so it stays in the report just because it
  // is listed first.
  const tables = reportTables(buildReport([community(2, 0.5), busy], months), now)
  expect(tables.labels).toEqual(['Dec-23', 'Jan-24', 'Feb-24'])
  // Memberships are read on the first of each month, and the last column repeats the latest month.
  // For the other rows it is a total, which is 0 even when every month is a dash.
  expect(tables.authority).toEqual({
    Memberships: ['1,000', '-', '-', '-'],
    Individuals: ['705', '-', '-', '-'],
    'Kilograms reused': ['1,234', '980', '-', '2,214'],
    'CO2 saved (tonnes)': ['0.63', '0.5', '-', '1.13'],
    'Benefit (£)': ['877', '697', '-', '1,574'],
    Gifts: ['-', '-', '-', '0'],
  })
  // Here members are the last figure within each month, hence 1,010 for December. A month without
  // weights shows 0 if the community has others, and a gap if it has none at all.
  expect(tables.communities).toEqual([
    {
      id: 1,
      name: 'Town 1',
      members: ['1,010', '', '1,050', '40'],
      kilograms: ['1,234', '980', '0', '2,214'],
    },
    { id: 2, name: 'Town 2 *', members: ['', '', '', ''], kilograms: ['', '', '', ''] },
  ])
})

// March 2024 is still running on the test's date, so the second report's columns stop at February.
it.each([
  ['2023-10', ['2023-08', '2023-09', '2023-10']],
  ['2024-03', ['2023-12', '2024-01', '2024-02']],
])('tabulates the last complete months of a report that ends in %s', (last, expected) => {
  expect(last3Months({ ...months, last }, now)).toEqual(expected)
})

it.each([
  ['2024-01', '2024-01', true],
  ['2024-02', '2024-01', false],
  ['', '2024-01', false],
  ['2024-01', '2024-13', false],
])('says whether "%s" to "%s" is usable', (first, last, usable) => {
  expect(!problemWith({ first, last })).toBe(usable)
})
