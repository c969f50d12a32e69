/*
 * Checks the limit on steps at once, and the stop after a failure.
 */
import { expect, it, vi } from 'vitest'
import { runPooled } from './runPooled'

it('runs every step, but only so many at once', async () => {
  let running = 0
  const loads: number[] = []
  async function step() {
    loads.push(++running)
    // Keeps the step running while the other workers start; without it the count would never pass
    // 1.
    await new Promise((resolve) => setTimeout(resolve))
    running--
  }
  await runPooled(Array(10).fill(step), 3)
  expect(loads).toHaveLength(10)
  expect(Math.max(...loads)).toBe(3)
})

it('starts nothing more after a failure', async () => {
  const later = vi.fn()
  await expect(runPooled([() => Promise.reject(new Error('Refused')), later], 1)).rejects.toThrow('Refused')
  expect(later).not.toHaveBeenCalled()
})
