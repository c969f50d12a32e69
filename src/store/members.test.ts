/*
 * Runs the members store against fake clients and checks what its lists hold once the server has
 * agreed, refused or left the outcome open. An ordinary error or a refusal must leave the entries
 * as they were, whereas `OutcomeUnknownError` makes the store look for what became of the change.
 * Where answers cross, `later()` gives a promise together with the function that resolves it, so
 * that a test decides which one arrives first.
 */
import { expect, it, vi } from 'vitest'
import { APIError, OutcomeUnknownError } from '@/api/errors'
import type { Comment } from '@/records/comment'
import type { Member } from '@/records/member'
import type { Me } from '@/records/user'
import { useAuthStore } from './auth'
import { useMembersStore } from './members'
import { later, useFakeApi } from '@/testing/stores'

const member = (id: number, userid: number, groupid: number): Member => ({
  id,
  userid,
  groupid,
  role: 'Member',
  displayname: `Member ${userid}`,
})

const ids = (members: Member[]) => members.map(({ id }) => id)
const accepted = () => vi.fn().mockResolvedValue({ ret: 0 })

/** A store that holds two people, one of them on two groups. */
async function filled(clients: Parameters<typeof useFakeApi>[0]['memberships'] = {}) {
  // User 1 has entries 11 and 13, in groups 1 and 2; user 2 has entry 12 in group 1. `clients` is
  // spread last below, so a test can replace `fetchMembers` too.
  const members = [member(11, 1, 1), member(12, 2, 1), member(13, 1, 2)]
  const fetchMembers = vi.fn().mockResolvedValue({ ret: 0, members, context: { next: 3 } })
  useFakeApi({ memberships: { fetchMembers, ...clients } })
  const store = useMembersStore()
  await store.fetchMembers({ collection: 'Approved' })
  return store
}

it.each([
  ['remove', 'leaveGroup', { userid: 1, groupid: 2 }, 'removed'],
  ['ban', 'ban', { userid: 1, groupid: 2 }, 'banned'],
  ['delete', 'delete', { id: 1, groupid: 2 }, 'removed'],
  ['approve', 'update', { id: 1, groupid: 2 }, undefined],
] as const)(
  '%s takes an entry off the list once the server has agreed',
  async (action, method, who, ended) => {
    // Refuses once and then agrees, so that one run shows both outcomes.
    const act = accepted().mockRejectedValueOnce(new Error('Permission denied'))
    const store = await filled({ [method]: act })
    // The four actions take different arguments, hence the cast. Pinia binds actions to their
    // store, so this one works when called on its own.
    const run = store[action] as (who: object) => Promise<void>
    await expect(run(who)).rejects.toThrow('Permission denied')
    expect(ids(Object.values(store.lists.Approved))).toEqual([11, 12, 13])
    await run(who)
    // `delete` and `approve` are given the member as `id`, but the request has to name them as
    // `userid`.
    expect(act.mock.lastCall![0]).toMatchObject({ userid: 1, groupid: 2 })
    expect(ids(Object.values(store.lists.Approved))).toEqual([11, 12])
    // With entry 13 gone, the look-up by person has to come back to the one that is left.
    expect(store.getByUserId(1)?.id).toBe(11)
    expect(store.howEnded({ userid: 1, groupid: 2 })).toBe(ended)
  },
)

it('takes a pair of accounts off the list once it has been decided about, and no other pair', async () => {
  // As in the real list, a pair is one entry that carries the first account's id and has the
  // second in `relatedto`.
  const pair = (user1: number, user2: number) => ({
    ...member(user1, user1, 0),
    relatedto: member(0, user2, 0),
  })
  const members = [pair(7, 5), pair(8, 5)]
  useFakeApi({
    memberships: { fetchMembers: vi.fn().mockResolvedValue({ ret: 0, members }) },
    merge: { ask: accepted() },
  })
  const store = useMembersStore()
  await store.fetchMembers({ collection: 'Related' })
  // Names the pair the other way round from its entry, 7 with 5. The pair of 8 and 5 shares an
  // account with it and has to stay.
  await store.askMerge({ user1: 5, user2: 7 })
  expect(ids(Object.values(store.lists.Related))).toEqual([8])
})

it('shows the same notes on every entry of a person, and on nobody else', async () => {
  const store = await filled()
  // No `memberof` is passed with the notes, so `updatePerson()` stops before it would drop entries
  // for groups that somebody has left.
  const comments = [{ id: 1, user1: 'Always on time' } as Comment]
  store.updatePerson(1, { id: 1, displayname: 'Member', comments })
  // Nobody in the lists has id 99, so this must neither add an entry nor touch one.
  store.updatePerson(99, { id: 99, displayname: 'Member', comments })
  expect(Object.values(store.lists.Approved).map((entry) => entry.comments?.length)).toEqual([
    1,
    undefined,
    1,
  ])
})

it('takes somebody off the list of the banned when the answer to Unban is lost', async () => {
  const banned = { ...member(11, 1, 1), banned: true }
  const fetchMembers = vi
    .fn()
    .mockResolvedValueOnce({ ret: 0, members: [banned] })
    .mockResolvedValue({ ret: 0, members: [] })
  useFakeApi({ memberships: { fetchMembers, unban: vi.fn().mockRejectedValue(new OutcomeUnknownError()) } })
  const store = useMembersStore()
  await store.fetchMembers({ collection: 'Approved' })
  // The error still reaches the caller, but by then the last list has been read again. Entry 11 is
  // at the place in question and no longer listed, so it is dropped.
  await expect(store.unban({ userid: 1, groupid: 1 })).rejects.toThrow()
  expect(store.lists.Approved).toEqual({})
})

