/*
 * Checks that the two opposite decisions on a story exclude each other while the server has yet to
 * answer.
 */
import { expect, it, vi } from 'vitest'
import { useStoriesStore } from '@/store/stories'
import { press, showModerator } from '@/testing/screens'
import { later } from '@/testing/stores'
import ModStoryReview from './ModStoryReview.vue'

it('sends no opposite decision while one is on its way', async () => {
  // Only the promise is taken and not its resolver, so the first decision stays on its way until
  // the test ends.
  const [unanswered] = later<void>()
  const story = {
    id: 3,
    headline: 'A new desk',
    story: 'It fits!',
    public: true,
    date: '2024-03-04T10:00:00Z',
  }
  const stories = {
    fetch: vi.fn(async () => [story]),
    useForPublicity: vi.fn(() => unanswered),
    dontUseForPublicity: vi.fn(() => unanswered),
  }
  showModerator(ModStoryReview, { story }, { stories })
  useStoriesStore().list[3] = story
  await press('Hide')
  await press('Good for publicity')
  expect(stories.dontUseForPublicity).toHaveBeenCalledOnce()
  expect(stories.useForPublicity).not.toHaveBeenCalled()
})
