/*
 * Runs the compose store against a small server in memory and checks that a draft becomes one
 * post, whatever happens to the answer. `posts` and `accounts` are what the server holds, and
 * `fault` and `offline` decide what goes wrong. A typical test writes a draft, sets `fault`,
 * submits, and compares what the store tells with what `live()` finds on the server.
 */
import { beforeEach, expect, it } from 'vitest'
import { APIError, NetworkError, OutcomeUnknownError } from '@/api/errors'
import type { MessageAPI, MessageChanges } from '@/api/MessageAPI'
import type { Message } from '@/records/message'
import type { PostCollection } from '@/records/post'
import type { Me } from '@/records/user'
import { useFakeApi } from '@/testing/stores'
import { useAuthStore } from '../auth'
import { useComposeStore } from '../compose'
import { PostedBeforeError } from './posting'

interface Post extends MessageChanges {
  id: number
  /** Whose it is; nobody's for a visitor's draft. */
  email?: string
  collection?: PostCollection
  arrival?: number
}

/**
 * A refusal comes with HTTP status 200 and is told by `ret` in the body. As this never returns,
 * `find` can end in it and still give a `Post`.
 */
const refuse = (status: string) => {
  throw new APIError({ path: '/message', method: 'POST' }, { status: 200, data: { ret: 3, status } }, status)
}
const lose = () => {
  throw new OutcomeUnknownError('POST /message')
}

const REFUSES = 6
const MEMBER = { id: 5, email: 'mel@example.test' } as Me

/** The next request to post is done and its answer `lost`, perhaps with the connection (`cut`), or it is not done. */
let fault: 'lost' | 'cut' | 'crash' | 'offline' | undefined
/**
 * Set by `cut` and left until a test clears it, while `fault` is used up by one request. Of the
 * fake calls, `fetch` alone heeds it.
 */
let offline = false
let posts: Post[]
let accounts: string[]

const me = () => useAuthStore().user?.email
const find = (id: number) => posts.find((post) => post.id === id) ?? refuse('No such post')
const live = () => posts.filter(({ collection }) => collection)

/** The server, as far as posting goes. Moderators approve each post, and only then others see it. */
const message: Partial<MessageAPI> = {
  // The address is left out of the record, so a visitor's draft belongs to nobody until it is
  // posted. Ids start at 200 in an empty list, which the tests rely on.
  async put({ email, ...fields }) {
    posts.push({ id: 200 + posts.length, email: me(), ...fields })
    return { id: posts.at(-1)!.id }
  },
  async save({ id, ...fields }) {
    if (find(id).email !== me()) refuse('Permission denied')
    Object.assign(find(id), fields)
    return { ret: 0, status: '' }
  },
  async fetch({ id }) {
    if (offline) throw new NetworkError()
    const { email, collection, arrival, groupid = 1 } = find(Number(id))
    // A visitor is refused until the post is approved, even if they wrote it, so `Posting` has to
    // ask `isInUse` instead.
    if (email !== (me() ?? '') && collection !== 'Approved') refuse('No such post')
    const groups = collection && [{ id: 1, groupid, collection, arrival: `${arrival}` }]
    return { id, isdraft: !collection, groups } as Message
  },
  async joinAndPost(id, address) {
    const now = fault
    fault = undefined
    // These two fail before anything changes, `lost` and `cut` only after the post is out. To the
    // sender, `crash` and `lost` look the same.
    if (now === 'offline') throw new NetworkError()
    if (now === 'crash') lose()
    const post = find(id)
    const email = me() ?? address
    if ((post.email ?? email) !== email) refuse('Permission denied')
    if (post.groupid === REFUSES) refuse('Not allowed to post on this group')
    const newpassword = accounts.includes(email) ? undefined : 'secret'
    accounts.push(email)
    // Posting again takes even an approved post back to `Pending`. By that the tests notice a
    // request that should not have been sent.
    Object.assign(post, { email, collection: 'Pending', arrival: (post.arrival ?? 0) + 1 })
    offline = now === 'cut'
    if (now === 'lost' || now === 'cut') lose()
    return { ret: 0, status: '', newpassword }
  },
  async del(id) {
    posts = posts.filter((post) => post.id !== id)
    return { ret: 0, status: '' }
  },
}

beforeEach(() => {
  posts = []
  accounts = [MEMBER.email!]
  fault = undefined
  offline = false
  useFakeApi({
    message,
    user: { isInUse: async (email) => accounts.includes(email) && email !== me() },
    session: { login: async () => ({ ret: 3, status: 'Not here' }) },
  })
  useComposeStore().setGroup(1)
})

function write(item: string) {
  const store = useComposeStore()
  store.setItem({ id: -2, type: 'Offer', item, availablenow: 1 })
  store.setDescription({ id: -2, type: 'Offer', description: 'Hardly used' })
  return store
}

const submit = () =>
  useComposeStore()
    .submit({ type: 'Offer' })
    .then(
      () => 'posted',
      (error: Error) => error.name,
    )

