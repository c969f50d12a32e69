/*
 * Confronts the cache of the locations store with answers that come thin, late or not at all. Each
 * test scripts `fetchWithin` with what the server would show at each read. Where the order
 * matters, the resolver of a pending answer is kept in `answer` and called only after a deletion
 * or a save has gone through.
 */
import { expect, it, vi } from 'vitest'
import { OutcomeUnknownError } from '@/api/errors'
import type { Location } from '@/records/location'
import { useLocationsStore } from './locations'
import { useFakeApi } from '@/testing/stores'

const area = { id: 101, name: 'Centre', lat: 52, lng: -1, polygon: 'POLYGON((0 0,0 1,1 1,0 0))' } as Location
const box = { swlat: 51, swlng: -2, nelat: 53, nelng: 0 }

it('keeps an outline when the map asks for areas without them', async () => {
  // `thin` has no `polygon` key at all, so merging its fields over the held record leaves the
  // outline alone.
  const { polygon, ...thin } = area
  const fetchWithin = vi
    .fn()
    .mockResolvedValueOnce({ locations: [area] })
    .mockResolvedValueOnce({ locations: [thin] })
  useFakeApi({ location: { fetchWithin } })
  const store = useLocationsStore()
  await store.fetch({ ...box, areas: true })
  await store.fetch({ ...box, areas: false })
  expect(store.list[101]!.polygon).toBe(polygon)
})

it('does not bring a deleted area back with an answer that was on its way', async () => {
  let answer!: (found: object) => void
  const fetchWithin = vi
    .fn()
    .mockResolvedValueOnce({ locations: [area] })
    .mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  useFakeApi({ location: { fetchWithin, del: vi.fn() } })
  const store = useLocationsStore()
  await store.fetch({ ...box, areas: true })
  // Under way before the deletion, and answered after it with the area still in it.
  const moving = store.fetch({ ...box, areas: true })
  await store.delete({ id: 101, groupid: 1, remap: false })
  answer({ locations: [area] })
  await moving
  expect(store.list[101]).toBeUndefined()
  // Nothing is read for the deletion, least of all the areas of the whole world.
  expect(fetchWithin).toHaveBeenCalledTimes(2)
})

it('keeps a saved area when an older answer arrives', async () => {
  let answer!: (found: object) => void
  const fetchWithin = vi
    .fn()
    .mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
    .mockRejectedValue(new Error('lost'))
  useFakeApi({ location: { fetchWithin, patch: vi.fn() } })
  const store = useLocationsStore()
  const moving = store.fetch({ ...box, areas: true })
  // Further reads fail here, so the new name can only come from `keepSaved()`, whose record is
  // newer than the pending request.
  await store.update({ id: 101, name: 'Old town', polygon: area.polygon!, remap: false })
  answer({ locations: [area] })
  await moving
  expect(store.list[101]!.name).toBe('Old town')
})

it('shows what became of areas whose answers were lost', async () => {
  const lost = vi.fn().mockRejectedValue(new OutcomeUnknownError())
  const added = { ...area, id: 102, name: 'Riverside' }
  const fetchWithin = vi
    .fn()
    .mockResolvedValueOnce({ locations: [area] })
    .mockResolvedValue({ locations: [added] })
  useFakeApi({ location: { fetchWithin, add: lost, del: lost } })
  const store = useLocationsStore()
  await store.fetch({ ...box, areas: true })
  // The reread finds a "Riverside", so the lost answer counts as a success and the call resolves.
  await store.add({ ...added, polygon: area.polygon!, remap: false })
  expect(store.list[102]?.name).toBe('Riverside')
  // Still rejects, but the reread misses 101 both on the map and in the search of the whole world,
  // and so drops it.
  await expect(store.delete({ id: 101, groupid: 1, remap: false })).rejects.toThrow()
  expect(store.list[101]).toBeUndefined()
})
