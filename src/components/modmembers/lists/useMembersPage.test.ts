/*
 * Runs the paged member list against a fake API, without a component. One test follows a person
 * with two entries when the first is removed; the others open a second list whose entries reuse an
 * id of the first.
 */
import { effectScope, nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import type { Member } from '@/records/member'
import { useMembersStore } from '@/store/members'
import { useFakeApi } from '@/testing/stores'
import { toasts } from '@/utils/toasts'
import { useMembersPage } from './useMembersPage'

it('shows a person once, and still after they have left one of several communities, and says so', async () => {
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
  // The scope stands in for a component, so that the list's computed values and watchers have an
  // owner.
  const list = effectScope().run(() => useMembersPage(() => ({ collection: 'Approved', search: 'rosa' })))!
  const shown = () => list.records.map(({ id }) => id)

  await list.loadMore()
  expect(shown()).toEqual([1, 3])
  // Person 18 has the entries 1 and 2, of which only 1 showed. With 1 gone, 2 takes its place, so
  // the ids go from 1 and 3 to 2 and 3.
  await useMembersStore().remove({ userid: 18, groupid: 1 })
  expect(shown()).toEqual([2, 3])
  await nextTick()
  expect(toasts.map(({ text }) => text)).toEqual(['This member is still on #2.'])
})

it.each([
  ['pairs of accounts', { collection: 'Related' }],
  ['members to review', { collection: 'Spam' }],
  ['banned members', { collection: 'Approved', filter: '5' }],
] as const)('shows the same people after %s were listed under the same ids', async (_, others) => {
  // Both people come under id 7. If the two kinds of list shared their records by id, person 20
  // would replace 18 in the list opened first.
  const entry = (userid: number) => ({ id: 7, userid, groupid: 1 }) as Member
  const fetchMembers = vi.fn().mockResolvedValueOnce({ ret: 0, members: [entry(18)] })
  useFakeApi({
    memberships: { fetchMembers: fetchMembers.mockResolvedValue({ ret: 0, members: [entry(20)] }) },
  })
  const open = (filters: Parameters<typeof useMembersPage>[0]) =>
    effectScope().run(() => useMembersPage(filters))!
  const members = open(() => ({ collection: 'Approved', filter: '0' }))
  await members.loadMore()
  const other = open(() => others)
  await other.loadMore()
  expect([members, other].map(({ records }) => records[0]?.userid)).toEqual([18, 20])
})
