/*
 * Removes one of two addresses through its row and checks the signed-in user in the auth store
 * afterwards.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import EmailOwn from './EmailOwn.vue'

it('drops a removed address even when the account cannot be read again', async () => {
  // The removal succeeds but reading the session rejects, so the address can't disappear through
  // fresh data from the server.
  const pinia = useFakeApi({
    user: { removeEmail: vi.fn() },
    session: { fetch: () => Promise.reject(new Error('offline')) },
  })
  const [kept, old] = [{ email: 'mel@example.test' }, { email: 'old@example.test' }]
  useAuthStore().setUser({ id: 1, emails: [kept, old] } as Me)

  const row = mount(EmailOwn, { props: { email: old }, global: { plugins: [pinia] } })
  await row.get('button').trigger('click')
  await flushPromises()
  expect(useAuthStore().user?.emails).toEqual([kept])
})
