/*
 * Checks the labels that `dateTicks` gives for an axis, by formatting its values with its own
 * format.
 */
import { expect, it } from 'vitest'
import { dayjs } from '@/utils/dates'
import { dateTicks } from './chart'

// The days may come unsorted. January is missing from the first case because its start lies before
// the 15th, and the third has only one start of a month, so it names days.
it.each([
  [
    ['2024-04-10', '2024-01-15'],
    ['Feb 2024', 'Mar 2024', 'Apr 2024'],
  ],
  [
    ['2024-01-01', '2024-02-01'],
    ['Jan 2024', 'Feb 2024'],
  ],
  [
    ['2024-03-30', '2024-04-01'],
    ['30 Mar', '31 Mar', '1 Apr'],
  ],
  [['2024-03-30'], ['30 Mar']],
  [[], []],
])('labels an axis of %j without repeating a label', (days, labels) => {
  const { values, format } = dateTicks(days.map((day) => +dayjs(day)))
  expect(values.map((value) => dayjs(value).format(format))).toEqual(labels)
})
