import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import type { Member } from '@/records/member'
import { useMembersStore } from '@/store/members'
import { useFakeApi } from '@/testing/stores'
import { useMembersPage } from './useMembersPage'

it('shows a person once, and still after they have left one of several communities', async () => {
  const entry = (id: number, userid: number, groupid: number) => ({ id, userid, groupid }) as Member
  useFakeApi({
    memberships: {
      fetchMembers: async () => ({
        ret: 0,
        status: '',
        members: [entry(1, 18, 1), entry(2, 18, 2), entry(3, 20, 2)],
      }),
      leaveGroup: async () => ({ ret: 0, status: '' }),
    },
  })
  const list = effectScope().run(() => useMembersPage(() => ({ collection: 'Approved', search: 'rosa' })))!
  const shown = () => list.records.map(({ id }) => id)

  await list.loadMore()
  expect(shown()).toEqual([1, 3])
  await useMembersStore().remove({ userid: 18, groupid: 1 })
  expect(shown()).toEqual([2, 3])
})
