/*
 * Runs the isochrones store against a fake API, to check that the two parts of its cache stay
 * separate and that a failed refresh doesn't make a successful creation look failed.
 */
import { expect, it, vi } from 'vitest'
import type { Isochrone } from '@/records/isochrone'
import { useIsochronesStore } from './isochrones'
import { useFakeApi } from '@/testing/stores'

const area = (id: number) => ({ id, minutes: 15 }) as Isochrone

it("keeps one's own areas apart from those of everybody", async () => {
  useFakeApi({ isochrone: { fetch: async (query) => (query?.all ? [area(1), area(2)] : [area(1)]) } })
  const store = useIsochronesStore()
  await store.fetch()
  await store.fetch({ all: true })
  expect(Object.keys(store.list)).toEqual(['1'])
  expect(Object.keys(store.all)).toEqual(['1', '2'])
})

it('does not create an area twice when the refresh after it fails', async () => {
  // The first add has to resolve although each refresh rejects with "Offline". The second has to
  // reject with its own request's error, not the refresh's.
  const add = vi.fn().mockResolvedValueOnce(1).mockRejectedValueOnce(new Error('Unknown postcode'))
  useFakeApi({ isochrone: { add, fetch: vi.fn().mockRejectedValue(new Error('Offline')) } })
  const work = { minutes: 20, locationid: 1, nickname: 'Work' }
  await useIsochronesStore().add(work)
  await expect(useIsochronesStore().add(work)).rejects.toThrow('Unknown postcode')
})
