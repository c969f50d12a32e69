/*
 * Checks that fetching all noticeboards does not strip the details that an earlier fetch of a
 * single one has brought.
 */
import { expect, it } from 'vitest'
import type { Noticeboard } from '@/records/noticeboard'
import { useNoticeboardsStore } from './noticeboards'
import { useFakeApi } from '@/testing/stores'

const place = (id: number): Noticeboard => ({ id, name: `Board ${id}`, lat: 52, lng: -1 })

it('keeps the history of an open noticeboard when the summary list arrives later', async () => {
  const checks = [{ id: 1, checkedat: '2024-03-04T09:00:00Z' }]
  // With an id the fake answers with board 1 and its checks, without one with two bare boards.
  useFakeApi({
    noticeboard: { fetch: async (query) => (query?.id ? [{ ...place(1), checks }] : [place(1), place(2)]) },
  })
  const store = useNoticeboardsStore()
  await store.fetch({ id: '1' })
  await store.fetch()
  expect(store.get('1')?.checks).toHaveLength(1)
  expect(store.get(2)).toBeDefined()
})
