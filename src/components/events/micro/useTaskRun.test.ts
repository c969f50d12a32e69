/*
 * Checks how a run of tasks counts completions, loads the next task and ends. Each test starts
 * from one given task, with a fake API whose challenge and response can be made to fail or wait.
 * The next task loads after `complete` has resolved, so tests flush promises before they look at
 * it.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useMiscValue } from '@/composables/useMiscValue'
import { later, useFakeApi } from '@/testing/stores'
import { useTaskRun } from './useTaskRun'

const TASK = { type: 'SearchTerm' as const, terms: [] }
const ANSWER = { searchterm1: 1, searchterm2: 2 }

function start() {
  const challenge = vi.fn(async () => TASK)
  const response = vi.fn(async () => {})
  const finish = vi.fn()
  useFakeApi({ microvolunteering: { challenge, response } })
  return { ...useTaskRun(TASK, finish), challenge, response, finish }
}

it('ends after five tasks that count', async () => {
  const { complete, finish, challenge } = start()
  // Six completions with one that doesn't count make five. The first task was given, so only the
  // five that follow are fetched.
  for (const counts of [true, true, false, true, true, true]) {
    expect(finish).not.toHaveBeenCalled()
    await complete(undefined, { counts })
    await flushPromises()
  }
  expect(finish).toHaveBeenCalledOnce()
  expect(challenge).toHaveBeenCalledTimes(5)
})

it('keeps "Ask again tomorrow" when the next task arrives after it', async () => {
  const { complete, challenge } = start()
  const [next, arrive] = later<typeof TASK>()
  challenge.mockReturnValueOnce(next)
  await complete(ANSWER)
  const lastAsk = useMiscValue('microvolunteeringlastask')
  // The arriving task sets the time of the last ask too, but keeps the later of the two moments,
  // so tomorrow must survive.
  const tomorrow = (lastAsk.value = Date.now() + 86_400_000)
  arrive(TASK)
  await flushPromises()
  expect(lastAsk.value).toBe(tomorrow)
})

it('keeps a task whose answer failed', async () => {
  const { complete, response, task, done } = start()
  response.mockRejectedValueOnce(new Error('offline'))
  await expect(complete(ANSWER)).rejects.toThrow('offline')
  expect([task.value, done.value]).toEqual([TASK, 0])
})

it('takes one answer for a task, also when the next one fails to load', async () => {
  const { complete, challenge, response, task, loadFailure, loadNext } = start()
  challenge.mockRejectedValueOnce(new Error('offline'))
  // Two answers at once stand for a double click, and only one may be sent. The third call comes
  // when no task is left, so it sends nothing either.
  await Promise.all([complete(ANSWER), complete(ANSWER)])
  await flushPromises()
  await complete(ANSWER)
  expect(response).toHaveBeenCalledOnce()
  expect(task.value).toBeNull()
  expect(loadFailure.value).toBeDefined()

  // Only the first challenge was set to fail, so this retry brings a task and clears the failure.
  await loadNext()
  expect([task.value, loadFailure.value]).toEqual([TASK, undefined])
})
