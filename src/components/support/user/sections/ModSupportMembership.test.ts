/*
 * Checks which option the mail frequency menu selects, for a frequency given as text, as a number
 * or not at all.
 */
import { expect, it } from 'vitest'
import { showModerator } from '@/testing/screens'
import ModSupportMembership from './ModSupportMembership.vue'

it.each([
  ['24', 'Every day'],
  [0, 'Never'],
  [null, undefined],
])('shows the mail frequency %j as %s', (emailfrequency, shown) => {
  const membership = { id: 1, nameshort: 'Ashcombe', role: 'Member', emailfrequency }
  const row = showModerator(ModSupportMembership, { membership, user: { id: 14 } })
  const select = row.get<HTMLSelectElement>('.settings select').element
  // When no option matches, `selectedIndex` is -1, so there is no option to read and the text is
  // undefined.
  expect(select.options[select.selectedIndex]?.text).toBe(shown)
})
