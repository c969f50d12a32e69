/*
 * Runs the posts store against a fake API and checks what its list holds after answers that
 * succeed, fail, get lost or come late. `useFakeApi` comes first in each test and the store after
 * it. Most tests then fill the list through a fetch, make a change and read the post back with
 * `get`. Where order matters, `held` keeps an answer back until the test releases it.
 */
import { expect, it, vi } from 'vitest'
import { APIError, NetworkError, OutcomeUnknownError } from '@/api/errors'
import type { Message, MessageGroup } from '@/records/message'
import type { Me } from '@/records/user'
import { useAuthStore } from './auth'
import { useMessagesStore } from './messages'
import { useFakeApi } from '@/testing/stores'

/**
 * The status is 200, but the body's `ret` is 3. The store takes this as the server's refusal,
 * unlike a `NetworkError`, which says nothing about the post.
 */
const refused = new APIError({ path: '/message', method: 'POST' }, { status: 200, data: { ret: 3 } }, 'No')

/**
 * By default a whole record, as `fromuser` is an object. A test that passes a number there gets a
 * summary instead.
 */
const post = (id: number, more: Partial<Message> = {}): Message => ({
  id,
  type: 'Offer',
  subject: `OFFER: Chair ${id} (Ashcombe SB1)`,
  arrival: '2024-03-01T10:00:00Z',
  groups: [{ id: 1, groupid: 1, collection: 'Pending', arrival: '2024-03-01T10:00:00Z' }],
  fromuser: { id: 42, displayname: 'Mel' },
  ...more,
})

/** An answer that comes when the test says so. */
function held<Value>() {
  // The promise runs its callback at once, so `answer` is set before it is returned; the `!` tells
  // the compiler so.
  let answer!: (value: Value) => void
  const promise = new Promise<Value>((resolve) => (answer = resolve))
  return { promise, answer }
}

const page = (...messages: Message[]) => ({ ret: 0, status: 'Success', messages, context: { next: 2 } })
type Page = ReturnType<typeof page>

const ids = (messages: Message[]) => messages.map(({ id }) => id)

it('finds a post by its id as text', async () => {
  useFakeApi({ message: { fetchMessages: vi.fn().mockResolvedValue(page(post(1), post(2))) } })
  const store = useMessagesStore()
  await store.fetchMessages({ collection: 'Pending' })
  expect(store.get('2')?.id).toBe(2)
})

const photos = [7, 8].map((id) => ({ id, path: '', paththumb: '' }))
const taker = { id: 1, userid: 9 }

// Each row has a name, a change and the fields expected afterwards. The post starts with 4
// available and 1 taken, so 5 in all: a further taker of 2 leaves 4 - 2 = 2, raising the first
// taker from 1 to 3 leaves 5 - 3 = 2, and removing that taker gives back 5. A taker with `userid`
// null is the entry held under -1, so it is replaced and not added.
it.each([
  [
    'edited text',
    (store) => store.patch({ id: 1, item: { name: 'Stool' }, textbody: 'New', attachments: [photos[1]!] }),
    {
      subject: 'OFFER: Stool (Ashcombe SB1)',
      item: { name: 'Stool' },
      textbody: 'New',
      attachments: [photos[1]],
    },
  ],
  ['hold', (store) => store.hold({ id: 1 }), { heldby: { id: 2, displayname: 'Bashir Reed' } }],
  ['release', (store) => store.release({ id: 1 }), { heldby: null }],
  [
    'outcome',
    (store) => store.recordOutcome({ id: 1, outcome: 'Taken' }),
    { outcomes: [{ outcome: 'Taken' }] },
  ],
  ['promise', (store) => store.promise(taker), { promises: [{ userid: 8 }, { userid: 9 }], promisecount: 2 }],
  ['cancelled promise', (store) => store.renege({ id: 1, userid: 8 }), { promises: [], promised: false }],
  [
    'taker',
    (store) => store.addBy({ ...taker, count: 2 }),
    { by: [{ count: 1 }, { count: 2 }], availablenow: 2 },
  ],
  [
    'changed taker',
    (store) => store.addBy({ id: 1, userid: null, count: 3 }),
    { by: [{ count: 3 }], availablenow: 2 },
  ],
  [
    'return to Pending',
    (store) => store.backToPending({ id: 1, groupid: 7 }),
    { groups: [{ collection: 'Pending' }, { collection: 'Approved' }] },
  ],
  ['removed taker', (store) => store.removeBy({ id: 1, userid: null }), { by: [], availablenow: 5 }],
] as [string, (store: ReturnType<typeof useMessagesStore>) => Promise<unknown>, object][])(
  'shows an accepted change when the post cannot be read again: %s',
  async (_, change, expected) => {
    const before = post(1, {
      item: { name: 'Chair 1' },
      textbody: 'Old',
      attachments: photos,
      heldby: { id: 3, displayname: 'Jo' },
      groups: [7, 8].map((groupid) => ({ groupid, collection: 'Approved' }) as MessageGroup),
      promises: [{ userid: 8 }],
      by: [{ userid: -1, count: 1 }],
      availablenow: 4,
    })
    // One mock serves all the methods, since each row only needs the server to agree.
    const accept = vi.fn().mockResolvedValue({ ret: 0 })
    const changes = {
      save: accept,
      hold: accept,
      release: accept,
      update: accept,
      addBy: accept,
      removeBy: accept,
    }
    // Only the first read succeeds. What the post shows after the change can therefore come only
    // from the store's own `apply`.
    const fetch = vi.fn().mockResolvedValueOnce(before).mockRejectedValue(new NetworkError('GET'))
    useFakeApi({ message: { ...changes, fetch } })
    // `hold` takes the name it shows from the signed-in user.
    useAuthStore().setUser({ id: 2, displayname: 'Bashir Reed' })
    const store = useMessagesStore()
    // The post must be in the list first, because a change to one that is not held is not applied.
    await store.fetch({ id: 1 })
    await change(store)
    expect(store.get(1)).toMatchObject(expected)
  },
)

