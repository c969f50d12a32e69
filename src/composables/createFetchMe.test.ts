/*
 * Checks when fetchMe waits for the server and when it only refreshes in the background. The
 * session API is faked so that each fetch stays open until a test resolves or rejects it, and the
 * store starts with a user who holds work but not aboutme.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { SessionParts } from '@/api/SessionAPI'
import type { Answer } from '@/records/common'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useMiscStore } from '@/store/misc'
import { useFakeApi } from '@/testing/stores'
import { useMe } from './useMe'

let answers: { resolve: (parts: SessionParts) => void; reject: (error: Error) => void }[]
const fetch = vi.fn()

beforeEach(() => {
  answers = []
  fetch.mockReset().mockImplementation(
    () =>
      new Promise((resolve, reject) => {
        answers.push({ resolve: (parts) => resolve(parts as Answer & SessionParts), reject })
      }),
  )
  useFakeApi({ session: { fetch } })
  // With this set, fetchMe asks for just the named parts; otherwise it adds 'expectedreplies'.
  useMiscStore().set({ key: 'tendrix', value: true })
  useAuthStore().setUser({ id: 1, displayname: 'Mo', work: { total: 1 } } as Me)
})

const settled = async (promise: Promise<void>) => {
  let done = false
  void promise.then(() => (done = true))
  await Promise.resolve()
  // A timer runs after all pending promise callbacks, so a promise still open here is really
  // waiting for an answer.
  await new Promise((resolve) => setTimeout(resolve))
  return done
}

it('does not wait for what is already held, but refreshes it', async () => {
  expect(await settled(useMe().fetchMe(['work']))).toBe(true)
  expect(fetch).toHaveBeenCalledOnce()
  answers[0]!.resolve({ work: { total: 2 } })
  await vi.waitFor(() => expect(useAuthStore().work.total).toBe(2))
})

it('waits for what is missing, and for the server when told to', async () => {
  const { fetchMe } = useMe()
  // The first call waits because aboutme is missing, the second because of its flag, although work
  // is held.
  for (const waiting of [fetchMe(['aboutme']), fetchMe(['work'], true)]) {
    expect(await settled(waiting)).toBe(false)
  }
})

it("does not fail on a members' page when all that was asked for is held", async () => {
  useMiscStore().set({ key: 'tendrix', value: false })
  // An empty array is truthy and so counts as held. The 0 doesn't, but that part is added by
  // fetchMe and not asked for, so it isn't waited for either.
  useAuthStore().keepParts({ groups: [], expectedreplies: 0 })
  const refresh = useMe().fetchMe(['me', 'groups'])
  answers[0]!.reject(new Error('offline'))
  await expect(refresh).resolves.toBeUndefined()
})

it('joins a fetch that is under way', async () => {
  const { fetchMe } = useMe()
  const calls = [fetchMe(['work'], true), fetchMe(['work'], true)]
  // fetchMe runs up to its first await at once, so the second call already finds the first one's
  // promise.
  expect(fetch).toHaveBeenCalledOnce()
  answers[0]!.resolve({ work: {} })
  await Promise.all(calls)
})

it('asks again after a failure', async () => {
  const { fetchMe } = useMe()
  const failed = fetchMe(['work'], true)
  answers[0]!.reject(new Error('offline'))
  await expect(failed).rejects.toThrow('offline')
  // The failed fetch has removed its entry, so there is nothing left to join.
  void fetchMe(['work'], true)
  expect(fetch).toHaveBeenCalledTimes(2)
})
