/*
 * Tests how the user store merges answers into its cache, with a fake server client for each test.
 * The cases cover parts that a later answer leaves out, a change that is refused, and an answer
 * that arrives after a newer change. Most fill the cache first, because `edit` and the merging
 * work on a person who is already there.
 */
import { expect, it, vi } from 'vitest'
import type { SupportedUser } from '@/records/support'
import { later, useFakeApi } from '@/testing/stores'
import { useUserStore } from './user'

const mel: SupportedUser = { id: 5, displayname: 'Mel' }

function setUp(user: Parameters<typeof useFakeApi>[0]['user']) {
  useFakeApi({ user })
  return useUserStore()
}

it('shows the new ratings once somebody is rated', async () => {
  // Nobody is cached when the rating is sent, so there are no counts to adjust. `Mine` can only
  // come from the reread, which calls `fetch`.
  const rated = { ...mel, info: { ratings: { Up: 1, Down: 0, Mine: 'Up' as const } } }
  const store = setUp({ rate: vi.fn(), fetch: vi.fn().mockResolvedValue(rated) })
  await store.rate({ id: 5, rating: 'Up' })
  expect(store.get(5)?.info?.ratings?.Mine).toBe('Up')
})

it('keeps a profile that a later fetch did not ask for', async () => {
  const fetch = vi
    .fn()
    .mockResolvedValueOnce({ ...mel, info: { offers: 2 } })
    .mockResolvedValueOnce(mel)
  const store = setUp({ fetch })
  await store.fetch({ id: 5, info: true })
  await store.fetch({ id: 5 })
  // The second answer has no `info`, so the 2 survives only if the older entry's parts are merged
  // in. The id as text must find the same entry.
  expect(store.get('5')?.info?.offers).toBe(2)
})

it('adds the profile to what a search has brought', async () => {
  const bans = [{ date: '2026-05-01', group: 'Ashcombe', byemail: 'mo@example.test' }]
  const store = setUp({
    search: vi.fn().mockResolvedValue([{ ...mel, bans, chatrooms: [{ id: 1 }] }]),
    fetch: vi.fn().mockResolvedValue({ ...mel, info: { offers: 2 } }),
  })
  await store.search({ search: 'mel' })
  await store.fetch({ id: 5, info: true })
  expect(store.get(5)).toMatchObject({ bans, chatrooms: [{ id: 1 }], info: { offers: 2 } })
})

it('leaves somebody as they were when the server refuses a change', async () => {
  const store = setUp({
    fetch: vi.fn().mockResolvedValue({ ...mel, trustlevel: 'Basic' }),
    save: vi.fn().mockRejectedValue(new Error('Permission denied')),
  })
  await store.fetch({ id: 5 })
  await expect(store.edit({ id: 5, trustlevel: 'Declined' })).rejects.toThrow('Permission denied')
  expect(store.get(5)?.trustlevel).toBe('Basic')
})

it('resolves a search to the people found, whoever else is cached', async () => {
  const store = setUp({
    fetch: vi.fn().mockResolvedValue({ id: 9, displayname: 'Anna' }),
    search: vi.fn().mockResolvedValue([mel]),
  })
  await store.fetch({ id: 9 })
  expect(await store.search({ search: 'mel' })).toEqual([mel])
  // Both people are there, so a search adds to the cache. Number keys are listed in ascending
  // order, hence 5 before 9, although 9 was fetched first.
  expect(Object.keys(store.list)).toEqual(['5', '9'])
})

it('adds the profile from an answer that comes after a change, but no old values', async () => {
  const [late, answer] = later<SupportedUser>()
  // The first call fills the cache and the second waits for `answer`. Any further one fails, so a
  // reread can't supply the expected values.
  const fetch = vi
    .fn()
    .mockResolvedValueOnce(mel)
    .mockReturnValueOnce(late)
    .mockRejectedValue(new Error('lost'))
  const store = setUp({ fetch, save: vi.fn() })
  await store.fetch({ id: 5 })
  // Must start before the edit and stay unawaited: its answer then holds the old `Basic`, which
  // may not replace `Declined`, but also a profile that is still wanted.
  const opening = store.fetch({ id: 5, info: true })
  await store.edit({ id: 5, trustlevel: 'Declined' })
  answer({ ...mel, trustlevel: 'Basic', info: { offers: 2 } })
  await opening
  expect(store.get(5)).toMatchObject({ trustlevel: 'Declined', info: { offers: 2 } })
})
