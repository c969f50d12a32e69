/*
 * Checks that the stats store ignores an answer that was asked for before the last `clear`, by
 * holding back two requests and answering them in reverse order.
 */
import { expect, it } from 'vitest'
import type { Dashboard } from '@/records/statistics'
import { useStatsStore } from './stats'
import { useFakeApi } from '@/testing/stores'

it('drops the figures of a group that came after the next one was chosen', async () => {
  const answers: ((dashboard: Dashboard) => void)[] = []
  useFakeApi({ dashboard: { fetch: () => new Promise((resolve) => answers.push(resolve)) } })
  const store = useStatsStore()
  const period = { start: '2024-01-01', end: '2024-02-01' }

  const fetches = [1, 2].map((group) => {
    store.clear()
    return store.fetch({ ...period, group })
  })
  // Group 2 is answered first. The answer for group 1 comes last and would overwrite its figures
  // if only the order of arrival counted.
  answers[1]!({ MessageBreakdown: { Offer: 2, Wanted: 2 } })
  answers[0]!({ MessageBreakdown: { Offer: 1, Wanted: 1 } })
  await Promise.all(fetches)

  expect(store.get('MessageBreakdown')).toEqual({ Offer: 2, Wanted: 2 })
  store.clear()
  expect(store.get('MessageBreakdown')).toBeUndefined()
})