// The three rows are the ways in which the read after a refusal can end: with a newer post, with a
// refusal of its own, or without an answer.
it.each([
  ['shows the post as others have left it', async () => post(1, { subject: 'Theirs' }), 'Theirs'],
  ['drops a post that has gone', () => Promise.reject(refused), undefined],
  ['keeps a post that it cannot read', () => Promise.reject(new NetworkError('GET')), post(1).subject],
])('after a refusal, %s', async (_, read, subject) => {
  const fetch = vi.fn().mockResolvedValueOnce(post(1)).mockImplementation(read)
  useFakeApi({ message: { fetch, approve: () => Promise.reject(refused) } })
  const store = useMessagesStore()
  await store.fetch({ id: 1 })
  // The caller gets the refusal of the approval itself, also when the read after it fails.
  await expect(store.approve({ id: 1, groupid: 1 })).rejects.toBe(refused)
  expect(store.get(1)?.subject).toBe(subject)
})

// The post is read again after each refusal and has an empty `promises`. That proves the renege
// done, so it resolves, but not the promise, so that one still fails. With `promises` missing,
// neither would count as done.
it('counts a promise as taken back when an earlier try has done it', async () => {
  const fetch = vi.fn().mockResolvedValue(post(1, { promises: [] }))
  useFakeApi({ message: { fetch, update: () => Promise.reject(refused) } })
  await useMessagesStore().renege({ id: 1, userid: 9 })
  await expect(useMessagesStore().promise({ id: 1, userid: 9 })).rejects.toBe(refused)
})

// Pairs each store action with its API method, as the last two differ in spelling.
it.each([
  ['approve', 'approve'],
  ['reject', 'reject'],
  ['delete', 'delete'],
  ['spam', 'spam'],
  ['approveedits', 'approveEdits'],
  ['revertedits', 'revertEdits'],
] as const)('%s takes a post off its queue, but only once the server has agreed', async (action, method) => {
  // The first try fails and must leave the post in place; the second is accepted. The post has an
  // entry for group 1 alone, so no other community keeps it in the list. The two actions on edits
  // pass no group on, and then the post leaves whatever its entries are.
  const act = vi.fn().mockRejectedValueOnce(new Error('Permission denied')).mockResolvedValue({ ret: 0 })
  useFakeApi({ message: { fetchMessages: vi.fn().mockResolvedValue(page(post(1))), [method]: act } })
  const store = useMessagesStore()
  await store.fetchMessages({ collection: 'Pending' })
  await expect(store[action]({ id: 1, groupid: 1 })).rejects.toThrow('Permission denied')
  expect(store.get(1)).toBeDefined()
  await store[action]({ id: 1, groupid: 1 })
  expect(store.get(1)).toBeUndefined()
})

it('does not bring back an approved post with a page that was on its way', async () => {
  const late = held<Page>()
  useFakeApi({
    message: { fetchMessages: () => late.promise, approve: vi.fn().mockResolvedValue({ ret: 0 }) },
  })
  const store = useMessagesStore()
  // The page is asked for before the approval and answered after it, so it still has post 1. That
  // post must stay out of both the returned records and the list, while post 2 comes in.
  const fetching = store.fetchMessages({ collection: 'Pending' })
  await store.approve({ id: 1, groupid: 1 })
  late.answer(page(post(1), post(2)))
  expect(ids((await fetching).records)).toEqual([2])
  expect(ids(store.getAll)).toEqual([2])
})

it('keeps the poster and the warnings of a whole post when its summary arrives', async () => {
  // A number as `fromuser` marks the summary. Its new subject must win, while the poster's record
  // and the `spamreason` that it lacks must survive from the whole post.
  const summary = post(1, { fromuser: 42, subject: 'OFFER: Stool (Ashcombe SB1)' })
  const fetch = vi
    .fn()
    .mockResolvedValueOnce(post(1, { spamreason: 'Looks odd' }))
    .mockResolvedValueOnce(summary)
  useFakeApi({ message: { fetch } })
  const store = useMessagesStore()
  await store.fetch({ id: 1 })
  // Without `force` the post just read would count as fresh, and the summary would not be fetched
  // at all.
  await store.fetch({ id: 1, summary: true, force: true })
  expect(store.get(1)).toMatchObject({
    subject: summary.subject,
    spamreason: 'Looks odd',
    fromuser: { id: 42 },
  })
})

