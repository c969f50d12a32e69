/*
 * Tests how raw pushes become one common shape, a badge count and a call to clear old
 * notifications. Most tests feed payloads straight into the shared handler; the last one goes
 * through the iPhone's listeners, which a mocked plugin collects so that the test can fire them.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { setBadgeCount } from './badge'
import { createNotificationHandler, startPushes, type PushPayload } from './pushes'

// The real badge skips a count that it already shows; the mock records each call.
vi.mock('./badge', () => ({ setBadgeCount: vi.fn() }))

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory uses this object.
 */
const ios = vi.hoisted(() => ({
  listeners: {} as Record<string, (event: object) => void>,
  permission: 'granted',
  register: vi.fn(),
}))
vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: {
    addListener: async (name: string, listener: () => void) => (ios.listeners[name] = listener),
    requestPermissions: async () => ({ receive: ios.permission }),
    removeAllDeliveredNotifications: async () => {},
    register: ios.register,
  },
}))

const received = vi.fn()
const clearAll = vi.fn()
let handleNotification: (payload: PushPayload) => void

beforeEach(() => {
  vi.clearAllMocks()
  // The handler remembers the last push, so each test needs a new one.
  handleNotification = createNotificationHandler(received, clearAll)
})

/**
 * In the background by default, where repeats are dropped; a test's own `foreground` comes later
 * in the spread and wins.
 */
const push = (additionalData: PushPayload['additionalData'], count?: number | string) =>
  handleNotification({ count, additionalData: { foreground: false, ...additionalData } })

it('reads flags and numbers that come as texts', () => {
  push({ foreground: 'true', tendrix: '1', route: '/chat/5' }, '3')
  // 'many' parses to NaN, which becomes 0, and only a `tendrix` of 1 counts as true.
  push({ foreground: 'false', tendrix: '2' }, 'many')
  expect(received.mock.calls).toEqual([
    [{ foreground: true, tendrix: true, route: '/chat/5', reply: undefined }],
    [{ foreground: false, tendrix: false, route: undefined, reply: undefined }],
  ])
  expect(vi.mocked(setBadgeCount).mock.calls).toEqual([[3], [0]])
})

it('clears the notifications on show when nothing is left to see', () => {
  push({}, 1)
  expect(clearAll).not.toHaveBeenCalled()
  // Without a count the badge is 0, and that is what clears the notifications.
  push({})
  expect(clearAll).toHaveBeenCalledOnce()
  expect(setBadgeCount).toHaveBeenLastCalledWith(0)
})

it('tells the app once of a push that is delivered twice, and keeps the badge right', () => {
  push({ notId: 7, route: '/chat/5' }, 1)
  // 7 and '7' give the same key, so the app isn't told again, but the badge is set before that
  // check.
  push({ notId: '7', route: '/chat/5' }, 2)
  expect(received).toHaveBeenCalledOnce()
  expect(setBadgeCount).toHaveBeenLastCalledWith(2)
  // Without an id, or in the foreground, each one counts.
  push({}, 1)
  push({}, 1)
  push({ notId: 8, foreground: true }, 1)
  push({ notId: 8, foreground: true }, 1)
  // One from the pair above, two without an id and two in the foreground.
  expect(received).toHaveBeenCalledTimes(5)
})

it('takes an answer typed into the notification, though the push itself came before', () => {
  push({ notId: 7, chatids: '55' }, 1)
  // The typed text is part of the key, so this differs from the push before it despite the same
  // id.
  push({ notId: 7, chatids: '55', inlineReply: ' thanks ' }, 1)
  expect(received).toHaveBeenLastCalledWith(
    expect.objectContaining({ reply: { chatid: 55, message: 'thanks' } }),
  )
  // Trimmed, this text is empty, so the push arrives without a reply.
  push({ notId: 9, chatids: '55', inlineReply: '  ' }, 1)
  expect(received).toHaveBeenLastCalledWith(expect.objectContaining({ reply: undefined }))
})

it('handles the pushes of an iPhone too, unless notifications are declined', async () => {
  vi.stubGlobal('Capacitor', { getPlatform: () => 'ios' })
  const registered = vi.fn()
  await startPushes({ registered, received })
  expect(ios.register).toHaveBeenCalledOnce()
  ios.listeners.registration!({ value: 'id' })
  expect(registered).toHaveBeenCalledWith('id')

  const notification = { data: { aps: { badge: 4 }, route: '/chat/5', tendrix: '1' } }
  ios.listeners.pushNotificationReceived!(notification)
  expect(received).toHaveBeenLastCalledWith(expect.objectContaining({ foreground: true, tendrix: true }))
  // The same data now counts as background, because the flag is set by the listener that gets it,
  // not by the payload.
  ios.listeners.pushNotificationActionPerformed!({ notification })
  expect(received).toHaveBeenLastCalledWith(expect.objectContaining({ foreground: false, route: '/chat/5' }))
  expect(setBadgeCount).toHaveBeenLastCalledWith(4)

  ios.permission = 'denied'
  await startPushes({ registered, received })
  // Still the one call from the first start: without permission, `register` isn't reached.
  expect(ios.register).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
})
