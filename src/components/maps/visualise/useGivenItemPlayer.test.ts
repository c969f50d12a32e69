/*
 * Plays a single item through all its scenes on a fake clock, and checks the flight, the last
 * scene and the requests.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import type { GivenItem } from '@/records/activity'
import { useGivenItemPlayer } from './useGivenItemPlayer'

const fetch = vi.hoisted(() => vi.fn())
vi.mock('@/api', () => ({ useApi: () => ({ visualise: { fetch } }) }))

afterEach(() => void vi.useRealTimers())

const AREA = { swlat: 50, swlng: -3, nelat: 55, nelng: 0 }
/**
 * About 11 km and 111 km from the giver, on either side of the limit of 20 km.
 */
const others = [
  { id: 1, lat: 51.9, lng: -1 },
  { id: 2, lat: 51, lng: -1 },
]
const item = { id: 1, fromlat: 52, fromlng: -1, tolat: 53, tolng: -1, others } as GivenItem

it('plays a hand-over for eleven seconds, then asks for more in the first area', async () => {
  vi.useFakeTimers()
  fetch.mockResolvedValueOnce({ list: [item], context: { id: 1 } }).mockResolvedValue({ list: [] })
  const flyTo = vi.fn(async () => {})
  const { start, current, scene } = effectScope().run(() => useGivenItemPlayer(flyTo))!

  start(AREA)
  // The scenes last 11,000 ms together, so the last one is still on.
  await vi.advanceTimersByTimeAsync(10_999)
  // Must have no effect, as the area is already set.
  start({ ...AREA, swlat: 0 })
  // The replier who lives far away is not in the picture.
  expect(flyTo).toHaveBeenCalledExactlyOnceWith({ swlat: 51.89, swlng: -1.01, nelat: 53.01, nelng: -0.99 })
  expect(scene.value.thanks).toBe(true)

  await vi.advanceTimersByTimeAsync(60_000)
  // `toEqual` ignores undefined keys, so the first call matches although it also passes an
  // undefined `context`. The empty second answer starts no timer, so no third call follows.
  expect(fetch.mock.calls).toEqual([[AREA], [{ ...AREA, context: { id: 1 } }]])
  expect(current.value).toBeUndefined()
})
