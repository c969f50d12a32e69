/*
 * Runs the poll on fake timers and counts the calls of a mock step, so that minutes of pauses,
 * failures and the end of the scope pass at once.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { usePoll } from './usePoll'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it('goes on after failures, more slowly each time, and ends with its screen', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const step = vi.fn().mockRejectedValue(new Error('offline'))
  const screen = effectScope()
  screen.run(() => usePoll(step, 10_000))

  const runs: number[] = []
  for (let minute = 0; minute < 4; minute++) {
    await vi.advanceTimersByTimeAsync(60_000)
    runs.push(step.mock.calls.length)
  }
  expect(runs).toEqual([3, 4, 5, 6])
  step.mockResolvedValue(undefined)
  await vi.advanceTimersByTimeAsync(80_000)
  // Six runs have failed so far. One success sets the count of failures back to zero, so the pause
  // is short again and further runs fit in.
  expect(step.mock.calls.length).toBeGreaterThan(7)
  screen.stop()
  step.mockClear()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(step).not.toHaveBeenCalled()
})

it('runs a step at once on request, without starting a second timer', async () => {
  const step = vi.fn().mockResolvedValue(undefined)
  const again = effectScope().run(() => usePoll(step, 1000))!
  await vi.advanceTimersByTimeAsync(500)
  await Promise.all([again(), again()])
  expect(step).toHaveBeenCalledTimes(3)
  // Each run cancels the timer before it, so one is left: 3 + 1 = 4 runs, not 5.
  await vi.advanceTimersByTimeAsync(1000)
  expect(step).toHaveBeenCalledTimes(4)
})
