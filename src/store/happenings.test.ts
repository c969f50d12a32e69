/*
 * Runs the communityevents store against a fake API whose methods are mocks, so each test decides
 * what the server answers and when. Events enter the store through `fetch`, are changed by `save`,
 * `delete` or `setDates`, and are read back with `get`. Two tests concern timing: the order of the
 * calls for dates, and a page that arrives after later changes.
 */
import { expect, it, vi } from 'vitest'
import type { CommunityEvent } from '@/records/happening'
import { useCommunityeventsStore } from './communityevents'
import { later, useFakeApi } from '@/testing/stores'

const event = (id: number, more: Partial<CommunityEvent> = {}) =>
  ({ id, title: `Event ${id}`, dates: [], groups: [], ...more }) as CommunityEvent

const page = (...records: CommunityEvent[]) => ({ records, context: { last: records.at(-1)?.id } })

it('finds a single record by its id as text', async () => {
  useFakeApi({ communityevent: { fetch: vi.fn().mockResolvedValue({ records: [event(3)] }) } })
  const store = useCommunityeventsStore()
  await store.fetch({ id: '3' })
  expect(store.get('3')?.title).toBe('Event 3')
})

it('adds the new dates before the old ones go, so that a failure loses none', async () => {
  const steps: string[] = []
  useFakeApi({
    communityevent: {
      addDate: async (_, { start }) => void steps.push(`add ${start}`),
      removeDate: async (_, dateid) => void steps.push(`remove ${dateid}`),
    },
  })
  await useCommunityeventsStore().setDates({
    id: 1,
    olddates: [{ id: 5, start: 'Monday', end: 'Monday' }],
    newdates: [
      { start: 'Tuesday', end: 'Tuesday' },
      { start: 'Wednesday', end: null },
    ],
  })
  // Wednesday has no end, so it is never sent. Date 5 goes because the new dates don't include
  // that object.
  expect(steps).toEqual(['add Tuesday', 'remove 5'])
})

it('brings nothing back that was approved or deleted while a page was on its way', async () => {
  const waiting = page(event(1, { pending: true }), event(2, { pending: true }))
  const [answer, arrive] = later<typeof waiting>()
  const fetch = vi.fn().mockResolvedValueOnce(waiting).mockReturnValueOnce(answer)
  // From the third call on, fetching fails, so the approved state can't come from a reread.
  fetch.mockRejectedValue(new Error('Offline'))
  useFakeApi({ communityevent: { fetch, save: vi.fn(), del: vi.fn() } })
  const store = useCommunityeventsStore()
  await store.fetch()
  // Not awaited: this request has to begin before the two changes, or its answer would count as
  // the newer one.
  const late = store.fetch()
  await store.save({ id: 1, pending: false })
  await store.delete({ id: 2 })
  arrive(waiting)
  // The late page still says that both are pending. Record 1 keeps its newer cached copy, and
  // record 2 is skipped because it has left the cache.
  expect((await late).records).toMatchObject([{ id: 1, pending: false }])
})

it('leaves an event in the queue when its approval is refused', async () => {
  useFakeApi({
    communityevent: {
      fetch: vi.fn().mockResolvedValue(page(event(1, { pending: true }))),
      save: vi.fn().mockRejectedValue(new Error('Permission denied')),
    },
  })
  const store = useCommunityeventsStore()
  await store.fetch({ pending: true })
  await expect(store.save({ id: 1, pending: false })).rejects.toThrow('Permission denied')
  expect(store.get(1)?.pending).toBe(true)
})
