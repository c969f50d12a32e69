/*
 * Checks which toast a new one pushes out: one with the same text, or the earlier news.
 */
import { expect, it, vi } from 'vitest'
import { showToast, toasts } from './toasts'

it('replaces an identical toast and restarts its timer', () => {
  vi.useFakeTimers()
  const refuse = () => showToast({ title: 'Sorry', text: 'Somebody was faster.', variant: 'danger' })
  refuse()
  vi.advanceTimersByTime(9000)
  refuse()
  expect(toasts).toHaveLength(1)
  // Now 18 s after the first press but 9 s after the second. The first timer has fired for an id
  // that is gone.
  vi.advanceTimersByTime(9000)
  expect(toasts).toHaveLength(1)
  vi.advanceTimersByTime(2000)
  expect(toasts).toHaveLength(0)
})

it('shows only the last news, beside what a press has led to', () => {
  const show = (text: string, isNews?: boolean) => showToast({ title: 'Lamp', text, variant: 'info', isNews })
  show('Sent')
  show('Approved meanwhile', true)
  show('Rejected meanwhile', true)
  expect(toasts.map(({ text }) => text)).toEqual(['Sent', 'Rejected meanwhile'])
})
