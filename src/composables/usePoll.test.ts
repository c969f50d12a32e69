import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { usePoll } from './usePoll'

it('goes on after a failure, and ends with its screen', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const step = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(undefined)
  const screen = effectScope()
  screen.run(() => usePoll(step, 1000))

  await vi.advanceTimersByTimeAsync(2000)
  expect(step).toHaveBeenCalledTimes(3)
  screen.stop()
  await vi.advanceTimersByTimeAsync(5000)
  expect(step).toHaveBeenCalledTimes(3)
  vi.useRealTimers()
})
