/*
 * Tests the grid without drawing it: first the text and the highlight of single cells, then the
 * sorting and filtering of whole rows through `useGroupTable`.
 */
import { expect, it } from 'vitest'
import type { Group } from '@/records/group'
import { CONDITIONS } from './columnFilters'
import { cellText, GROUP_COLUMNS } from './groupColumns'
import { useGroupTable } from './useGroupTable'

const columnOf = (field: string) => GROUP_COLUMNS.find((column) => column.field === field)!
const group = (fields: object) => ({ id: 1, publish: 1, ...fields }) as Group

// Each row gives the field, its value, the publish flag, the text and the highlight. A highlight
// of false means that the column's rule didn't apply, undefined that it has none. Halves round up:
// 12.5 becomes 13, but -12.5 becomes -12.
it.each([
  ['recentautoapprovespercent', 50, 1, 50, 'unattended'],
  ['recentautoapprovespercent', 49.9, 1, 49, false],
  ['recentautoapprovespercent', -60, 1, 60, false],
  ['recentautoapprovespercent', 80, 0, '-', false],
  ['lat', 0.125, 1, 0.13, undefined],
  ['lat', -0.125, 1, -0.12, undefined],
  ['founded', '2009-05-04T12:00:00Z', 1, '2009-05-04', undefined],
  ['founded', null, 1, '-', undefined],
  ['activemodcount', null, 1, '-', undefined],
])('draws %s of %s (published: %s) as %s', (field, value, publish, text, highlight) => {
  const row = group({ [field]: value, publish })
  expect(cellText(columnOf(field), row)).toBe(text)
  expect(columnOf(field).highlight?.(row)).toBe(highlight)
})

it('sorts numbers by value with missing ones last, and filters them', () => {
  // The ids are positions: 0 has 10 mods, 1 has none recorded, 2 has 9 and 3 has 0. Compared as
  // texts, 10 would come before 9.
  const groups = [10, null, 9, 0].map((activemodcount, id) => group({ id, activemodcount }))
  const table = useGroupTable(() => groups)
  const column = columnOf('activemodcount')
  const ids = () => table.rows.value.map(({ id }) => id)

  table.toggleSort(column)
  expect(ids()).toEqual([3, 2, 0, 1])
  table.toggleSort(column)
  // The order of the numbers turns round, but the missing one stays last.
  expect(ids()).toEqual([0, 2, 3, 1])
  table.setFilter(column, {
    condition: CONDITIONS.number.find(({ text }) => text === 'At most')!,
    typed: '9',
  })
  // The descending order still holds. 10 is above the limit, and the missing value fails the
  // comparison, which leaves 9 and 0.
  expect(ids()).toEqual([2, 3])
})
