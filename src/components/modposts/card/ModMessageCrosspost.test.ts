/*
 * Checks how the line of a cross-post ends, depending on its collection and outcome: Pending hides
 * the outcome.
 */
import { expect, it } from 'vitest'
import { showModerator } from '@/testing/screens'
import ModMessageCrosspost from './ModMessageCrosspost.vue'

it.each([
  [{ collection: 'Pending', outcome: 'Taken' }, /\S in Pending$/],
  [{ collection: 'Approved', outcome: 'Taken' }, /\S, now Taken$/],
  [{ collection: 'Approved' }, /\S, still open$/],
])('ends the line of a cross-post that is %o', (state, ending) => {
  const message = { id: 2, groupid: 1, subject: 'OFFER: Lamp', arrival: '2026-05-01T10:00:00Z', ...state }
  const line = showModerator(ModMessageCrosspost, { message })
  // Runs of white space become one space, because the patterns spell out single spaces up to the
  // very end.
  expect(line.text().replace(/\s+/g, ' ')).toMatch(ending)
})
