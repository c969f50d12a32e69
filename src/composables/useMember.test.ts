/*
 * Checks that `editMember` still resolves when the read after its save is rejected.
 */
import { expect, it, vi } from 'vitest'
import { useFakeApi } from '@/testing/stores'
import { useMember } from './useMember'

it('counts a change as made when the member cannot be read afterwards', async () => {
  const save = vi.fn()
  // User 9 isn't put into the store, so `editMember` reads the record itself.
  useFakeApi({ user: { save, fetch: () => Promise.reject(new Error('offline')) } })
  await expect(useMember().editMember({ id: 9, trustlevel: 'Basic' })).resolves.toBeUndefined()
  expect(save).toHaveBeenCalledOnce()
})
