import { expect, it, vi } from 'vitest'
import { showToast, toasts } from './toasts'

it('replaces an identical toast and restarts its timer', () => {
  vi.useFakeTimers()
  const refuse = () => showToast({ title: 'Sorry', text: 'Somebody was faster.', variant: 'danger' })
  refuse()
  vi.advanceTimersByTime(9000)
  refuse()
  expect(toasts).toHaveLength(1)
  vi.advanceTimersByTime(9000)
  expect(toasts).toHaveLength(1)
  vi.advanceTimersByTime(2000)
  expect(toasts).toHaveLength(0)
})
