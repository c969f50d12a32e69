/*
 * Checks the edges of the meeting's hours: the whole minute of 17:00 still counts as now, and
 * 17:01 leads to next week.
 */
import { expect, it } from 'vitest'
import { meetingAt } from './larkmoot'

// 7 March 2024 was a Thursday.
it.each([
  ['2024-03-07T13:59', 'today'],
  ['2024-03-07T14:00', 'now'],
  ['2024-03-07T17:00', 'now'],
  ['2024-03-07T17:01', 14],
  ['2024-03-06T12:00', 7],
  ['2024-03-09T12:00', 14],
])('%s: %s', (time, expected) => {
  const meeting = meetingAt(new Date(time))
  expect(meeting.state === 'later' ? meeting.next.getDate() : meeting.state).toBe(expected)
})
