/*
 * Pins the arithmetic of moving a row's start and the rules for saving a row, in tables of local
 * times in June 2030. The clock stands at noon on the 10th, which decides what counts as past.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { dateRow, endAfterMove, rowProblem } from './dateRows'

/** '10 14:30' is a local time on 10 June 2030. */
const at = (text: string | null) => (text ? new Date(`2030-06-${text.replace(' ', 'T')}`) : null)
const row = (start: string | null, end: string | null, more = {}) =>
  dateRow({ start: at(start), end: at(end), ...more })

beforeEach(() => void vi.setSystemTime(at('10 12:00')!))
afterEach(() => void vi.useRealTimers())

// A row of 26 hours moves by whole days only: a start 23 hours later leaves the end alone, and one
// 48 hours later moves it by two days.
it.each([
  ['10 10:00', '10 12:00', '10 11:30', '10 13:30'],
  ['10 10:00', '10 12:00', '11 10:00', '11 12:00'],
  ['10 10:00', '11 12:00', '10 15:00', '11 12:00'],
  ['10 10:00', '11 12:00', '11 09:00', '11 12:00'],
  ['10 10:00', '11 12:00', '12 10:00', '13 12:00'],
  ['10 19:00', '11 04:00', '10 09:00', '10 18:00'],
  ['10 10:00', '10 12:00', null, null],
  ['10 10:00', null, '11 10:00', null],
  [null, '10 12:00', '11 10:00', '10 12:00'],
])('moving the start of %s - %s to %s ends it at %s', (start, end, newStart, newEnd) => {
  expect(endAfterMove(row(start, end), at(newStart))).toEqual(at(newEnd))
})

// Today's 09:00 passes at noon because only days are compared, and `string` marks an unchanged
// stored date, which skips the limits.
it.each([
  ['an empty row', row(null, null)],
  ['half an hour earlier today', row('10 09:00', '10 09:30')],
  ['three calendar days', row('10 09:00', '12 23:30')],
  ['a long stored date in the past', row('01 09:00', '08 09:00', { id: 1, string: { past: true } })],
  ['a stored date that has begun and was extended', row('09 09:00', '11 09:00', { id: 1 })],
])('accepts %s', (_, accepted) => {
  expect(rowProblem(accepted, 3)).toBeUndefined()
})

// With 3 days from the 11th, the 13th is the last day, so midnight on the 14th is already too
// late.
it.each([
  ['11 09:00', null, 'both a start and an end'],
  [null, '11 09:00', 'both a start and an end'],
  ['11 09:00', '11 08:00', 'after the start'],
  ['11 09:00', '11 09:15', 'at least 30 minutes'],
  ['11 09:00', '14 00:00', 'more than 3 days'],
  ['09 09:00', '10 15:00', 'in the past'],
])('refuses %s - %s', (start, end, problem) => {
  expect(rowProblem(row(start, end), 3)).toContain(problem)
})
