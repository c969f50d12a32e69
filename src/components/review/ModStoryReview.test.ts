import { expect, it, vi } from 'vitest'
import { press, showModerator } from '@/testing/screens'
import { later } from '@/testing/stores'
import ModStoryReview from './ModStoryReview.vue'

it('sends no opposite decision while one is on its way', async () => {
  const [unanswered] = later<void>()
  const stories = { useForPublicity: vi.fn(() => unanswered), dontUseForPublicity: vi.fn(() => unanswered) }
  const story = { id: 3, headline: 'A new desk', story: 'It fits!', public: true }
  showModerator(ModStoryReview, { story }, { stories })
  await press('Hide')
  await press('Good for publicity')
  expect(stories.dontUseForPublicity).toHaveBeenCalledOnce()
  expect(stories.useForPublicity).not.toHaveBeenCalled()
})
