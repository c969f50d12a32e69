/*
 * Runs the saving and restoring of stores against a device made of plain variables, where each
 * call of `start` is one more tab or a restart. Tests fill `stored`, start tabs, change their
 * stores and move the fake clock. Then they look at the stores for what a tab shows, and through
 * `read` at `stored` for what was saved. The tabs of a test share the device, `savedOwner`, local
 * storage and the fake channel, so a test can cut them off from each other or call their listeners
 * itself.
 */
import { createPinia, defineStore, setActivePinia } from 'pinia'
import { createApp } from 'vue'
import { createRouter, createWebHistory } from 'vue-router'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useComposeStore } from '@/store/compose'
import { sentDonations } from '@/store/helpers/sentDonations'
import { useMiscStore } from '@/store/misc'
import { useReplyStore } from '@/store/reply'
import { persistStores } from './persistence'
import { savedOwner } from './savedOwner'
import { applyChanges, pickStores, stateOf, storeOf, textsOf, type Changes, type Saved } from './savedTexts'

/**
 * Vitest moves `vi.mock` above the imports, so its factory would run before ordinary constants
 * have a value. `vi.hoisted` moves these up with it.
 */
const { database, localCopy } = vi.hoisted(() => ({
  database: { read: vi.fn(), write: vi.fn(), close: vi.fn() },
  localCopy: { write: vi.fn() },
}))
vi.mock('./database', () => ({ database, localCopy }))

/** Delivers to all other tabs at once. */
class FakeChannel {
  /**
   * Channel names aren't looked at: each channel reaches all others in this list. Emptying the
   * list cuts off the tabs that are already running.
   */
  static all: FakeChannel[] = []
  onmessage?: (event: { data: unknown }) => void
  constructor() {
    FakeChannel.all.push(this)
  }
  postMessage(data: unknown) {
    // Delivery is over before `postMessage` returns. The clone gives each receiver an object of
    // its own and throws on what can't be cloned, such as a function, as a real channel does.
    for (const other of FakeChannel.all)
      if (other !== this) other.onmessage?.({ data: structuredClone(data) })
  }
}

const useThings = defineStore('things', {
  state: () => ({ list: [] as object[], fetching: 0 }),
  // Leaves out `fetching`, so a test that compares the whole saved state also shows that only
  // `list` is kept.
  saved: ({ list }) => ({ list }),
  actions: {
    add(thing: object) {
      this.list.push(thing)
    },
  },
})

/** What the device holds, and what it held after each write. */
let stored: Saved
let written: Saved[]

/**
 * Sets the device's content directly instead of through `write`, so `written` stays empty and a
 * test can still expect that a tab wrote nothing.
 */
const save = (stores: Record<string, object>) =>
  (stored = Object.assign({}, ...Object.entries(stores).map(([id, state]) => textsOf(id, state))))

/** Those of all tabs that hear of changes to local storage, and of a page that is shown again. */
let listeners: ((event: Partial<StorageEvent & PageTransitionEvent>) => void)[]

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  // The flags that mark a fallback are kept here, and would otherwise reach the next test.
  localStorage.clear()
  stored = {}
  written = []
  // Hands out a copy, so that a tab can't change the device by changing what it has read.
  database.read.mockReset().mockImplementation(async () => ({ ...stored }))
  // Both storages write to the same `stored`, so `read` finds the result whichever of them took
  // it.
  for (const { write } of [database, localCopy]) {
    write.mockReset().mockImplementation(async (changes: Changes, anew: boolean) => {
      if (anew) stored = {}
      applyChanges(stored, changes)
      // A copy again, because `applyChanges` alters `stored` in place and would change the earlier
      // entries too.
      written.push({ ...stored })
    })
  }
  listeners = []
  // The name of the event is dropped, so each listener gets every event that a test sends, whether
  // it waits for a storage change or for a page shown again.
  vi.stubGlobal('addEventListener', (_: string, listener: () => void) => listeners.push(listener))
  FakeChannel.all = []
  vi.stubGlobal('BroadcastChannel', FakeChannel)
  vi.stubGlobal('navigator', { storage: { estimate: async () => ({ quota: 1e9, usage: 0 }) } })
  // Vitest calls the function that `beforeEach` returns once the test is over.
  return () => vi.useRealTimers()
})

