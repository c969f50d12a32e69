/*
 * Checks that one answer of the server serves for ten seconds, with a fake clock that moves only
 * when the test advances it.
 */
import { afterEach, expect, it, vi } from 'vitest'
import type { RecentPost } from '@/records/activity'
import { useActivityStore } from './activity'
import { useFakeApi } from '@/testing/stores'

afterEach(() => void vi.useRealTimers())

it('asks the server once in ten seconds, however often the map asks, also when it fails', async () => {
  vi.useFakeTimers()
  const fetch = vi
    .fn()
    .mockResolvedValueOnce([{ id: 1 } as RecentPost])
    .mockRejectedValueOnce(new Error('Down'))
  useFakeApi({ activity: { fetch } })
  const store = useActivityStore()
  // The passes run at 0 to 9 seconds, all under the pause, so clearing the list each time costs no
  // new request.
  for (let second = 0; second < 10; second++) {
    store.clearRecentMessages()
    await store.fetchRecentMessages()
    expect(store.listRecentMessages).toHaveLength(1)
    vi.advanceTimersByTime(1000)
  }
  expect(fetch).toHaveBeenCalledTimes(1)
  // The clock now stands at exactly 10 seconds, which is enough to ask again. The time is noted
  // before the request, so this failure also starts a pause and the next call falls back on the
  // first answer.
  await expect(store.fetchRecentMessages()).rejects.toThrow('Down')
  await store.fetchRecentMessages()
  expect(fetch).toHaveBeenCalledTimes(2)
})
