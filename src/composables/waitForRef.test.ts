/*
 * Checks that the wait passes on the first value that is there and then ends, and that stopping
 * its scope ends it sooner.
 */
import { expect, it, vi } from 'vitest'
import { effectScope, nextTick, shallowRef } from 'vue'
import { waitForRef } from './waitForRef'

it('runs a step once, as soon as the child is there', async () => {
  const step = vi.fn()
  const child = shallowRef<string | null>(null)
  waitForRef(child, step)
  for (const value of ['first', null, 'second']) {
    child.value = value
    // Without a pause after each change, the watcher would run once and see only 'second'.
    await nextTick()
  }
  expect(step.mock.calls).toEqual([['first']])
})

it('waits no longer than its screen is there', async () => {
  const step = vi.fn()
  const child = shallowRef<string>()
  const screen = effectScope()
  screen.run(() => waitForRef(child, step))
  screen.stop()
  child.value = 'late'
  await nextTick()
  expect(step).not.toHaveBeenCalled()
})
