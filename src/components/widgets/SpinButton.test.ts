/*
 * Tests the button that runs a handler and shows its progress as an icon: a spinner while it runs,
 * then a tick for a while, then its own icon. Timers are faked, and the handler's promise is
 * settled by hand, so that each state can be looked at in turn. The last tests cover the
 * confirmation that can come before the handler.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { mountedDialogs } from '@/composables/dialogs'
import SpinButton from './SpinButton.vue'

/**
 * Settles the promise of the latest run. It is replaced by each call of the handler, so a press
 * must come before its use.
 */
let finish: { resolve: (result?: unknown) => void; reject: (error: Error) => void }
const handler = vi.fn()
const errorHandler = vi.fn()

// `mockReset` also removes the implementation, which is why it is set again for each test.
beforeEach(() => {
  vi.useFakeTimers()
  errorHandler.mockReset()
  handler
    .mockReset()
    .mockImplementation(() => new Promise((resolve, reject) => (finish = { resolve, reject })))
  // Vitest runs a function returned from `beforeEach` after the test.
  return () => vi.useRealTimers()
})

function open(props = {}) {
  const button = mount(SpinButton, {
    props: { variant: 'primary', name: 'save', label: 'Save', handler, ...props },
    global: { config: { errorHandler } },
  })
  // The name after `#icon-` in the link of the drawing, or undefined while the button has no icon.
  const icon = () => button.find('use').attributes('href')?.split('#icon-')[1]
  return { button, icon, press: () => button.trigger('click') }
}

it('runs once for two presses, shows a tick, and starts anew when pressed again', async () => {
  const { icon, press } = open()
  await press()
  // The first run is still pending, so this press must be ignored.
  await press()
  expect(handler).toHaveBeenCalledOnce()
  expect(icon()).toBe('sync')

  finish.resolve()
  await vi.advanceTimersByTimeAsync(4000)
  expect(icon()).toBe('check')
  await press()
  expect(icon()).toBe('sync')

  // The first tick's timer must not hide the second tick.
  finish.resolve()
  // A timer left over from the first tick would run out during these 4 seconds, since a tick ends
  // within 5.
  await vi.advanceTimersByTimeAsync(4000)
  expect(icon()).toBe('check')
  await vi.advanceTimersByTimeAsync(1000)
  expect(icon()).toBe('save')
})

it('shows no tick for a failure, passes it on, and can be pressed again', async () => {
  const { icon, press } = open()
  await press()
  finish.reject(new Error('offline'))
  // Advancing by nothing still lets the callbacks of the rejected promise run.
  await vi.advanceTimersByTimeAsync(0)
  expect(icon()).toBe('save')
  // The error reaches Vue's own error handler, so the button hasn't swallowed it.
  expect(errorHandler.mock.lastCall?.[0].message).toBe('offline')
  await press()
  expect(handler).toHaveBeenCalledTimes(2)
})

it('shows the spinner also without an icon', async () => {
  const { button, icon, press } = open({ name: undefined })
  await press()
  expect(icon()).toBe('sync')
  finish.resolve()
  // With no icon to replace, even a success shows no tick and leaves just the label.
  await vi.advanceTimersByTimeAsync(0)
  expect(button.text()).toBe('Save')
  expect(button.find('use').exists()).toBe(false)
})

it('shows no tick when the handler says that it has done nothing', async () => {
  // This handler returns false at once and not through a promise.
  const { icon, press } = open({ handler: () => false })
  await press()
  await nextTick()
  expect(icon()).toBe('save')
})

it.each([true, false])('asks first, and goes on for a yes only: %s', async (yes) => {
  const { press } = open({ confirm: { title: 'Delete this?' } })
  await press()
  // The confirmation comes from a dynamic import, so it isn't there directly after the press.
  await vi.dynamicImportSettled()
  expect(handler).not.toHaveBeenCalled()
  // A yes closes the question with true. A no closes it with undefined, like a dismissal.
  for (const question of mountedDialogs.keys()) question.close(yes || undefined)
  await vi.runAllTimersAsync()
  expect(handler).toHaveBeenCalledTimes(yes ? 1 : 0)
})

it('withdraws its confirmation when it is unmounted', async () => {
  const { button, press } = open({ confirm: { title: 'Delete this?' } })
  await press()
  await vi.dynamicImportSettled()
  expect(mountedDialogs.size).toBe(1)
  button.unmount()
  await vi.advanceTimersByTimeAsync(0)
  // The question must go with its button, or a later yes would run the handler of a button that no
  // longer exists.
  expect(mountedDialogs.size).toBe(0)
  expect(handler).not.toHaveBeenCalled()
})
