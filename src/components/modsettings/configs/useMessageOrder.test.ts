import { expect, it, vi } from 'vitest'
import type { ModConfig } from '@/records/modconfig'
import { useModConfigsStore } from '@/store/modconfigs'
import { useFakeApi } from '@/testing/stores'
import { useMessageOrder } from './useMessageOrder'

function setUp() {
  const patchConfig = vi.fn(async () => {})
  useFakeApi({ modconfigs: { patchConfig } })
  const store = useModConfigsStore()
  const actions = ['Approve', 'Leave Approved Member', 'Edit', 'Delete Approved Message', 'Reject']
  store.current = { id: 7, stdmsgs: actions.map((action, n) => ({ id: n + 1, action })) } as ModConfig
  const { stdmsgs, ...order } = useMessageOrder(
    () => store.current!,
    () => ['Approve', 'Edit', 'Reject'],
  )
  return { ...order, patchConfig, shown: () => stdmsgs.value.map(({ id }) => id) }
}

it.each([
  [2, 0, '[5,1,2,3,4]'],
  [0, 1, '[2,3,1,4,5]'],
  [0, 2, '[2,3,4,5,1]'],
])('moves place %i to %i, and saves the order of all sections', async (from, to, messageorder) => {
  const { move, patchConfig } = setUp()
  await move(from, to)
  expect(patchConfig).toHaveBeenCalledExactlyOnceWith({ id: 7, messageorder })
})

it('shows quick moves at once, and goes back to the last accepted order after a refusal', async () => {
  const { move, shown, failure, patchConfig } = setUp()
  patchConfig.mockResolvedValueOnce().mockRejectedValueOnce(new Error('Permission denied'))
  const moves = [move(2, 1), move(1, 0)]
  expect(shown()).toEqual([5, 1, 3])
  await Promise.all(moves)
  expect(shown()).toEqual([1, 5, 3])
  expect(failure.value).not.toBe('')
})