// After `lost`, a member's `fetch` finds the post, so the first submit succeeds. After `crash` it
// finds a draft, which the next try overwrites. For a new address `isInUse` shows whether it was
// posted, as posting opens its account. The member's address had one before, so a visitor who uses
// it stays in doubt even when nothing was posted.
it.each([
  ['a member', 'lost', 'posted', ['Bread bin', 'Rocking horse']],
  ['a member', 'crash', 'not posted', ['Rocking horse']],
  ['a member', 'offline', 'not posted', ['Rocking horse']],
  ['new@example.test', 'crash', 'not posted', ['Rocking horse']],
  ['new@example.test', 'offline', 'not posted', ['Rocking horse']],
  // Visitors can't see their posts, so the page warns them that there may be two.
  ['new@example.test', 'lost', 'unknown', ['Bread bin', 'Rocking horse']],
  [MEMBER.email!, 'crash', 'unknown', ['Rocking horse']],
] as const)('posts what the form shows: %s, after %s', async (who, broken, result, items) => {
  if (who === 'a member') useAuthStore().setUser(MEMBER)
  const store = write('Bread bin')
  store.setEmail(who)
  fault = broken
  expect((await submit()) === 'posted').toBe(result === 'posted')
  expect(store.getUnsettled('Offer')).toHaveLength(result === 'unknown' ? 1 : 0)
  write('Rocking horse')
  expect(await submit()).toBe('posted')
  expect(live().map(({ item }) => item)).toEqual(items)
})

// While the post is pending or still a draft, the state stays `unknown`, and the unchanged draft
// 200 is posted again. Once it is approved the visitor can fetch it, so the second submit finds it
// and sends nothing.
it.each([
  ['a crash', 'crash', 'Pending'],
  ['a lost answer', 'lost', 'Pending'],
  ['a lost answer and the moderators’ approval', 'lost', 'Approved'],
] as const)('makes one post when a visitor tries again after %s', async (_, broken, collection) => {
  write('Bread bin').setEmail(MEMBER.email!)
  fault = broken
  await submit()
  for (const post of live()) post.collection = collection
  expect(await submit()).toBe('posted')
  expect(live()).toMatchObject([{ collection }])
})

it('tells a visitor who signs in and goes on writing that the earlier text was posted', async () => {
  const store = write('Bread bin')
  store.setEmail(MEMBER.email!)
  fault = 'lost'
  await submit()
  useAuthStore().setUser(MEMBER)
  write('Rocking horse')
  await expect(store.submit({ type: 'Offer' })).rejects.toThrow(PostedBeforeError)
  expect(store.takePosted()).toEqual([{ id: 200 }])
  expect(await submit()).toBe('posted')
  expect(live().map(({ item }) => item)).toEqual(['Bread bin', 'Rocking horse'])
})

it('finds a post once when two pages of the wizard look for it', async () => {
  useAuthStore().setUser(MEMBER)
  const store = write('Bread bin')
  // After `lost`, the submit would find the post itself and leave nothing to settle.
  fault = 'cut'
  await submit()
  offline = false
  await Promise.all([store.settle({ type: 'Offer' }), store.settle({ type: 'Offer' })])
  expect(store.takePosted()).toEqual([{ id: 200 }])
})

/**
 * Puts post 177 on the server, out once already in group 1, and opens it in the form with a new
 * text. `groupid` is where the repost is to go.
 */
const repost = (collection: PostCollection, groupid = 1) => {
  useAuthStore().setUser(MEMBER)
  posts = [{ id: 177, email: MEMBER.email!, item: 'Desk', groupid: 1, collection, arrival: 1 }]
  const store = useComposeStore()
  store.setMessage({ id: 177, savedBy: 5, type: 'Offer', item: 'Oak desk', description: 'Hardly used' })
  store.setGroup(groupid)
  return store
}

it('leaves a public post as it was when its repost is refused', async () => {
  repost('Approved', REFUSES)
  // The old post is public, so only its `groupid` is saved before `joinAndPost` refuses. The new
  // text stays in the draft.
  expect(await submit()).toBe('APIError')
  expect(live()).toMatchObject([{ item: 'Desk', collection: 'Approved', arrival: 1 }])
  expect(useComposeStore().getDrafts('Offer')).toMatchObject([{ item: 'Oak desk' }])
})

it.each(['Approved', 'Rejected'] as const)(
  'does not send a repost back to the moderators who have approved it: %s',
  async (before) => {
    const store = repost(before)
    fault = 'cut'
    expect(await submit()).toBe('OutcomeUnknownError')
    expect(live()[0]!.item).toBe(before === 'Rejected' ? 'Oak desk' : 'Desk')
    live()[0]!.collection = 'Approved'
    await expect(store.settle({ type: 'Offer' })).rejects.toThrow(NetworkError)
    offline = false
    // The arrival was `1 1` before the try and is `1 2` now, so the post counts as out. Saving the
    // new text leaves `Approved` alone, which another `joinAndPost` would not.
    await store.settle({ type: 'Offer' })
    expect(store.takePosted()).toEqual([{ id: 177 }])
    expect(store.getDrafts('Offer')).toEqual([])
    expect(live()).toMatchObject([{ item: 'Oak desk', collection: 'Approved' }])
  },
)
