/*
 * Runs `useMessageOrder` on a fake server, and checks what is sent, what shows before an answer,
 * and how a refusal or a colleague's change is taken in.
 */
import { expect, it, vi } from 'vitest'
import type { ModConfig } from '@/records/modconfig'
import { useModConfigsStore } from '@/store/modconfigs'
import { useFakeApi } from '@/testing/stores'
import { useMessageOrder } from './useMessageOrder'

/**
 * The ids run from 1 to 5, and the section shows 1, 3 and 5. Clones keep the server's record apart
 * from the store's, so that a change to one does not leak into the other.
 */
function setUp() {
  const actions = ['Approve', 'Leave Approved Member', 'Edit', 'Delete Approved Message', 'Reject']
  const stored = { id: 7, stdmsgs: actions.map((action, n) => ({ id: n + 1, action })) } as ModConfig
  const patchConfig = vi.fn(async (changes: Partial<ModConfig>) => void Object.assign(stored, changes))
  useFakeApi({ modconfigs: { patchConfig, fetchConfig: async () => structuredClone(stored) } })
  const store = useModConfigsStore()
  store.current = structuredClone(stored)
  const { stdmsgs, ...order } = useMessageOrder(
    () => store.current!,
    () => ['Approve', 'Edit', 'Reject'],
  )
  return { ...order, stored, patchConfig, shown: () => stdmsgs.value.map(({ id }) => id) }
}

// Places count within the section. Moving 0 to 1 takes out message 1 and puts it behind message 3,
// which gives 2,3,1,4,5 with the hidden 2 and 4 still in sequence.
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
  // Neither move is awaited yet, so the second starts from the order that the first one shows:
  // 1,5,3 becomes 5,1,3.
  const moves = [move(2, 1), move(1, 0)]
  expect(shown()).toEqual([5, 1, 3])
  await Promise.all(moves)
  patchConfig.mockRejectedValueOnce(new Error('Permission denied'))
  await move(0, 2)
  expect(shown()).toEqual([5, 1, 3])
  expect(failure.value).not.toBe('')
})

it('moves a message within the order that a colleague has made meanwhile', async () => {
  const { move, stored, shown } = setUp()
  // The store still shows 1,3,5, so the move means message 3 taking the place of message 1,
  // wherever that stands by now.
  stored.messageorder = '[5,4,3,2,1]'
  await move(1, 0)
  expect(stored.messageorder).toBe('[5,4,2,3,1]')
  expect(shown()).toEqual([5, 3, 1])
})