async function start() {
  const pinia = createPinia()
  createApp({}).use(pinia)
  // From here on, a store function called without an argument means this newest tab. To go on
  // using an earlier tab, a test has to hold on to the stores that its `start` returned.
  setActivePinia(pinia)
  persistStores(pinia, createRouter({ history: createWebHistory(), routes: [] }))
  // Moves no time, but lets pending promises settle, so that the saved state has been read before
  // the stores below are used.
  await vi.advanceTimersByTimeAsync(0)
  const auth = useAuthStore()
  return { auth, misc: useMiscStore(), things: useThings() }
}

const signedIn = { id: 1, displayname: 'Mo' } as Me
const read = (name: string) => stateOf(pickStores(stored, [name]))

it('brings back what was saved, also into a store that is first used later', async () => {
  save({ auth: { user: signedIn }, things: { list: [{ id: 5 }] } })
  const { auth, things } = await start()
  expect(auth.user?.id).toBe(1)
  expect(things.list).toEqual([{ id: 5 }])
})

it("saves a person's choices at once, and everything else after a pause in the changes", async () => {
  const { auth, misc, things } = await start()
  auth.setUser(signedIn)
  await vi.advanceTimersByTimeAsync(0)
  misc.set({ key: 'chatdraft-1', value: 'Hello' })
  await vi.advanceTimersByTimeAsync(0)
  expect(read('misc').values['chatdraft-1']).toBe('Hello')

  const before = written.length
  // Each change comes 900 ms after the one before and starts the pause again. The last one is made
  // at 3600 ms, the loop ends at 4500 ms without a write, and 200 ms later a single write holds
  // all five.
  for (let id = 0; id < 5; id++) {
    things.add({ id })
    await vi.advanceTimersByTimeAsync(900)
  }
  expect(written).toHaveLength(before)
  await vi.advanceTimersByTimeAsync(200)
  expect(written).toHaveLength(before + 1)
  expect(read('things')).toEqual({ list: [0, 1, 2, 3, 4].map((id) => ({ id })) })
})

it('leaves nothing of a person behind after signing out', async () => {
  const { auth, misc } = await start()
  auth.setUser(signedIn)
  misc.set({ key: 'chatdraft-1', value: 'Hello' })
  await sentDonations.set('A gift', 'recorded')
  await vi.advanceTimersByTimeAsync(0)
  expect(await sentDonations.get('A gift')).toBe('recorded')
  auth.setUser(null)
  await vi.advanceTimersByTimeAsync(0)
  expect(await sentDonations.get('A gift')).toBeUndefined()
  expect(new Set(Object.keys(stored).map(storeOf))).toEqual(new Set(['auth']))
  // The id in `userlist` and the note that somebody has signed in outlast the sign-out, but the
  // user's record doesn't.
  const stays = { userlist: [1], loggedInEver: true, loginType: null }
  expect(read('auth')).toEqual({ expiredId: null, expiredAt: null, ...stays })
})

it('clears a person’s state for the next one, but keeps a visitor’s drafts when they sign in', async () => {
  const { auth, things } = await start()
  const reply = useReplyStore()
  reply.set({ replyMsgId: 7, replyMessage: 'Still there?', replyingAt: 1 })
  await vi.advanceTimersByTimeAsync(1000)
  auth.setUser(signedIn)
  things.add({ id: 1 })
  await vi.advanceTimersByTimeAsync(1000)
  expect(read('reply').replyMessage).toBe('Still there?')
  expect(read('things').list).toHaveLength(1)

  // No sign-out comes in between. The reply became the first person's when they signed in, so it
  // goes with the rest of their state when id 1 gives way to id 2.
  auth.setUser({ id: 2, displayname: 'Bo' } as Me)
  await vi.advanceTimersByTimeAsync(0)
  expect(read('reply').replyMessage).toBeNull()
  expect(read('things').list).toEqual([])
})

it('keeps links that sign in as somebody else off the device', async () => {
  const { auth, things } = await start()
  auth.setUser(signedIn)
  things.add({ id: 5, fromuser: { displayname: 'Mel', loginlink: 'https://network.test/?u=5&k=secret' } })
  await vi.advanceTimersByTimeAsync(1000)
  // The link sits in a record within a list, so leaving it out has to reach nested objects too.
  expect(read('things').list[0].fromuser).toEqual({ displayname: 'Mel' })
})

