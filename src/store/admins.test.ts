/*
 * Checks how the store of mails to members behaves when the server refuses a change, and when the
 * answer to a new mail is lost.
 */
import { expect, it, vi } from 'vitest'
import { NetworkError, OutcomeUnknownError } from '@/api/errors'
import type { Admin } from '@/records/admin'
import { useAdminsStore } from './admins'
import { useFakeApi } from '@/testing/stores'

it('keeps a mail waiting until the server has approved it', async () => {
  // The first approval is refused and the second accepted, so one record shows both: it still
  // waits after the refusal, and has `pending` 0 afterwards with its subject kept.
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

it('sends a new mail once when its answer and the refresh are lost', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const mail = { groupid: 1, subject: 'Swap day', text: 'Come along' }
  // Has the same group and text as the new mail but is already sent, so it must not be taken for
  // the new one.
  const sent = { ...mail, id: 1, pending: false } as Admin
  const add = vi.fn().mockRejectedValue(new OutcomeUnknownError())
  const fetch = vi
    .fn()
    .mockResolvedValueOnce([sent])
    .mockRejectedValueOnce(new NetworkError())
    .mockResolvedValue([sent, { ...sent, id: 2, pending: true }])
  useFakeApi({ admins: { fetch, add } })
  const store = useAdminsStore()
  await store.fetch({ groupid: null })
  await expect(store.add(mail)).rejects.toThrow(OutcomeUnknownError)
  await store.add(mail)
  expect(add).toHaveBeenCalledOnce()
})
