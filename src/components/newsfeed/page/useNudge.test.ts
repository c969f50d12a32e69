/*
 * Checks when a tip appears and when it goes, on fake timers.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { useNudge } from './useNudge'

it('shows each tip once, for five seconds', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { nudging, check } = useNudge()
  check('Lovely weather')
  expect([...nudging]).toEqual([])
  check('UNWANTED paint')
  expect([...nudging]).toEqual(['find'])
  vi.advanceTimersByTime(5000)
  // The text still contains "wanted", but that tip is used up, so only "offer" has an effect.
  check('UNWANTED paint on offer')
  expect([...nudging]).toEqual(['give'])
})
