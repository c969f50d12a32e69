/*
 * Checks how overlapping runs of one `LatestRequest` settle and which answer reaches `apply`. A
 * newer run takes over the promise of the one before it, so both callers end with the same
 * outcome, while a cancellation has no successor to wait for.
 */
import { expect, it, vi } from 'vitest'
import { later } from '@/testing/stores'
import { LatestRequest } from './LatestRequest'

const never = new Promise<string>(() => {})

it('lets an overtaken fetch wait for the newer answer, and applies only that', async () => {
  const [latest, apply, done] = [new LatestRequest(), vi.fn(), vi.fn()]
  const [newer, answer] = later<string>()
  const first = latest.run(Promise.resolve('old'), apply).then(done)
  void latest.run(newer, apply)
  // A timer fires only after the queued promise callbacks, so the old answer has been handled by
  // now and `done` had its chance to run.
  await new Promise((resolve) => setTimeout(resolve))
  expect(done).not.toHaveBeenCalled()
  answer('new')
  await first
  expect(apply.mock.calls).toEqual([['new']])
})

it.each([
  ['hangs', () => never],
  ['fails', () => Promise.reject(new Error('lost'))],
])('resolves with the newer fetch when the overtaken one %s', async (_, request) => {
  const [latest, apply] = [new LatestRequest(), vi.fn()]
  await Promise.all([latest.run(request(), apply), latest.run(Promise.resolve('new'), apply)])
  expect(apply.mock.calls).toEqual([['new']])
})

it('fails both when the newer one fails', async () => {
  const latest = new LatestRequest()
  // The first request never settles, so its rejection can only come from the newer run.
  const both = [latest.run(never, vi.fn()), latest.run(Promise.reject(new Error('lost')), vi.fn())]
  expect(await Promise.allSettled(both)).toMatchObject([{ status: 'rejected' }, { status: 'rejected' }])
})

it('applies nothing after a cancellation', async () => {
  const [latest, apply] = [new LatestRequest(), vi.fn()]
  const fetching = latest.run(Promise.resolve('old'), apply)
  latest.cancel()
  await fetching
  expect(apply).not.toHaveBeenCalled()
})
