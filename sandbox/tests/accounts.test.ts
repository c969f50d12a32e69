/*
 * Checks the account rules of the sandbox through its API clients, signed in as member, moderator
 * or support. The tests share one running sandbox and change its accounts, so `restartNetwork(0)`
 * runs before each to give them the same start. After a change they tend to fetch the account
 * again, which checks what was stored and not just the reply.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { APIError } from '../../src/api/errors'
import { restartNetwork } from '..'
import { clientsOf, startSandbox, stopSandbox } from './testing'

beforeAll(startSandbox)
afterAll(stopSandbox)
beforeEach(() => {
  restartNetwork(0)
  // Only `console.log` is silenced; the errors that the server prints for a failing handler still
  // show.
  vi.spyOn(console, 'log').mockImplementation(() => {})
})

it('shows an address and notes to volunteers, a sign-in link to support, and neither to members', async () => {
  const seenBy = async (who: string) => (await clientsOf(who)).user.fetch({ id: 9, info: true })
  const [member, moderator, support] = await Promise.all(['member', 'moderator', 'support'].map(seenBy))
  expect(member).toMatchObject({ displayname: 'Priya Nair', info: { ratings: { Up: 2, Mine: 'Up' } } })
  expect(member).not.toHaveProperty('email')
  expect(moderator).toMatchObject({ email: 'priya@example.test', comments: expect.any(Array) })
  expect(moderator).not.toHaveProperty('loginlink')
  expect(support?.loginlink).toContain('u=9')
  // Searching the JSON also covers nested records, which a check for a property would miss.
  expect(JSON.stringify(support)).not.toContain('"password"')
})

it('tries to mail a bouncing member again once support has set a new main address', async () => {
  const { user } = await clientsOf('support')
  const isBouncing = async () => (await user.fetch({ id: 13 }))?.bouncing
  // A further address does not end the bouncing; only one added as the main address does.
  await user.addEmail(13, 'moss@example.test', false)
  expect(await isBouncing()).toBe(true)
  await user.addEmail(13, 'frank.moss@example.test', true)
  expect(await isBouncing()).toBe(false)
})

it('finds accounts for support, with their bans, chats and mails', async () => {
  const { user } = await clientsOf('support')
  const found = async (search: string) => user.search({ search, emailhistory: true })
  expect(await Promise.all(['nobody', 'vera', 'mel'].map(found))).toMatchObject([
    { length: 0 },
    { length: 1 },
    { length: 2 },
  ])
  // A search of digits alone is an id, so this finds one account whatever the names contain.
  const [vera] = await found('14')
  expect([vera!.bans?.length, vera!.chatrooms?.length, vera!.emailhistory?.length]).toEqual([2, 25, 4])
  await expect((await clientsOf('moderator')).user.search({ search: 'vera' })).rejects.toBeInstanceOf(
    APIError,
  )
})

it("keeps the dates of an account's history while time passes", async () => {
  const { user } = await clientsOf('support')
  const history = async () => (await user.search({ search: '14', emailhistory: true }))[0]!.emailhistory
  const before = await history()
  // One minute later, dates worked out from the present at each request would differ from the
  // first answer.
  vi.setSystemTime(Date.now() + 60_000)
  const after = await history()
  // The clock is put back before the comparison, so a failure there does not leave it shifted for
  // later tests.
  vi.useRealTimers()
  expect(after).toEqual(before)
})

it('lets members change only their own account', async () => {
  const { user } = await clientsOf('member')
  await user.save({ id: 5, newslettersallowed: 0 })
  await expect(user.save({ id: 9, newslettersallowed: 0 })).rejects.toBeInstanceOf(APIError)
  await expect(user.purge(9)).rejects.toBeInstanceOf(APIError)
})

it('changes nothing of an account when a part of the change is refused', async () => {
  const { user } = await clientsOf('moderator')
  const changes = { id: 5, trustlevel: 'Declined' } as const
  // PATCH deals with the group before it writes the trust level. The other way round, `Declined`
  // would remain after the refusal.
  await expect(user.save({ ...changes, groupid: 4, emailfrequency: 0 })).rejects.toBeInstanceOf(APIError)
  expect((await user.fetch({ id: 5 }))?.trustlevel).toBe('Basic')
})

it('makes a new address count only once it is confirmed', async () => {
  const { session } = await clientsOf('member')
  const email = async () => (await session.fetch({ components: ['me'] })).me?.email
  // The `ret` codes come back as results here: 10 while the address waits for its key, 3 for a
  // wrong key, 0 once it is accepted.
  expect(await session.save({ email: 'new@example.test' })).toMatchObject({ ret: 10 })
  expect(await email()).toBe('member@sandbox.test')
  expect(await session.save({ key: 'wrong' })).toMatchObject({ ret: 3 })
  expect(await session.save({ key: 'sandbox' })).toMatchObject({ ret: 0 })
  expect(await email()).toBe('new@example.test')
})

it('makes one account of two, and takes the pair off the list', async () => {
  const moderator = await clientsOf('moderator')
  const waiting = async () => (await moderator.session.fetch({ components: ['work'] })).work?.relatedmembers
  // Read first, so that the later count is compared with this one and not with a fixed number from
  // the sample data.
  const before = (await waiting())!
  const { merge } = await clientsOf('member')
  await merge.accept({ id: '1', uid: 'sandbox', user1: 5, user2: 7 })
  expect(await moderator.user.fetch({ id: 7 })).toBeUndefined()
  expect((await moderator.user.fetch({ id: 5 }))?.emails?.map(({ email }) => email)).toContain(
    'mel.green@example.test',
  )
  expect(await waiting()).toBe(before - 1)
  expect(await merge.fetch({ id: '1', uid: 'sandbox' })).toBeUndefined()
})

it('brings a data export after a wait in the queue', async () => {
  const { export: exports } = await clientsOf('member')
  const key = await exports.start()
  const seen = []
  // Each fetch finds the export one step further on, so they must follow one another and not run
  // together.
  for (let n = 0; n < 4; n++) seen.push(await exports.fetch(key))
  expect(seen.map((one) => [one?.infront, !!one?.started, !!one?.completed])).toEqual([
    [2, false, false],
    [1, false, false],
    [0, true, false],
    [0, true, true],
  ])
  expect(seen[3]?.data?.Our_internal_ID_for_you).toBe(5)
})

it('shows a new profile picture at once, but only of oneself', async () => {
  const { image, session } = await clientsOf('member')
  const photo = new Blob(['<svg/>'], { type: 'image/svg+xml' })
  const upload = (msgid: number) => image.upload({ photo, imgtype: 'User', imgflag: 'user', msgid })
  const mine = async () => (await session.fetch({ components: ['me'] })).me?.profile
  // Here `msgid` is the id of a person. The upload for member 9 is not rejected, but it must leave
  // one's own picture alone.
  await upload(9)
  expect(await mine()).toMatchObject({ ours: false })
  const { id, path } = await upload(5)
  expect(await mine()).toMatchObject({ id, url: path, ours: true })
})
