/*
 * Checks how `useChange` runs a step and where the reason of a failure ends up: in `failure`, in a
 * toast, in both, or in an offer to sign in. Each test starts with a new fake API, calls `run`
 * with a step that it settles itself, and then reads the refs and the shared `toasts`. That list
 * outlives a test, so the tests that compare it empty it first.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { APIError, MissingPayloadError, OutcomeUnknownError } from '@/api/errors'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import { toasts } from '@/utils/toasts'
import { useChange } from './useChange'

beforeEach(() => void useFakeApi({}))

const use = (options?: Parameters<typeof useChange>[0]) => effectScope().run(() => useChange(options))!
const refused = new APIError(
  { path: '/thing', method: 'POST' },
  { status: 200, data: { ret: 2, status: 'Permission denied' } },
  'refused',
)

it('runs one change at a time', async () => {
  const { busy, saved, run } = use()
  // `run` calls the step before it first waits, so `finish` is set by the time it is called below.
  let finish!: () => void
  const other = vi.fn()
  const first = run(() => new Promise<void>((resolve) => (finish = resolve)))
  expect(busy.value).toBe(true)
  expect(await run(other)).toBe(false)
  finish()
  expect(await first).toBe(true)
  expect([busy.value, saved.value]).toEqual([false, true])
  // A step that gives false leaves `saved` false, without counting as a failure.
  expect(await run(() => false)).toBe(false)
  expect(other).not.toHaveBeenCalled()
})

it('keeps the reason of a failure until the next try, or shows it in a toast', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const { failure, run } = use()
  expect(await run(() => Promise.reject(refused))).toBe(false)
  expect(failure.value).toBe('Permission denied')
  await run(() => {})
  expect(failure.value).toBe('')

  toasts.length = 0
  const silent = use({ toast: true })
  await silent.run(() => Promise.reject(refused))
  await silent.run(() => Promise.reject(new OutcomeUnknownError()))
  expect(toasts.map(({ title }) => title)).toEqual(['That was not done', 'Please check'])
  // `run` dismisses read toasts before its step, and three seconds on, both count as read.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3000)
  await silent.run(() => {})
  expect(toasts).toEqual([])
  expect(silent.failure.value).toBe('')
  // `showError` returns false for a plain `TypeError`, so `run` throws it on to its caller.
  await expect(silent.run(() => Promise.reject(new TypeError('a bug')))).rejects.toThrow('a bug')
})

it('shows the reason in a toast when the screen has been left meanwhile', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  toasts.length = 0
  const screen = effectScope()
  const { failure, run } = screen.run(() => useChange())!
  let refuse!: (error: Error) => void
  const change = run(() => new Promise((_, reject) => (refuse = reject)))
  // The scope must end before the refusal, because `run` asks whether it is still seen only once
  // the step has failed.
  screen.stop()
  refuse(refused)
  expect(await change).toBe(false)
  expect(toasts).toMatchObject([{ title: 'That was not done', text: 'Permission denied' }])
  // It may be kept, and come back.
  expect(failure.value).toBe('Permission denied')
})

it.each([
  ['is refused', new APIError(refused.request, { data: { ret: 1, status: 'Not logged in' } }, 'refused'), 1],
  ["begins with a read that gets a visitor's answer", new MissingPayloadError('event'), 1],
  ['gets no answer', new OutcomeUnknownError(), 0],
])('offers a new sign-in when one has expired and the change %s', async (_, error, offers) => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const auth = useAuthStore()
  auth.user = { id: 1 } as Me
  const offerLogin = vi.spyOn(auth, 'offerLogin')
  const { failure, run } = use()
  await run(() => {
    // The user goes only after `run` has noted the id 1, which is how it tells an expired sign-in
    // from a visitor.
    auth.expire()
    throw error
  })
  expect(offerLogin).toHaveBeenCalledTimes(offers)
  expect(failure.value).toContain(offers ? 'signed out' : 'again')
})
