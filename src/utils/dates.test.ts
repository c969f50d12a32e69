/*
 * Checks the date texts against a clock frozen at 18:00 on 22 March 2024, because "today" and
 * "ago" depend on the moment at which they are asked for.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { dateonly, timeadapt, timeago } from './dates'

beforeEach(() => vi.useFakeTimers({ now: new Date('2024-03-22T18:00:00') }))
afterEach(() => vi.useRealTimers())

it('formats dates in English, with an ordinal day', () => {
  expect(dateonly('2024-03-22T14:07:09')).toBe('22nd March, 2024')
  expect(timeadapt('2024-03-22T14:07:09')).toBe('14:07')
  expect(timeadapt('2024-03-21T14:07:09')).toBe('21 Mar 2024 14:07')
  expect(timeago('2024-03-22T15:00:00')).toBe('3 hours ago')
  expect(timeago(undefined)).toBe('')
})
