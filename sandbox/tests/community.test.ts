/*
 * Checks the volunteers' queues and what members see of their results. A table pairs each queue
 * with its counter in the session's `work`, and one test body compares the two before and after a
 * single decision. The tests after it follow events, opportunities, things to share, areas, small
 * tasks and short names through the clients of the people concerned. The network is restarted
 * before each test, so the fixed ids are open to decide on again.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest'
import type { Api } from '../../src/api'
import type { WorkCounter } from '../../src/records/work'
import { restartNetwork } from '..'
import { clientsOf, startSandbox, stopSandbox } from './testing'

beforeAll(startSandbox)
afterAll(stopSandbox)
beforeEach(() => restartNetwork(0))

/**
 * A counter that is missing from `work` counts as 0, so a queue that has run empty can be compared
 * like any other.
 */
const count = async (api: Api, counter: WorkCounter) =>
  (await api.session.fetch({ components: ['work'] })).work![counter] ?? 0

const refusal = (ret: number) => ({ response: { data: { ret } } })

/**
 * Spread into `giftaid.edit` to fill the fields that a mere review leaves alone; `reviewed: true`
 * is added next to it.
 */
const reviewed = { period: null, fullname: null, homeaddress: null, postcode: null, housenameornumber: null }

describe('a queue and its count agree, and fall together', () => {
  it.each<[WorkCounter, string, (api: Api) => Promise<unknown[]>, (api: Api) => Promise<void>]>([
    [
      'pendingevents',
      'moderator',
      async (api) => (await api.communityevent.fetch({ pending: true })).records,
      (api) => api.communityevent.save({ id: 11, pending: false }),
    ],
    [
      'pendingvolunteering',
      'moderator',
      async (api) => (await api.volunteering.fetch({ pending: true })).records,
      (api) => api.volunteering.del(12),
    ],
    [
      'stories',
      'moderator',
      (api) => api.stories.fetch({ reviewed: 0 }),
      (api) => api.stories.useForPublicity(11),
    ],
    [
      'newsletterstories',
      'support',
      (api) => api.stories.fetch({ newsletter: true }),
      (api) => api.stories.useForNewsletter(4),
    ],
    [
      'popularposts',
      'moderator',
      async (api) => (await api.socialactions.fetch({ reviewed: 0 })).popularposts!,
      (api) => api.socialactions.hidePopularPost({ groupid: 1, msgid: 999 }),
    ],
    [
      'giftaid',
      'admin',
      (api) => api.giftaid.list(),
      (api) => api.giftaid.edit({ id: 2, ...reviewed, reviewed: true }),
    ],
  ])('%s', async (counter, who, queueOf, act) => {
    const api = await clientsOf(who)
    const waiting = (await queueOf(api)).length
    // At least two have to wait. With just one, a decision that emptied the whole queue would look
    // the same as one that settled a single entry: from 2 the count must fall to 1, not to 0.
    expect(waiting).toBeGreaterThan(1)
    expect(await count(api, counter)).toBe(waiting)
    await act(api)
    expect(await count(api, counter)).toBe(waiting - 1)
    expect(await queueOf(api)).toHaveLength(waiting - 1)
  })
})

it('shows an event to members once it is approved, and lets no member approve it', async () => {
  const [member, moderator] = [await clientsOf('member'), await clientsOf('moderator')]
  const titles = async () => (await member.communityevent.fetch()).records.map(({ title }) => title)
  // The member asks for `pending: false` straight away, but the title stays out of the list until
  // the moderator saves the event.
  const id = await member.communityevent.add({ title: 'Swap day', pending: false })
  await member.communityevent.addGroup(id, 1)
  await expect(member.communityevent.save({ id, pending: false })).rejects.toMatchObject(refusal(2))
  await expect(member.communityevent.save({ id: 11, title: 'Mine' })).rejects.toMatchObject(refusal(2))
  expect(await titles()).not.toContain('Swap day')
  await moderator.communityevent.save({ id, pending: false })
  expect(await titles()).toContain('Swap day')
})

it('has Support look after an opportunity for the whole network', async () => {
  const [member, support] = [await clientsOf('member'), await clientsOf('support')]
  const before = await count(support, 'pendingvolunteering')
  // No `addGroup` follows, unlike for the event above, and an opportunity without a group raises
  // Support's count.
  const id = await member.volunteering.add({ title: 'Answer questions' })
  expect(await count(support, 'pendingvolunteering')).toBe(before + 1)
  await support.volunteering.save({ id, pending: false })
  expect(await count(support, 'pendingvolunteering')).toBe(before)
})

it('counts something to share until the last page of the group is done', async () => {
  const api = await clientsOf('moderator')
  expect(await count(api, 'socialactions')).toBe(2)
  await api.socialactions.share({ id: 2, uid: 1 })
  await api.socialactions.hide({ id: 1, uid: 1 })
  expect(await count(api, 'socialactions')).toBe(0)
})

it('draws an area around a home, which follows when somebody moves', async () => {
  const api = await clientsOf('newcomer')
  expect(await api.isochrone.fetch()).toEqual([])
  for (const id of [1, 5]) {
    // The area is never added by hand: saving a home makes one of 15 minutes, and the second home
    // replaces it, so the list still has one entry. `as never` gets past the settings type, as no
    // more than an id is given.
    await api.session.save({ settings: { mylocation: { id } as never } })
    expect(await api.isochrone.fetch()).toMatchObject([{ minutes: 15, location: { id } }])
  }
})

it('hands each member the four kinds of task, and then none', async () => {
  const api = await clientsOf('member')
  const kinds = []
  for (let n = 0; n < 5; n++) {
    // Two types are asked for, yet four kinds come, one per call. The fifth call has none left,
    // and `?.` turns that into `undefined`.
    kinds.push((await api.microvolunteering.challenge({ types: ['CheckMessage', 'PhotoRotate'] }))?.type)
  }
  expect(kinds).toEqual(['CheckMessage', 'PhotoRotate', 'SearchTerm', 'Facebook', undefined])
})

it('says why a short name is refused', async () => {
  const api = await clientsOf('member')
  await expect(api.shortlinks.add({ groupid: 1, name: 'Ashcombe' })).rejects.toMatchObject({
    response: { data: { ret: 3, status: 'Somebody has taken this name already.' } },
  })
})
