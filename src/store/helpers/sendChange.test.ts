/*
 * Settles a request in different ways and counts what `sendChange` does about it. `apply` and
 * `reread` are mocks shared by the tests and emptied before each one. The clock is fake, so the
 * pauses before later reads take no real time.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { APIError, NetworkError, OutcomeUnknownError } from '@/api/errors'
import { toasts } from '@/utils/toasts'
import { storeResets } from '..'
import { sendChange } from './sendChange'

const refused = new APIError({ path: '/thing', method: 'POST' }, { status: 200, data: { ret: 2 } }, 'No')
const lost = new OutcomeUnknownError('POST /thing')
const offline = new NetworkError('POST /thing')

const apply = vi.fn()
const reread = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  toasts.length = 0
  apply.mockReset()
  reread.mockReset().mockResolvedValue(undefined)
  return () => vi.useRealTimers()
})

const calls = () => [apply, reread].map((step) => step.mock.calls.length)

it('shows an accepted change and then reads it again, unless there is no more to see', async () => {
  expect(await sendChange(Promise.resolve(7), { apply, reread })).toBe(7)
  expect(apply).toHaveBeenCalledExactlyOnceWith(7)
  expect(calls()).toEqual([1, 1])
  await sendChange(Promise.resolve(7), { apply, reread, showsAll: true })
  expect(calls()).toEqual([2, 1])
})

it.each([
  ['refused', refused, 1],
  ['lost', lost, 1],
  ['never sent', offline, 0],
])('after a change that was %s, passes the error on with the truth on screen', async (_, error, reads) => {
  // The reading fails as well, and the caller must still get the error of the change, not this
  // one.
  reread.mockRejectedValue(offline)
  const change = sendChange(Promise.reject(error), { apply, reread, showsAll: true })
  await expect(change).rejects.toBe(error)
  expect(calls()).toEqual([0, reads])
})

it('does not hold back the reason of a failure for a slow network', async () => {
  reread.mockReturnValue(new Promise(() => {}))
  const outcome = expect(sendChange(Promise.reject(lost), { reread })).rejects.toBe(lost)
  // The reading never ends, so the error comes through when the 5000 ms allowed for it are over.
  await vi.advanceTimersByTimeAsync(5000)
  await outcome
})

it.each([
  ['accepted, and shown', () => Promise.resolve(), apply, []],
  ['accepted, but not shown yet', () => Promise.resolve(), undefined, [{ title: 'Saved' }]],
  ['lost', () => Promise.reject(lost), apply, []],
])('reads again later what it could not read after a change that was %s', async (_, send, apply, told) => {
  reread.mockRejectedValueOnce(offline).mockRejectedValueOnce(offline)
  await sendChange(send(), { apply, reread }).catch((error) => expect(error).toBe(lost))
  expect(toasts).toMatchObject(told)
  await vi.runAllTimersAsync()
  // One read at once, one after 5 seconds that fails too, and one 20 seconds later that succeeds
  // and ends the series.
  expect(reread).toHaveBeenCalledTimes(3)
})

it('reads nothing later for the next person', async () => {
  reread.mockRejectedValueOnce(offline)
  await sendChange(Promise.resolve(), { reread })
  // Stands for a change of person: the read that is due after 5 seconds finds its reset stale and
  // gives up.
  storeResets.next()
  await vi.runAllTimersAsync()
  expect(reread).toHaveBeenCalledOnce()
})
