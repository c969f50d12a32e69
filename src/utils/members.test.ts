/*
 * Checks the day limits for members, the search address and who is shown as a volunteer.
 */
import { expect, it } from 'vitest'
import { dayjs } from './dates'
import { isInactive, isNewMembership, isNewPoster, isShownAsVolunteer, memberSearchPath } from './members'

// The limit is 365 / 2 = 182.5 and days are counted whole, so 183 is the first that reaches it.
it.each([
  [182, false],
  [183, true],
])('somebody last active %i days ago is inactive: %s', (days, inactive) => {
  expect(isInactive(dayjs().subtract(days, 'day').toISOString())).toBe(inactive)
})

// Day 31 tells the two rules apart: rows need fewer than 31 days, posters at most 31.
it.each([
  [30, true, true],
  [31, false, true],
  [32, false, false],
])('marks a membership of %i days as new in a row: %s, and for a poster: %s', (days, row, poster) => {
  const membership = { added: dayjs().subtract(days, 'day').toISOString() }
  expect([isNewMembership(membership), isNewPoster(membership)]).toEqual([row, poster])
})

it('keeps a search term within one segment of the address', () => {
  expect(memberSearchPath('a/b?c#d', 12)).toBe('/tendrix/members/approved/search/12/a%2Fb%3Fc%23d')
})

// `showmod` is required in each case; a role can only rule somebody out, and a missing one
// doesn't.
it.each([
  ['Moderator', true, true],
  ['User', true, false],
  [undefined, true, true],
  ['Moderator', false, false],
] as const)(
  'shows a person with the role %s and showmod %s as a volunteer: %s',
  (systemrole, showmod, shown) => {
    expect(isShownAsVolunteer({ systemrole, settings: { showmod } })).toBe(shown)
  },
)
