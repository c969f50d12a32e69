/*
 * Follows posts through moderation in a running sandbox: queued, held, approved, rejected, moved,
 * edited and posted again. Most tests sign in as one or two people, act on a post by its fixed id,
 * and read the result back from the queue, the work counts or the post itself. They change the
 * same posts, 101 above all, so `restartNetwork` runs before each.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest'
import type { Api } from '../../src/api'
import { restartNetwork } from '..'
import { clientsOf, startSandbox, stopSandbox } from './testing'

beforeAll(startSandbox)
afterAll(stopSandbox)
beforeEach(() => restartNetwork(0))

const workOf = async (api: Api) => (await api.session.fetch({ components: ['work'] })).work!

/**
 * Gives the ids in the order of the server's list. `query` is spread last, so it can name another
 * collection or continue from a `context`.
 */
const queueOf = async (api: Api, query: object = {}) =>
  (await api.message.fetchMessages({ collection: 'Pending', limit: 100, ...query })).messages!.map(
    ({ id }) => id,
  )

/**
 * The part of a failed request's error that holds the API's own code, for `toMatchObject`. In
 * these tests 2 comes back when the user lacks the right, and 3 when the post is out of reach or
 * already dealt with.
 */
const refusal = (ret: number) => ({ response: { data: { ret } } })

it('counts as many posts as the queue lists, and one less after each verdict', async () => {
  const api = await clientsOf('moderator')
  const { pending = 0, pendingother = 0 } = await workOf(api)
  expect(pending + pendingother).toBe((await queueOf(api)).length)
  await api.message.approve(101, 1)
  await api.message.reject(102, 1, { subject: 'Your post', body: 'Please tell us more.' })
  // Both verdicts are on posts counted in `pending`, so that falls by 2 and `pendingother` stays.
  expect(await workOf(api)).toMatchObject({ pending: pending - 2, pendingother })
  expect(await queueOf(api)).not.toContain(101)
})

it('loses no post between two pages when the first page is dealt with', async () => {
  const api = await clientsOf('moderator')
  const whole = await queueOf(api)
  const { messages, context } = await api.message.fetchMessages({ collection: 'Pending', limit: 2 })
  // Emptying the first page moves the rest up by two. A second page found by counting would then
  // skip two posts, so `context` has to mark a place in the list, not a number of posts.
  for (const { id, groups } of messages!) await api.message.delete(id, groups![0]!.groupid)
  expect(await queueOf(api, { context })).toEqual(whole.slice(2))
})

it('tells the second moderator that the first was quicker, or holds the post', async () => {
  const [first, second] = [await clientsOf('moderator'), await clientsOf('backup')]
  await first.message.hold(101)
  expect((await second.message.fetch({ id: 101 })).heldby?.displayname).toBe('Morwenna Ash')
  // The hold stops only others: the same call by the first moderator succeeds on the next line.
  // After that the second is refused because the post is no longer waiting.
  await expect(second.message.approve(101, 1)).rejects.toMatchObject(refusal(3))
  await first.message.approve(101, 1)
  await expect(second.message.reject(101, 1)).rejects.toMatchObject(refusal(3))
  expect((await first.message.fetch({ id: 101 })).groups![0]!.collection).toBe('Approved')
})

it('moves a post from the community where it waits, not from one where it is live', async () => {
  const api = await clientsOf('moderator')
  // Post 110 is in two communities. Only the entry that waits goes to group 3, and the live one in
  // group 1 stays as it was.
  await api.message.update({ action: 'Move', id: 110, groupid: 3 })
  expect((await api.message.fetch({ id: 110 })).groups).toMatchObject([
    { groupid: 1, collection: 'Approved' },
    { groupid: 3, collection: 'Pending' },
  ])
})

it('hides from members what waits, and what only moderators may know', async () => {
  const api = await clientsOf('member')
  await expect(api.message.fetch({ id: 101 })).rejects.toMatchObject(refusal(3))
  await expect(queueOf(api, { groupid: 1 })).rejects.toMatchObject(refusal(2))
  await expect(api.message.approve(101, 1)).rejects.toMatchObject(refusal(2))
  const post = await api.message.fetch({ id: 144 })
  expect(post).not.toHaveProperty('fromip')
  expect(post.fromuser).not.toHaveProperty('emails')
})

it("puts a moderated member's edit up for review, and takes it back", async () => {
  const [member, moderator] = [await clientsOf('member'), await clientsOf('moderator')]
  const { editreview = 0 } = await workOf(moderator)
  await member.message.save({ id: 171, item: 'Lamp for sale', textbody: 'Cash only.' })
  expect((await workOf(moderator)).editreview).toBe(editreview + 1)
  expect(await queueOf(moderator, { collection: 'Edit' })).toContain(171)
  // The edit changed only the item and the text, but the subject is checked too, since it contains
  // the item's name.
  await moderator.message.revertEdits(171)
  expect(await moderator.message.fetch({ id: 171 })).toMatchObject({
    subject: 'OFFER: Standing lamp (Ashcombe SB1)',
    item: { name: 'Standing lamp' },
    textbody: 'Brass, 150 cm, with a new bulb.',
  })
  expect((await workOf(moderator)).editreview).toBe(editreview)
})

it('takes the place of a first post for that of its member', async () => {
  const api = await clientsOf('newcomer')
  const positionOf = async () => (await api.session.fetch({ components: ['me'] })).me?.lat
  expect(await positionOf()).toBeFalsy()
  // The draft alone carries the location. The member's position is read only after `joinAndPost`,
  // which sends the draft out under their address.
  const { id } = await api.message.put({ msgtype: 'Offer', item: 'Chair', location: 'SB1 1AA' })
  await api.message.joinAndPost(id, 'newcomer@sandbox.test')
  expect(await positionOf()).toBe(52.5)
})

it('posts for a member: a moderated one waits, and Farrow refuses everybody', async () => {
  const api = await clientsOf('member')
  const draft = { msgtype: 'Offer', item: 'Chair', location: 'SB1 1AA' } as const
  const { id } = await api.message.put({ ...draft, groupid: 1 })
  expect(await api.message.joinAndPost(id, 'member@sandbox.test')).toMatchObject({ groupid: 1 })
  expect(await queueOf(await clientsOf('moderator'))).toContain(id)
  // Saving a draft for this group works. The refusal comes only when it is posted, and as a
  // `status` text instead of a `ret` code.
  const refused = await api.message.put({ ...draft, groupid: 6 })
  await expect(api.message.joinAndPost(refused.id, 'member@sandbox.test')).rejects.toMatchObject({
    response: { data: { status: 'Not allowed to post on this group' } },
  })
})

it('keeps the promises of an open post that goes out again, and no others', async () => {
  const api = await clientsOf('member')
  const promisesAfterRepost = async () => {
    await api.message.joinAndPost(176, 'member@sandbox.test')
    return (await api.message.fetch({ id: 176 })).promises
  }
  // The order matters, as both calls repost the same post: first while it is open, which keeps its
  // two promises, then after its outcome, which drops them.
  expect(await promisesAfterRepost()).toHaveLength(2)
  await api.message.update({ action: 'Outcome', id: 176, outcome: 'Withdrawn' })
  expect(await promisesAfterRepost()).toEqual([])
})
