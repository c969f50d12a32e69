/*
 * Mounts the buttons for a reported member and makes sure that Whitelist isn't offered twice.
 */
import { expect, it } from 'vitest'
import type { Member } from '@/records/member'
import { useAuthStore } from '@/store/auth'
import { settle, showModerator } from '@/testing/screens'
import ModMemberButtons from './ModMemberButtons.vue'

it('offers an administrator one button to whitelist somebody who was reported', async () => {
  const spammer = { id: 1, collection: 'PendingAdd' }
  const member = { id: 8, userid: 8, groupid: 1, displayname: 'Kurt Wild', spammer } as Member
  const part = showModerator(ModMemberButtons, { member, actions: true })
  const me = { id: 1, displayname: 'Ada', systemrole: 'Admin', permissions: ['SpamAdmin'] } as const
  // The user changes after mounting, so the labels are read only once the screen has settled. The
  // spread turns the readonly tuple of `as const` into a plain array.
  useAuthStore().setUser({ ...me, permissions: [...me.permissions] })
  await settle()
  const labels = part.findAll('button').map((button) => button.text())
  expect(labels.filter((label) => label === 'Whitelist')).toHaveLength(1)
})
