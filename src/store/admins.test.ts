import { expect, it, vi } from 'vitest'
import type { Admin } from '@/records/admin'
import { useAdminsStore } from './admins'
import { useFakeApi } from '@/testing/stores'

it('keeps a mail waiting until the server has approved it', async () => {
  const patch = vi.fn().mockRejectedValueOnce(new Error('Permission denied')).mockResolvedValue(undefined)
  const fetch = vi.fn().mockResolvedValue([{ id: 1, subject: 'Swap day', pending: true } as Admin])
  useFakeApi({ admins: { fetch, patch } })
  const store = useAdminsStore()
  await store.fetch({ groupid: null })

  await expect(store.approve({ id: 1 })).rejects.toThrow('Permission denied')
  expect(store.get(1)?.pending).toBe(true)
  await store.approve({ id: 1 })
  expect(store.get(1)).toMatchObject({ subject: 'Swap day', pending: 0 })
})
