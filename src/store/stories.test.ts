/*
 * Checks what the stories store shows after fetches, votes and reviews, with a fake API that gives
 * a different answer to each call. The cases turn on order and failure: a list that arrives after
 * a single story, a refresh that fails after an accepted vote, and a review that is refused at
 * first.
 */
import { expect, it, vi } from 'vitest'
import type { Story } from '@/records/story'
import { useStoriesStore } from './stories'
import { later, useFakeApi } from '@/testing/stores'

const story = (id: number, more: Partial<Story> = {}) => ({ id, headline: `Story ${id}`, ...more }) as Story

it('shows the stories of the last fetch only', async () => {
  const fetch = vi
    .fn()
    .mockResolvedValueOnce([story(1), story(2)])
    .mockResolvedValueOnce([story(3)])
  useFakeApi({ stories: { fetch } })
  const store = useStoriesStore()
  await store.fetch({ groupid: null })
  await store.fetch({ reviewed: 0 })
  expect(Object.keys(store.list)).toEqual(['3'])
})

it('keeps a story that was opened while the list was still on its way', async () => {
  const [first, answer] = later<Story[]>()
  const fetch = vi
    .fn()
    .mockReturnValueOnce(first)
    .mockResolvedValueOnce([story(2)])
  useFakeApi({ stories: { fetch } })
  const store = useStoriesStore()
  const list = store.fetch({ groupid: 1 })
  await store.fetch({ id: '2' })
  // The list comes after story 2 was opened and doesn't contain it, yet mustn't push it out.
  answer([story(1)])
  await list
  expect(store.get('2')?.headline).toBe('Story 2')
})

it('shows what loving a story has changed', async () => {
  const fetch = vi
    .fn()
    .mockResolvedValueOnce([story(1, { likes: 2, liked: false }), story(2)])
    .mockResolvedValueOnce([story(1, { likes: 3, liked: true })])
  useFakeApi({ stories: { fetch, love: vi.fn() } })
  const store = useStoriesStore()
  await store.fetch({ groupid: 1 })
  await store.love({ id: 1 })
  // The second answer holds story 1 alone, with the server's count of 3. Story 2 must survive that
  // refresh, though a fetch of a list would have replaced it.
  expect(store.get(1)).toMatchObject({ likes: 3, liked: true })
  expect(store.get(2)).toBeDefined()
})

it('counts a vote even if the refresh after it fails', async () => {
  // Each fetch after the first fails, so the new count can't come from the server.
  const fetch = vi
    .fn()
    .mockResolvedValueOnce([story(1, { likes: 2 })])
    .mockRejectedValue(new Error('Offline'))
  useFakeApi({ stories: { fetch, love: vi.fn() } })
  const store = useStoriesStore()
  await store.fetch({ groupid: 1 })
  await store.love({ id: 1 })
  // The store has worked this out itself: 2 likes and one's own make 3.
  expect(store.get(1)).toMatchObject({ likes: 3, liked: true })
})

it('drops a reviewed story once the server has agreed', async () => {
  const useForNewsletter = vi.fn().mockRejectedValueOnce(new Error('Permission denied')).mockResolvedValue({})
  useFakeApi({ stories: { fetch: vi.fn().mockResolvedValue([story(1)]), useForNewsletter } })
  const store = useStoriesStore()
  await store.fetch({ newsletter: true })
  await expect(store.useForNewsletter({ id: 1 })).rejects.toThrow()
  // The refused request must leave the story in place, so that it can be reviewed again.
  expect(store.get(1)).toBeDefined()
  await store.useForNewsletter({ id: 1 })
  expect(store.get(1)).toBeUndefined()
})
