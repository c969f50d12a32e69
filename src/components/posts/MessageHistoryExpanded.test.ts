/*
 * Checks the facts about a poster: the number of open posts and the distance.
 */
import { expect, it } from 'vitest'
import { showModerator } from '@/testing/screens'
import MessageHistoryExpanded from './MessageHistoryExpanded.vue'

const poster = { id: 9, displayname: 'Priya Nair' }

// A count of zero is left out rather than written, and the singular is used for exactly 1. Without
// counts and at zero miles, no fact remains.
it.each([
  [{ openoffers: 3, openwanteds: 0 }, 1, ['3 open OFFERs', 'About 1 mile away']],
  [{ openoffers: 1, openwanteds: 1 }, 2.5, ['1 open OFFER • 1 open WANTED', 'About 2.5 miles away']],
  [undefined, 0, []],
])('with %o open, %s miles away', (info, milesaway, facts) => {
  const messageOverride = { id: 1, fromuser: { ...poster, info }, milesaway, groups: [] }
  const history = showModerator(MessageHistoryExpanded, { id: 1, messageOverride })
  expect(history.findAll('.d-block').map((fact) => fact.text())).toEqual(facts)
})
