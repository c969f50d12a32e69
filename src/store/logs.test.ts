/*
 * Feeds pages of log entries from fake clients. One numbers its pages by the context it is sent,
 * one leaves its answers open so that they can be given in reverse, and one replies with neither
 * entries nor a context.
 */
import { expect, it, vi } from 'vitest'
import type { LogsAPI, LogsQuery } from '@/api/LogsAPI'
import type { Log } from '@/records/log'
import { useLogsStore } from './logs'
import { useFakeApi } from '@/testing/stores'

type Page = Awaited<ReturnType<LogsAPI['fetch']>>
const page = (id: number): Page => ({
  ret: 0,
  status: 'Success',
  logs: [{ id } as Log],
  context: { next: id },
})
const query: LogsQuery = { logtype: 'user', userid: 5, context: null }

it('goes on where the last page ended, and from the start once it was cleared', async () => {
  // Without a context the page is 0 + 1 = 1, and a context of `{ next: 1 }` gives page 2, so the
  // ids show which context was sent.
  const fetch = vi.fn(async (query: LogsQuery) => page(Number(query.context?.next ?? 0) + 1))
  useFakeApi({ logs: { fetch } })
  const store = useLogsStore()
  await store.fetch(query)
  expect(await store.fetch(query)).toEqual({ next: 2 })
  expect(store.list.map(({ id }) => id)).toEqual([1, 2])
  store.clear()
  await store.fetch(query)
  expect(store.list.map(({ id }) => id)).toEqual([1])
})

it('drops a page that comes after the list was cleared for somebody else', async () => {
  // Holds one resolver for each request in the order of sending: 0 for user 5, 1 for user 6.
  const answers: ((page: Page) => void)[] = []
  useFakeApi({ logs: { fetch: () => new Promise((resolve) => answers.push(resolve)) } })
  const store = useLogsStore()
  const late = store.fetch(query)
  store.clear()
  const fetched = store.fetch({ ...query, userid: 6 })
  // The later request is answered first, so that the outdated page is the last to arrive.
  answers[1]!(page(6))
  answers[0]!(page(5))
  await Promise.all([late, fetched])
  expect(store.list.map(({ id }) => id)).toEqual([6])
  expect(store.context).toEqual({ next: 6 })
})

it('ends the list when the session has ended meanwhile', async () => {
  useFakeApi({ logs: { fetch: vi.fn().mockResolvedValue({ ret: 1, status: 'Not logged in' }) } })
  const store = useLogsStore()
  expect(await store.fetch(query)).toBeNull()
  expect(store.list).toEqual([])
})
