import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { usePoll } from './usePoll'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it('goes on after a failure, and ends with its screen', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const step = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(undefined)
  const screen = effectScope()
  screen.run(() => usePoll(step, 1000))

  await vi.advanceTimersByTimeAsync(2000)
  expect(step).toHaveBeenCalledTimes(3)
  screen.stop()
  await vi.advanceTimersByTimeAsync(5000)
  expect(step).toHaveBeenCalledTimes(3)
})

it('runs a step at once on request, without starting a second timer', async () => {
  const step = vi.fn().mockResolvedValue(undefined)
  const again = effectScope().run(() => usePoll(step, 1000))!
  await vi.advanceTimersByTimeAsync(500)
  await Promise.all([again(), again()])
  expect(step).toHaveBeenCalledTimes(3)
  await vi.advanceTimersByTimeAsync(1000)
  expect(step).toHaveBeenCalledTimes(4)
})