it('falls back to the newest choices and drafts when the device refuses the rest', async () => {
  const { auth, misc, things } = await start()
  auth.setUser(signedIn)
  await vi.advanceTimersByTimeAsync(0)
  things.add({ id: 1 })
  // The change that comes while the failing write is under way is the one that must survive.
  database.write.mockImplementationOnce(async () => {
    // Set before the error is thrown, so a retry that only repeats the texts of the failed write
    // would lose it.
    misc.set({ key: 'chatdraft-1', value: 'newest' })
    throw new Error('QuotaExceededError')
  })
  await vi.advanceTimersByTimeAsync(1000)
  expect(read('misc').values['chatdraft-1']).toBe('newest')
  expect(stored).not.toHaveProperty('things')
  expect(localStorage.getItem('useSmaller2')).toBeTruthy()
})

it('saves only choices and drafts where the device has no room for more', async () => {
  // No write is refused in this test: an estimate with 10 of 1000 bytes left has to be enough to
  // leave out the rest.
  vi.stubGlobal('navigator', { storage: { estimate: async () => ({ quota: 1000, usage: 990 }) } })
  const { auth } = await start()
  auth.setUser(signedIn)
  await vi.advanceTimersByTimeAsync(0)
  expect(read('auth').user.id).toBe(1)
  expect(stored).not.toHaveProperty('things')
  expect(localStorage.getItem('useSmaller2')).toBeTruthy()
})

it('falls back to the other storage when every write to the first fails', async () => {
  const { auth } = await start()
  for (let n = 0; n < 3; n++) database.write.mockRejectedValueOnce(new Error('UnknownError'))
  auth.setUser(signedIn)
  await vi.advanceTimersByTimeAsync(0)
  expect(localCopy.write).toHaveBeenCalledOnce()
  expect(read('auth').user.id).toBe(1)
  expect(localStorage.getItem('disableIndexedDB')).toBeTruthy()
})

it('goes on without saving when the storage never answers', async () => {
  database.read.mockReturnValue(new Promise(() => {}))
  const { auth } = await start()
  await vi.advanceTimersByTimeAsync(10_000)
  auth.setUser(signedIn)
  await vi.advanceTimersByTimeAsync(2000)
  // Both storages add to `written`, so this also rules out that the other one was used instead.
  expect(written).toHaveLength(0)
})

it('takes over drafts and session from the copy of an earlier version, once', async () => {
  const lamp = { id: -2, type: 'Offer', item: 'Lamp' }
  const copy = {
    auth: { user: signedIn },
    compose: { messages: { [-2]: lamp }, uploading: true },
    messages: { list: [1] },
  }
  localStorage.setItem('velmo', JSON.stringify(copy))
  const { auth } = await start()
  expect(auth.user?.id).toBe(1)
  expect(localStorage.getItem('velmo')).toBeNull()
  expect(read('compose').messages[-2]).toEqual(lamp)

  const compose = useComposeStore()
  // The lamp from the old copy has no `changed` time, and must outlast the pruning all the same.
  compose.prune()
  expect(compose.getDrafts('Offer')).toMatchObject([lamp])
  expect(compose.uploading).toBe(false)
})

it('saves the other stores, and in full, when one cannot be saved', async () => {
  const { auth, things } = await start()
  defineStore('broken', {
    saved: () => {
      throw new TypeError('null has no id')
    },
  })()
  auth.setUser(signedIn)
  things.add({ id: 1 })
  await vi.advanceTimersByTimeAsync(1000)
  // `things` is among what the fallback for a full device leaves out. Finding it here shows that
  // the error of one store wasn't taken for a refusal by the device.
  expect(read('things').list).toHaveLength(1)
})

it('wipes on a sign-out although it had given up saving', async () => {
  const { auth } = await start()
  for (let n = 0; n < 4; n++) database.write.mockRejectedValueOnce(new Error('UnknownError'))
  auth.setUser(signedIn)
  await vi.advanceTimersByTimeAsync(0)
  auth.setUser(null)
  await vi.advanceTimersByTimeAsync(0)
  expect(read('auth').user).toBeUndefined()
})

it('neither writes nor restores a sign-in that was ended elsewhere', async () => {
  save({ auth: { user: signedIn } })
  const { misc } = await start()
  // The test calls no listener, so the tab has to notice the new owner by itself before it writes.
  // The old sign-in is still in `stored`, and the next start has to turn it down.
  savedOwner.set(undefined)
  misc.set({ key: 'cakeasked', value: true })
  await vi.advanceTimersByTimeAsync(1000)
  expect(written).toEqual([])
  expect((await start()).auth.user).toBeNull()
})

