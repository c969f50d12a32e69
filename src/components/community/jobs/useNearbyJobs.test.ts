/*
 * Checks that a click before the partner advert shows is dropped, and that one view and one click
 * are counted afterwards.
 */
import { expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useFakeApi } from '@/testing/stores'
import { useNearbyJobs } from './useNearbyJobs'

const bandit = { shown: vi.fn(async () => {}), chosen: vi.fn(async () => {}) }
vi.mock('@/api', () => ({ useApi: () => ({ bandit }) }))

it('counts views and clicks only while the partner advert shows too', async () => {
  useFakeApi({})
  const partnerShown = ref(false)
  const { maybeRecord } = effectScope().run(() => useNearbyJobs('topbar', () => partnerShown.value))!

  maybeRecord()
  partnerShown.value = true
  // The view is counted by a watcher, which runs only after the change has been flushed.
  await nextTick()
  maybeRecord()

  const once = [[{ uid: 'jobs-love-junk', variant: 'topbar' }]]
  expect(bandit.shown.mock.calls).toEqual(once)
  expect(bandit.chosen.mock.calls).toEqual(once)
})
