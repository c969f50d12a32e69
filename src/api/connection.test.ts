/*
 * Drives the connection watch with fake timers and a stubbed `fetch`, so that hours of waiting
 * pass at once. The state under test lives in the module and outlasts each test, so the hooks
 * reset it. Each test starts with a server that can't be reached.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { connected, noteTransfer, onReturn, watchConnection } from './connection'

const ask = vi.fn<typeof fetch>()
const returned = vi.fn()
onReturn(returned)

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', ask)
  ask.mockReset().mockRejectedValue(new TypeError('Failed to fetch'))
})

afterEach(() => {
  // Must come first: it cancels a pending retry on the fake clock and may call `returned`, which
  // is cleared next.
  noteTransfer(true)
  returned.mockClear()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('asks the server before it believes that a failed request means a lost connection', async () => {
  ask.mockResolvedValue(new Response('{}'))
  noteTransfer(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect([connected.value, ask.mock.calls.length, returned.mock.calls.length]).toEqual([true, 1, 0])
})

it('asks a lost server often at first and then seldom, and tells once when it is back', async () => {
  noteTransfer(false)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(connected.value).toBe(false)
  expect(ask.mock.calls.length).toBeGreaterThan(8)

  await vi.advanceTimersByTimeAsync(10 * 60_000)
  ask.mockClear()
  await vi.advanceTimersByTimeAsync(60_000)
  // After 200 seconds a tenth of the wait reaches the cap of 20 seconds, so a minute holds three
  // requests.
  expect(ask).toHaveBeenCalledTimes(3)

  ask.mockResolvedValue(new Response('{}'))
  await vi.advanceTimersByTimeAsync(20_000)
  noteTransfer(true)
  expect([connected.value, returned.mock.calls.length]).toEqual([true, 1])
})

it('tells when a computer has slept, and hurries when its network may be back', async () => {
  watchConnection()
  await vi.advanceTimersByTimeAsync(5000)
  // Moves the clock but fires no timers, as sleep does.
  vi.setSystemTime(Date.now() + 8 * 3_600_000)
  await vi.advanceTimersByTimeAsync(5000)
  expect(returned).toHaveBeenCalledOnce()
  expect(returned.mock.calls[0]![0]).toBeGreaterThan(8 * 3_600_000 - 1)

  noteTransfer(false)
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  ask.mockClear()
  dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(ask.mock.calls.length).toBeGreaterThan(4)
})
