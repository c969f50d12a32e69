/*
 * Checks a period that ends at this moment and one that is made of whole days.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { daysOf, periodOf } from './period'

afterEach(() => vi.useRealTimers())

it('covers the last 7 days up to now', () => {
  vi.useFakeTimers({ now: new Date('2024-03-08T10:30') })
  expect(periodOf('week')).toEqual({ start: new Date('2024-03-01T10:30'), end: new Date('2024-03-08T10:30') })
})

it('counts the last of specific dates whole', () => {
  const period = periodOf('custom', '2024-03-01', '2024-03-31')
  // These dates carry a time because Date reads a bare date as UTC, while dayjs reads it as local.
  expect(period).toEqual({ start: new Date('2024-03-01T00:00'), end: new Date('2024-03-31T23:59:59.999') })
  expect(daysOf(period)).toEqual(['2024-03-01', '2024-03-31'])
})