it('asks once for the summary of a post that scrolls by again', async () => {
  const fetch = vi.fn().mockResolvedValue(post(1, { fromuser: 42 }))
  useFakeApi({ message: { fetch } })
  const store = useMessagesStore()
  await store.fetch({ id: 1, summary: true })
  // The second call falls within the ten minutes for which a summary is fresh, so it sends
  // nothing, yet it must still put the new `matchedon` on the held post.
  await store.fetch({ id: 1, summary: true, matchedon: { word: 'chair' } })
  expect(fetch).toHaveBeenCalledOnce()
  expect(store.get(1)?.matchedon?.word).toBe('chair')
})

it('counts the posts being fetched, also when a fetch fails', async () => {
  const late = held<Message>()
  useFakeApi({
    message: { fetch: ({ id }) => (id === 2 ? Promise.reject(new Error('No such post')) : late.promise) },
  })
  const store = useMessagesStore()
  const fetching = store.fetch({ id: 1 })
  await expect(store.fetch({ id: 2 })).rejects.toThrow('No such post')
  // The failed fetch has removed its own entry, which leaves the one for post 1.
  expect(Object.keys(store.fetching)).toHaveLength(1)
  late.answer(post(1))
  await fetching
  // A count that falls to 0 is deleted, so an empty object means that nothing is under way.
  expect(store.fetching).toEqual({})
})

it('shows a held post as the server has it after the change, whichever answer comes last', async () => {
  const heldby = { id: 2, displayname: 'Bashir' }
  const late = held<Message>()
  // The first read hangs until after the hold; later ones return the held post. The late answer
  // has no `heldby`, but its request began earlier, so it must not undo what the newer read has
  // shown.
  const fetch = vi.fn().mockReturnValueOnce(late.promise).mockResolvedValue(post(1, { heldby }))
  useFakeApi({ message: { fetch, hold: vi.fn().mockResolvedValue({ ret: 0 }) } })
  const store = useMessagesStore()
  const fetching = store.fetch({ id: 1 })
  await store.hold({ id: 1 })
  expect(store.get(1)?.heldby).toEqual(heldby)
  late.answer(post(1))
  await fetching
  expect(store.get(1)?.heldby).toEqual(heldby)
})

it('keeps the mails behind posts off the device', async () => {
  let saved!: (state: object) => object
  // The arrival is now because `saved` picks posts with `newest`, which goes by arrival.
  const mailed = post(1, { arrival: new Date().toISOString(), groups: undefined, message: 'From: mel' })
  // The plugin catches the store's `saved` option as the store is created, so it has to be in
  // place before `useMessagesStore` is called.
  useFakeApi({ message: { fetch: vi.fn().mockResolvedValue(mailed) } }).use(({ options }) => {
    saved = options.saved as typeof saved
  })
  const store = useMessagesStore()
  await store.fetch({ id: 1 })
  expect(store.get(1)?.message).toBe('From: mel')
  // Finding the subject shows that the post itself is saved; otherwise an empty list would also
  // pass the check below.
  expect(saved(store.$state)).toMatchObject({ list: { 1: { subject: mailed.subject } } })
  expect(JSON.stringify(saved(store.$state))).not.toContain('From: mel')
})

it('finds a mail to a poster in their chat when its answer is lost', async () => {
  const reply = vi.fn().mockRejectedValue(new OutcomeUnknownError())
  // The text is the subject, a blank line and the body of the reply below, and `userid` is the
  // signed-in user's. By these the lost mail can be recognised in the chat.
  const sent = { id: 2, type: 'ModMail', userid: 1, message: 'Your sofa\n\nWhere is it?', secondsago: 1 }
  const openChat = vi.fn().mockResolvedValue(7)
  useFakeApi({
    message: { reply, fetch: vi.fn().mockResolvedValue({}) },
    chat: { openChat, fetch: async () => ({ chatmessages: [sent] }) as never },
  })
  useAuthStore().user = { id: 1 } as Me
  const store = useMessagesStore()
  // Put in the list directly, because `reply` takes the poster's id from the held post; without
  // one it has no chat to search.
  store.list[1] = {
    id: 1,
    type: 'Offer',
    subject: 'Sofa',
    arrival: '',
    fromuser: { id: 5, displayname: 'Ann' },
  }
  await store.reply({ id: 1, groupid: 3, subject: 'Your sofa', body: 'Where is it?' })
  // The reply resolves although its request failed, and the mail is not sent a second time.
  expect(reply).toHaveBeenCalledOnce()
  expect(openChat).toHaveBeenCalledWith({ userid: 5, groupid: 3, chattype: 'User2Mod' })
})
