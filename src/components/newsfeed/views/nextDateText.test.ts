/*
 * Checks which of several dates is chosen and how it is written, with the clock held at a fixed
 * moment.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { nextDateText } from './nextDateText'

const date = (from: number, to = from) => ({
  start: new Date(2024, 2, from, 9),
  end: new Date(2024, 2, to, 11),
})

afterEach(() => vi.useRealTimers())

it.each([
  ['one that ended earlier today', [date(4), date(5), date(12)], 'Tue, 5th Mar 09:00 - 11:00'],
  ['one over several days', [date(4, 6)], 'Mon, 4th Mar 09:00 - Wed, 6th Mar 11:00'],
  ['none that has passed', [date(4)], undefined],
  ['nothing without dates', null, undefined],
])('shows %s', (_, dates, text) => {
  // This is two hours after date(5) ends, yet that date still counts, because whole days are
  // compared.
  vi.setSystemTime(new Date(2024, 2, 5, 13))
  expect(nextDateText(dates)).toBe(text)
})
