/*
 * Checks member lists, memberships, roles and bans through the app's own clients against a running
 * sandbox. The server runs for the whole file, while `restartNetwork` comes before each test,
 * because the tests remove, ban and promote members and expect fixed names and counts. Changes
 * made as one user are often read back as another.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest'
import type { Api } from '../../src/api'
import type { MemberListQuery } from '../../src/api/MembershipsAPI'
import { restartNetwork } from '..'
import { clientsOf, startSandbox, stopSandbox } from './testing'

beforeAll(startSandbox)
afterAll(stopSandbox)
beforeEach(() => restartNetwork(0))

/**
 * `query` is spread last, so a row can replace the defaults, as `groupid: null` does. The names
 * are sorted here, so the expected lists must be in sorted order, whatever order the server gives.
 */
const namesIn = async (api: Api, query: Partial<MemberListQuery>) => {
  const all = { groupid: 1, collection: 'Approved', limit: 100, ...query } as const
  const { members } = await api.memberships.fetchMembers(all)
  return members!.map(({ displayname }) => displayname).sort()
}

it.each([
  [{ filter: 1, search: 'f' }, ['Oscar Finch']],
  [{ filter: 2 }, ['Adam Stone', 'Bashir Reed', 'Morwenna Ash']],
  [{ filter: 3 }, ['Frank Moss']],
  [{ filter: 5 }, ['Vera Quill']],
  [{ search: 'gwen@' }, ['Gwen Holt']],
  [{ search: '17' }, ['=1+1, "x"']],
  [{ groupid: null, collection: 'Spam' }, ['Ned Farr', 'Rosa Lind', 'Una Petrov']],
  [{ groupid: null, collection: 'Related' }, ['Melanie Green', 'Oscar Finch']],
] as const)('finds members by %o', async (query, names) => {
  expect(await namesIn(await clientsOf('moderator'), query)).toEqual(names)
})

it('counts flagged memberships until each has been dealt with', async () => {
  const api = await clientsOf('moderator')
  const count = async () => (await api.session.fetch({ components: ['work'] })).work?.spammembers ?? 0
  // Two of Rosa's, and the one of Ned's that is held by this moderator.
  expect(await count()).toBe(3)
  // Two ways to deal with one: ignoring it in group 1, and removing the member from group 2.
  // Together they take 3 down to 1.
  await api.memberships.update({ userid: 18, groupid: 1, action: 'SpamIgnore' })
  await api.memberships.leaveGroup({ userid: 18, groupid: 2 })
  expect(await count()).toBe(1)
})

it('keeps the banned out, and members from managing others', async () => {
  const [member, moderator] = [await clientsOf('member'), await clientsOf('moderator')]
  const me = { userid: 5, groupid: 1 }
  await moderator.memberships.ban(me)
  await expect(member.memberships.joinGroup(me)).rejects.toMatchObject({ response: { data: { ret: 3 } } })
  await moderator.memberships.unban(me)
  // Joining has to work again after the unban. It also makes the refusals below a matter of rights
  // (2), not of a missing membership.
  await member.memberships.joinGroup(me)
  for (const change of [{ role: 'Owner' as const }, { ourpostingstatus: 'DEFAULT' as const }]) {
    await expect(member.memberships.update({ ...me, ...change })).rejects.toMatchObject({
      response: { data: { ret: 2 } },
    })
  }
})

it('shows everybody who is a moderator, and logs who was removed or banned', async () => {
  const [member, moderator] = [await clientsOf('member'), await clientsOf('moderator')]
  const place = { userid: 5, groupid: 1 }
  const role = async () => (await member.session.fetch({ components: ['me'] })).me?.systemrole
  await moderator.memberships.update({ ...place, role: 'Moderator' })
  expect(await role()).toBe('Moderator')
  await moderator.memberships.leaveGroup(place)
  expect(await role()).toBe('User')
  await member.memberships.joinGroup({ userid: 5, groupid: 2 })
  await moderator.memberships.ban({ userid: 5, groupid: 2 })

  // Newest first: the ban's entry, then the removal's. The joining between them is not among the
  // two.
  const { logs } = await moderator.logs.fetch({ logtype: 'memberships', limit: 2 })
  expect(logs).toMatchObject([
    { subtype: 'Left', user: { id: 5 }, byuser: { id: 1 }, text: 'and banned them' },
    { subtype: 'Left', user: { id: 5 }, byuser: { id: 1 } },
  ])
})
