/*
 * Checks how the group store merges fetched, listed and changed groups into one cached record per
 * id, with the API mocked. The cases turn on order: which answer comes last, and whether the
 * refresh after a change succeeds.
 */
import { expect, it, vi } from 'vitest'
import type { Group } from '@/records/group'
import { useGroupStore } from './group'
import { later, useFakeApi } from '@/testing/stores'
import { toasts } from '@/utils/toasts'

const full = { id: 1, nameshort: 'Ashcombe', settings: { closed: 0 } } as Group

it('finds a group by id, by id as text, and by short name', async () => {
  useFakeApi({ group: { fetch: vi.fn().mockResolvedValue(full) } })
  const store = useGroupStore()
  await store.fetch({ id: 'ashcombe' })
  for (const key of [1, '1', 'Ashcombe', 'ashcombe']) expect(store.get(key)?.id).toBe(1)
  expect(store.get('Elsewhere')).toBeUndefined()
})

// The second fetch brings no `showmods` and the list brings no `settings`, yet both stay, because
// answers are merged field by field.
it('keeps cached fields that a later fetch does not ask for', async () => {
  const thin = { id: 1, nameshort: 'Ashcombe', region: 'East' } as Group
  const fetch = vi
    .fn()
    .mockResolvedValueOnce({ ...full, showmods: [] })
    .mockResolvedValue(full)
  useFakeApi({ group: { fetch, list: vi.fn().mockResolvedValue([thin]) } })
  const store = useGroupStore()
  await store.fetch({ id: 1, showmods: true })
  await store.fetch({ id: 1 })
  await store.fetchList({ grouptype: 'Trovana' })
  expect(store.get(1)).toMatchObject({ region: 'East', settings: { closed: 0 }, showmods: [] })
})

it('leaves the group as it was when the server refuses a change', async () => {
  const patch = vi.fn().mockRejectedValue(new Error('Permission denied'))
  useFakeApi({ group: { fetch: vi.fn().mockResolvedValue(full), patch } })
  const store = useGroupStore()
  await store.fetch({ id: 1 })
  await expect(store.update({ id: 1, settings: { closed: 1 } })).rejects.toThrow('Permission denied')
  expect(store.get(1)?.settings).toEqual({ closed: 0 })
})

// The settings are sent whole, so each change must start from what the one before it stored. The
// first sends closed 1 with colleagues 1. The second waits in the queue, reads that, and adds
// moderated 1.
it("loses neither of two quick changes of the settings, nor a colleague's", async () => {
  let stored: object = { closed: 0, colleagues: 1 }
  const patch = vi.fn(async ({ settings }) => void (stored = settings))
  const fetch = vi.fn(async ({ polygon }) => {
    // The refresh after a change fails.
    if (polygon) throw new Error('lost')
    return { ...full, settings: stored } as Group
  })
  useFakeApi({ group: { fetch, patch } })
  const store = useGroupStore()
  await store.fetch({ id: 1 })
  await Promise.all([
    store.updateSettings(1, () => ({ closed: 1 })),
    store.updateSettings(1, () => ({ moderated: 1 })),
  ])
  expect(patch).toHaveBeenLastCalledWith({ id: 1, settings: { closed: 1, moderated: 1, colleagues: 1 } })
  expect(store.get(1)?.settings).toEqual(stored)
})

// The first fetch begins before the update but is answered after it, still with closed 0. The
// cache has to ignore that older value.
it('does not let a fetch from before a change undo it', async () => {
  const [late, answer] = later<Group>()
  const fetch = vi
    .fn()
    .mockReturnValueOnce(late)
    .mockResolvedValue({ ...full, settings: { closed: 1 } })
  useFakeApi({ group: { fetch, patch: vi.fn() } })
  const store = useGroupStore()
  const fetching = store.fetch({ id: 1 })
  await store.update({ id: 1, settings: { closed: 1 } })
  answer(full)
  await fetching
  expect(store.get(1)?.settings).toEqual({ closed: 1 })
})

// A picture is sent as an id, so there is nothing to put in the cache until the group is read
// again. That read fails here, though the change itself was accepted.
it('says that a new picture was saved while it cannot be shown', async () => {
  useFakeApi({ group: { fetch: vi.fn().mockRejectedValue(new Error('lost')), patch: vi.fn() } })
  await useGroupStore().update({ id: 1, profile: 7 })
  expect(toasts).toMatchObject([{ title: 'Saved' }])
})
