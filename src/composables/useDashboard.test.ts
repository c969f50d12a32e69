/*
 * Checks that each kind of group choice sets just one of the three scope fields, and that both
 * dates go out as ISO strings in UTC.
 */
import { expect, it } from 'vitest'
import { scopeQuery } from './useDashboard'

const period = { start: new Date('2024-03-01T10:00Z'), end: new Date('2024-03-08T10:00Z') }

it.each([
  [undefined, { allgroups: true, systemwide: false, group: undefined }],
  [-2, { allgroups: false, systemwide: true, group: undefined }],
  [7, { allgroups: false, systemwide: false, group: 7 }],
])('asks about the choice %s', (groupid, query) => {
  expect(scopeQuery({ groupid, ...period })).toEqual({
    start: '2024-03-01T10:00:00.000Z',
    end: '2024-03-08T10:00:00.000Z',
    ...query,
  })
})
