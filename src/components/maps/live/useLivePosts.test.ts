/*
 * Runs the replay through 106 seconds of fake time, and checks which cards show and how often the
 * API is asked.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import type { RecentPost } from '@/records/activity'
import { useLivePosts } from './useLivePosts'

/**
 * Hoisted, because `vi.mock` moves above the imports and its factory needs this mock.
 */
const fetch = vi.hoisted(() => vi.fn<() => Promise<RecentPost[]>>())
vi.mock('@/api', () => ({ useApi: () => ({ activity: { fetch } }) }))

afterEach(() => void vi.useRealTimers())

const post = (id: number, second: number, lat = 52): RecentPost => ({
  id,
  message: { id, subject: 'OFFER: Lamp', arrival: new Date(1e12 + second * 1000).toISOString() },
  group: { lat, lng: 0, namedisplay: 'Ashcombe' },
})

it('replays at the real pace, fetches again when it has run out, and keeps its cards meanwhile', async () => {
  vi.useFakeTimers()
  fetch.mockResolvedValue([post(4, 400), post(3, 30), post(2, 10, 0), post(1, 0)])
  const scope = effectScope()
  const { shown, error } = scope.run(useLivePosts)!
  async function idsAfter(seconds: number) {
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return shown.value.map(({ id }) => id)
  }

  // Post 2 lies at 0, 0 and is left out, though its ten seconds have passed.
  expect(await idsAfter(29)).toEqual([1])
  expect(await idsAfter(1)).toEqual([1, 3])
  expect(fetch).toHaveBeenCalledTimes(1)
  // Post 4 came 400 seconds after post 1, too late for the first replay. In the second fetch it is
  // the oldest unseen post, so it is due at once.
  expect(await idsAfter(1)).toEqual([1, 3, 4])

  fetch.mockRejectedValue(new Error('Offline'))
  expect(await idsAfter(15)).toEqual([1, 3, 4])
  expect(error.value).toBeDefined()

  scope.stop()
  await idsAfter(60)
  // The calls came at 0, 31 and 41 seconds; the last one failed.
  expect(fetch).toHaveBeenCalledTimes(3)
})