it('shows whoever is signed in by now when the browser brings back an earlier page', async () => {
  save({ auth: { user: signedIn } })
  const { auth } = await start()
  async function showAgain() {
    listeners.forEach((listener) => listener({ persisted: true }))
    await vi.advanceTimersByTimeAsync(0)
    return auth.ownerId
  }
  expect(await showAgain()).toBe(1)
  savedOwner.set(undefined)
  expect(await showAgain()).toBeUndefined()
  // The tab is a visitor's by now, and `leaveToNext` does nothing without an owner. Taking over
  // the sign-in of id 2 is therefore up to another listener.
  savedOwner.set(2)
  save({ auth: { user: { id: 2, displayname: 'Bo', persistent: { id: 2 } } } })
  expect(await showAgain()).toBe(2)
})

it('keeps what a visitor has written when the former person signs out in another tab', async () => {
  const expiredAt = Date.now()
  // One millisecond on either side of the expiry decides: the lamp was changed before it and is
  // the former person's, the kettle after it and is a visitor's.
  const messages = {
    [-1]: { id: -1, item: 'Lamp', changed: expiredAt - 1 },
    [-2]: { id: -2, item: 'Kettle', changed: expiredAt + 1 },
  }
  save({ auth: { expiredId: 1, expiredAt }, compose: { messages } })
  savedOwner.set(undefined)
  await start()
  expect(Object.values(useComposeStore().messages)).toEqual([messages[-2]])
})

it('forgets after a day what a visitor has written, and their address', async () => {
  await start()
  useComposeStore().setItem({ id: -2, type: 'Offer', item: 'Kettle' })
  useComposeStore().setEmail('nina@example.test')
  await vi.advanceTimersByTimeAsync(0)
  await start()
  expect(useComposeStore()).toMatchObject({
    email: 'nina@example.test',
    messages: { [-2]: { item: 'Kettle' } },
  })

  // Sets the clock to 25 hours later, just past the day, without firing the timers in between. So
  // it is the next start that has to drop the old texts.
  vi.setSystemTime(Date.now() + 25 * 60 * 60 * 1000)
  await start()
  expect(useComposeStore()).toMatchObject({ email: null, messages: {} })
  await vi.advanceTimersByTimeAsync(0)
  expect(JSON.stringify(stored)).not.toMatch(/Kettle|nina/)
})

it.each([
  ['its owner', 1, ['Lamp', 'Kettle']],
  ['somebody else', 2, ['Kettle']],
])('keeps drafts over an expired sign-in, a restart and the sign-in of %s', async (_, id, items) => {
  const { auth, things } = await start()
  auth.setUser(signedIn)
  things.add({ id: 1 })
  useReplyStore().set({ replyMsgId: 7, replyMessage: 'Still there?', replyingAt: Date.now() })
  useComposeStore().setItem({ id: -1, type: 'Offer', item: 'Lamp' })
  auth.expire()
  // The fake clock stands still unless it is moved. Without these 10 ms the kettle would be
  // written at the very moment of the expiry, and its time couldn't show that it came later.
  await vi.advanceTimersByTimeAsync(10)
  expect(JSON.stringify(stored)).not.toMatch(/Mo\b|things/)

  // From here on it may be a visitor who writes.
  useComposeStore().setItem({ id: -2, type: 'Offer', item: 'Kettle' })
  useComposeStore().setGroup(4)
  await vi.advanceTimersByTimeAsync(0)
  const again = await start()
  again.auth.setUser({ id, displayname: 'Somebody' })
  expect(useReplyStore().replyMessage).toBe(id === 1 ? 'Still there?' : null)
  const compose = useComposeStore()
  expect(compose.getDrafts('Offer').map(({ item }) => item)).toEqual(items)
  // The group was chosen after the expiry, so it stays whoever signs in, like the kettle.
  expect(compose.group).toBe(4)
})

/**
 * Without a value, setting it takes the draft away, as the next test expects of chat 3.
 */
const draft = (chat: number, value?: string) => ({ key: `chatdraft-${chat}` as const, value })