it('keeps a changed setting only when the server has taken it', async () => {
  const update = accepted().mockRejectedValueOnce(new Error('Permission denied'))
  const store = await filled({ update })
  const change = { userid: 2, groupid: 1, role: 'Moderator' } as const
  // A refusal means that the callback which writes the visible changes to the entries doesn't run.
  await expect(store.update(change)).rejects.toThrow()
  expect(store.lists.Approved[12]?.role).toBe('Member')
  await store.update(change)
  expect(store.lists.Approved[12]?.role).toBe('Moderator')
})

it('keeps a late answer for the review out of the list of approved members', async () => {
  const [review, answerReview] = later<object>()
  // Makes new records for each request. `fetchMembers()` overwrites `id` and `groupid` on the
  // records of a review, so a shared object would lose its group in the approved list as well.
  const answer = () => ({ ret: 0, members: [member(11, 1, 1)] })
  const fetchMembers = vi.fn().mockReturnValueOnce(review).mockResolvedValue(answer())
  useFakeApi({ memberships: { fetchMembers } })
  const store = useMembersStore()
  const late = store.fetchMembers({ collection: 'Spam' })
  await store.fetchMembers({ collection: 'Approved' })
  // By now the last query is the one for approved members. The answer must go by the query it was
  // asked with, or its entry would land in the wrong list.
  answerReview(answer())
  await late
  expect(store.lists.Approved[11]?.groupid).toBe(1)
})

it('forgets a removal when a later request finds the person in the group again', async () => {
  const place = { userid: 1, groupid: 1 }
  // `memberof` is what tells that the person is in group 1; from it comes the key "1/1" under
  // which the removal is remembered.
  const answer = () => ({ ret: 0, members: [{ ...member(11, 1, 1), memberof: [{ id: 1 }] }] })
  const [slow, answerSlow] = later<object>()
  const fetchMembers = vi.fn().mockReturnValueOnce(slow).mockResolvedValue(answer())
  useFakeApi({ memberships: { fetchMembers, leaveGroup: accepted() } })
  const store = useMembersStore()

  // Starts before the removal, so "1/1" isn't among the keys it noted at the start. Its answer may
  // be older than the removal and can't disprove it.
  const earlier = store.fetchMembers({ collection: 'Spam' })
  await store.remove(place)
  answerSlow(answer())
  await earlier
  expect(store.howEnded(place)).toBe('removed')

  // This one starts with "1/1" already noted, so finding group 1 in `memberof` shows that the
  // person has joined again.
  await store.fetchMembers({ collection: 'Spam' })
  expect(store.howEnded(place)).toBeUndefined()
})

it('releases the second account of a pair', async () => {
  const relatedto = { ...member(5, 5, 0), heldby: { id: 2, displayname: 'Bashir' } }
  const members = [{ ...member(7, 7, 0), relatedto }]
  useFakeApi({ memberships: { fetchMembers: vi.fn().mockResolvedValue({ ret: 0, members }) } })
  const store = useMembersStore()
  await store.fetchMembers({ collection: 'Related' })
  // User 5 has no entry of their own and appears only as `relatedto` of entry 7, so the change has
  // to reach that nested record.
  store.keepHolder(5, null)
  expect(store.lists.Related[7]?.relatedto?.heldby).toBeNull()
})

it('sends a mail once when its answer is lost', async () => {
  const reply = vi.fn().mockRejectedValue(new OutcomeUnknownError(''))
  // An hour-old mail with the same subject and text. It must not pass for the one being sent, so
  // the first attempt still rejects.
  const old = { id: 1, type: 'ModMail', userid: 1, message: 'Hello\n\nPlease call', secondsago: 3600 }
  const fetch = vi.fn().mockResolvedValue({ chatmessages: [old] })
  useFakeApi({
    memberships: { reply },
    chat: { openChat: vi.fn().mockResolvedValue(7), fetch },
    user: { fetch: vi.fn() },
  })
  // The mails in the chat have `userid` 1, so the sender has to be signed in as that user for them
  // to count as their own.
  useAuthStore().user = { id: 1 } as Me
  const letter = { id: 2, groupid: 1, subject: 'Hello', body: 'Please call', stdmsgid: null }
  await expect(useMembersStore().reply(letter)).rejects.toThrow(OutcomeUnknownError)
  // Now the chat also holds a copy from two seconds ago: the first attempt had arrived after all.
  // The second call has to find it and resolve without sending.
  fetch.mockResolvedValue({ chatmessages: [old, { ...old, id: 2, secondsago: 2 }] })
  await useMembersStore().reply(letter)
  expect(reply).toHaveBeenCalledOnce()
})

it('opens no chat with a member because a mail to them was refused', async () => {
  // The server did answer, with a `ret` other than 0, so the outcome is known and there is no mail
  // to look for in a chat.
  const refusal = new APIError({ path: '', method: '' }, { status: 200, data: { ret: 3 } }, 'Busy')
  const openChat = vi.fn()
  useFakeApi({
    memberships: { reply: vi.fn().mockRejectedValue(refusal) },
    chat: { openChat },
    user: { fetch: vi.fn() },
  })
  const letter = { id: 2, groupid: 1, subject: 'Hello', body: 'Please call', stdmsgid: null }
  await expect(useMembersStore().reply(letter)).rejects.toThrow('Busy')
  expect(openChat).not.toHaveBeenCalled()
})
