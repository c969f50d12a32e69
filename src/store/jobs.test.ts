/*
 * Checks that a failed search sets `blocked` and leaves the earlier adverts in place.
 */
import { expect, it, vi } from 'vitest'
import type { Job } from '@/records/job'
import { useJobsStore } from './jobs'
import { useFakeApi } from '@/testing/stores'

it('keeps the adverts that it has when new ones are blocked', async () => {
  const jobs = [{ id: 1 }] as Job[]
  const fetch = vi.fn().mockResolvedValueOnce(jobs).mockRejectedValueOnce(new Error('Blocked'))
  useFakeApi({ job: { fetch } })
  const store = useJobsStore()
  await store.fetch({ location: 'SB1 1AA' })
  await store.fetch({ location: 'SB5 5EE' })
  expect(store).toMatchObject({ list: jobs, blocked: true })
  // An empty list is still an answer: `!jobs` is false for it, so it replaces the old adverts and
  // lifts `blocked`.
  fetch.mockResolvedValueOnce([])
  await store.fetch({ location: 'SB9 9ZZ' })
  expect(store).toMatchObject({ list: [], blocked: false })
})
