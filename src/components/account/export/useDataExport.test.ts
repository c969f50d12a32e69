/*
 * Drives useDataExport inside a small mounted component, with fake timers and a fake export API.
 * Each test moves the clock on by one poll at a time, and reads the state or counts the calls to
 * start and fetch.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import type { Api } from '@/api'
import { APIError, NetworkError } from '@/api/errors'
import { useFakeApi } from '@/testing/stores'
import { useDataExport } from './useDataExport'

beforeEach(() => void vi.useFakeTimers())
beforeEach(() => void useFakeApi({}))
afterEach(() => void vi.useRealTimers())

const api = { export: { start: vi.fn(), fetch: vi.fn() } }
// Vitest moves this call above the imports. That works because api is read only when useApi is
// called, by which time it exists.
vi.mock('@/api', () => ({ useApi: () => api as unknown as Api }))

function open() {
  api.export.start.mockReset().mockResolvedValue({ id: 1, tag: 'a' })
  api.export.fetch.mockReset().mockResolvedValue({ infront: 2 })
  let state!: ReturnType<typeof useDataExport>
  const page = mount(defineComponent({ setup: () => ((state = useDataExport()), () => null) }))
  return { page, state }
}

/**
 * Matches PAUSE in useDataExport, so one wait is one poll. The async variant also lets promises
 * settle.
 */
const wait = () => vi.advanceTimersByTimeAsync(3000)

it('goes on after a lost answer, and asks no more once the data is there', async () => {
  const { state } = open()
  api.export.fetch.mockRejectedValueOnce(new NetworkError())
  await wait()
  expect(state.error.value).toBeInstanceOf(NetworkError)
  await wait()
  expect(state.error.value).toBeUndefined()
  expect(state.status.value).toEqual({ infront: 2 })

  api.export.fetch.mockResolvedValue({ infront: 0, completed: 'now', data: {} })
  await wait()
  await wait()
  // Four waits make three fetches: the lost one, the one with infront 2 and the completed one. The
  // fourth poll returns early.
  expect(api.export.fetch).toHaveBeenCalledTimes(3)
  expect(api.export.start).toHaveBeenCalledOnce()
})

it('ends when the page is left, or the server refuses', async () => {
  const { page } = open()
  await wait()
  page.unmount()
  await wait()
  expect(api.export.fetch).toHaveBeenCalledOnce()

  const { state } = open()
  api.export.fetch.mockRejectedValue(new APIError({ path: '', method: '' }, {}, 'No'))
  await wait()
  await wait()
  expect(state.error.value).toBeInstanceOf(APIError)
  // open has reset the mocks, so this counts for the second page alone.
  expect(api.export.fetch).toHaveBeenCalledOnce()

  api.export.fetch.mockResolvedValue({ infront: 1 })
  await state.retry()
  // One poll is enough for a status, so the key was kept: without it, retry would only have
  // started a new export.
  expect([state.error.value, state.status.value]).toEqual([undefined, { infront: 1 }])
})
