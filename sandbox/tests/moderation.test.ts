/*
 * Checks the logs, the lists of reported members and the group mails, with a moderator who reports
 * or approves and an admin who decides. The work counts of both are read before and after a step,
 * to show whom it concerns. One test goes through the app's own spammers store instead of the bare
 * client. Each starts from a restarted network.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest'
import type { LogsQuery } from '../../src/api/LogsAPI'
import type { Context } from '../../src/records/common'
import { useSpammersStore } from '../../src/store/spammers'
import { useFakeApi } from '../../src/testing/stores'
import { restartNetwork } from '..'
import { clientsOf, startSandbox, stopSandbox } from './testing'

beforeAll(startSandbox)
afterAll(stopSandbox)
beforeEach(() => restartNetwork(0))

type Api = Awaited<ReturnType<typeof clientsOf>>
const workOf = async (api: Api) => (await api.session.fetch({ components: ['work'] })).work!

it('pages through a log once, also while new entries come in', async () => {
  const api = await clientsOf('moderator')
  const query: LogsQuery = { logtype: 'messages', groupid: 1, limit: 20 }
  const ids: number[] = []
  let context: Context | undefined
  for (;;) {
    const page = await api.logs.fetch({ ...query, context })
    if (!page.logs?.length) break
    ids.push(...page.logs.map(({ id }) => id))
    context = page.context
    // Adds a newer entry between two pages. If pages were counted from the newest entry, the last
    // one of this page would come again on the next, and the ids would not be unique.
    await api.message.hold(101)
  }
  // More than 40 entries at 20 a page means that at least three pages were read, so `context` was
  // passed on more than once.
  expect(ids.length).toBeGreaterThan(40)
  expect(new Set(ids).size).toBe(ids.length)
  const [latest] = (await api.logs.fetch(query)).logs!
  expect(latest).toMatchObject({ subtype: 'Hold', msgid: 101, byuser: { id: 1 } })
})

it('moves a reported member through the lists, and counts what waits for those who decide', async () => {
  const [admin, moderator] = [await clientsOf('admin'), await clientsOf('moderator')]
  expect((await workOf(admin)).spammerpendingadd).toBe(1)
  expect((await workOf(moderator)).spammerpendingadd).toBeUndefined()

  await moderator.spammers.add({ userid: 20, reason: 'Wants money', collection: 'PendingAdd' })
  expect((await workOf(admin)).spammerpendingadd).toBe(2)

  // The store gets the admin's client, as confirming a report takes a right that the moderator
  // lacks.
  useFakeApi(admin)
  const store = useSpammersStore()
  // Two reports wait by now, and the one just made comes first.
  const { id, user } = (await store.fetch({ collection: 'PendingAdd' })).records[0]!
  expect(user).toMatchObject({ userid: 20, spammer: { id, reason: 'Wants money' } })
  await store.confirm({ id, userid: 20 })
  expect(store.get(id)).toBeUndefined()
  expect((await workOf(admin)).spammerpendingadd).toBe(1)

  // The report keeps its id when it moves to the other list.
  const { records } = await store.fetch({ collection: 'Spammer', search: 'una' })
  expect(records.map((entry) => entry.id)).toEqual([id])
})

it('lets only those with the right decide about spammers', async () => {
  const { spammers } = await clientsOf('moderator')
  const refused = { response: { data: { ret: 2 } } }
  await expect(spammers.patch({ id: 1, userid: 21, collection: 'Spammer' })).rejects.toMatchObject(refused)
  await expect(spammers.del({ id: 1, userid: 21 })).rejects.toMatchObject(refused)
})

it('takes a group mail off the queue when it is approved, and sends a suggested one to every group', async () => {
  const [moderator, admin] = [await clientsOf('moderator'), await clientsOf('admin')]
  const before = (await workOf(moderator)).pendingadmins!
  await moderator.admins.patch({ id: 1, pending: 0 })
  expect((await workOf(moderator)).pendingadmins).toBe(before - 1)

  // Without a group, the mail becomes one copy for each group, and each copy waits for its own
  // approval.
  await admin.admins.add({ groupid: null, subject: 'Spring', text: 'Tidy up' })
  const copies = (await moderator.admins.fetch({})).filter(({ subject }) => subject === 'Spring')
  expect(copies.map(({ groupid, pending }) => [groupid, pending])).toEqual([
    [1, true],
    [2, true],
    [3, true],
  ])
})
