import { expect, it } from 'vitest'
import { dayjs } from './dates'
import { isInactive, memberSearchPath } from './members'

it.each([
  [182, false],
  [183, true],
])('somebody last active %i days ago is inactive: %s', (days, inactive) => {
  expect(isInactive(dayjs().subtract(days, 'day').toISOString())).toBe(inactive)
})

it('keeps a search term within one segment of the address', () => {
  expect(memberSearchPath('a/b?c#d', 12)).toBe('/tendrix/members/approved/search/12/a%2Fb%3Fc%23d')
})