it.each([
  ['hear of each other', false],
  ['do not', true],
])('loses nothing that two tabs write at the same time, when they %s', async (_, isDeaf) => {
  save({ auth: { user: signedIn }, misc: { values: { 'chatdraft-3': 'Sent already' } } })
  const [one, two] = [await start(), await start()]
  if (isDeaf) FakeChannel.all = []
  one.misc.set(draft(1, 'To the first'))
  two.misc.set(draft(2, 'To the second'))
  await vi.advanceTimersByTimeAsync(0)
  one.misc.set(draft(3))
  await vi.advanceTimersByTimeAsync(0)
  // A deaf second tab still holds the draft of chat 3 and has never seen that of chat 1. If it
  // wrote its whole state instead of its own change, the first would come back and the other would
  // be lost.
  two.misc.set({ key: 'postType', value: 'Offer' })
  await vi.advanceTimersByTimeAsync(1000)

  const drafts = { 'chatdraft-1': 'To the first', 'chatdraft-2': 'To the second' }
  expect(read('misc').values).toEqual({ ...drafts, postType: 'Offer' })
  // What a tab shows of a list is its own choice.
  if (!isDeaf) expect(one.misc.values).toEqual({ ...drafts })
})

it('goes on with the sign-in of another tab, and writes no older session over it', async () => {
  const me = (token: string) => ({ ...signedIn, persistent: { id: 1, series: 's', token } })
  save({ auth: { user: me('old') } })
  // Two of the tabs expire and the third stays signed in with the old token, so both kinds have to
  // take over the new one.
  const [one, two, three] = [await start(), await start(), await start()]
  one.auth.expire()
  two.auth.expire()
  await vi.advanceTimersByTimeAsync(0)
  one.auth.setUser(me('new'))
  await vi.advanceTimersByTimeAsync(0)
  for (const { auth } of [two, three]) expect(auth.user?.persistent).toEqual(me('new').persistent)

  // The tabs don't go on answering each other.
  await vi.advanceTimersByTimeAsync(1000)
  const writes = written.length
  three.auth.keepParts({ work: { pending: 3 } })
  await vi.advanceTimersByTimeAsync(5000)
  expect(read('auth')).toMatchObject({ user: me('new'), work: { pending: 3 } })
  // The one write is that of the third tab. The other two hear of it and must not save it again,
  // even after five seconds.
  expect(written).toHaveLength(writes + 1)
})

it('leaves the tab of another person alone when somebody signs out', async () => {
  save({ auth: { user: signedIn }, misc: { values: { cakeasked: true } } })
  const [one, two] = [await start(), await start()]
  two.auth.setUser({ id: 2, displayname: 'Bo' })
  await vi.advanceTimersByTimeAsync(0)
  expect(one.auth.user?.id).toBe(1)
  expect(read('auth').user.displayname).toBe('Bo')

  two.auth.setUser(null)
  // Browsers tell only the other tabs of a change to local storage, so the test passes it on by
  // hand. The first tab finds that id 2 has left and nobody followed, takes the device back and
  // saves its state. The second has no owner any more and ignores the event.
  for (const listener of listeners) listener({ key: 'velmoOwner', oldValue: '2', newValue: '' })
  await vi.advanceTimersByTimeAsync(0)
  expect(one.auth.user?.id).toBe(1)
  expect(two.auth.user).toBeNull()
  expect(read('auth').user.displayname).toBe('Mo')
  expect(read('misc').values).toEqual({ cakeasked: true })

  two.auth.setUser({ id: 2, displayname: 'Bo' })
  // The device is id 2's at this point, so the expiry ends in a sign-out here. Signing in again
  // then makes the device id 1's.
  one.auth.expire()
  one.auth.setUser(signedIn)
  await vi.advanceTimersByTimeAsync(0)
  expect(read('auth').user.displayname).toBe('Mo')

  two.auth.expire()
  two.auth.setUser({ id: 2, displayname: 'Bo' })
  await vi.advanceTimersByTimeAsync(0)
  // The device is id 2's again, so `savedOwner` doesn't allow id 1 and this sign-out clears only
  // its own tab.
  one.auth.setUser(null)
  await vi.advanceTimersByTimeAsync(0)
  expect(two.auth.user?.id).toBe(2)
  expect(read('auth').user.displayname).toBe('Bo')
})

it('leaves nothing of somebody whose sign-in has ended, once another person has signed in in another tab', async () => {
  save({ auth: { user: signedIn } })
  const [one, two] = [await start(), await start()]
  one.misc.set(draft(1, 'Only for me'))
  two.auth.setUser({ id: 2, displayname: 'Bo' })
  await vi.advanceTimersByTimeAsync(0)
  // `leaveToNext` finds the device in other hands and signs this person out, which empties the
  // tab's stores. What the device holds for id 2 stays as it is.
  one.auth.expire()
  await vi.advanceTimersByTimeAsync(0)
  expect(one.misc.values).toEqual({})
  expect(one.auth.ownerId).toBeUndefined()
  expect(read('auth').user.displayname).toBe('Bo')
})
