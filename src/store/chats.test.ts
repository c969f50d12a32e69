/*
 * Runs the chats store against a faked chat API and a faked clock. Each test queues what the three
 * shared mocks will answer, calls the store's actions, and then looks at the list, the counts or
 * the arguments that the mocks received. Where the order of answers matters, `later` gives a
 * promise and the function that answers it, so a test can read or hide a chat while a request is
 * still pending.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { APIError } from '@/api/errors'
import type { ChatRoom } from '@/records/chat'
import type { MyGroup } from '@/records/group'
import type { Me } from '@/records/user'
import { useAuthStore } from './auth'
import { savedChats, useChatsStore } from './chats'
import { useMiscStore } from './misc'
import { usePopupChatsStore } from './popupchats'
import { later, useFakeApi } from '@/testing/stores'

/**
 * Sets no `lastdate`, so chats made without one tie on time and `byDate` puts the higher id first.
 * The default listing of chats 1 and 2 is therefore expected as [2, 1].
 */
const chat = (id: number, more: Partial<ChatRoom> = {}): ChatRoom => ({
  id,
  chattype: 'User2User',
  name: `Chat ${id}`,
  unseen: 0,
  ...more,
})

const listChats = vi.fn()
const unseenCount = vi.fn()
const fetchChat = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  // Also discards answers queued with the Once variants that a test didn't use up. It has to run
  // before the defaults below are set, or it would wipe them too.
  vi.resetAllMocks()
  listChats.mockResolvedValue([chat(1), chat(2)])
  unseenCount.mockResolvedValue(3)
  const done = vi.fn().mockResolvedValue({ ret: 0 })
  useFakeApi({ chat: { listChats, unseenCount, fetchChat, markSeen: done, hideChat: done } })
  useAuthStore().user = { id: 5 } as Me
})

afterEach(() => vi.useRealTimers())

const ids = () => useChatsStore().getAll.map(({ id }) => id)

it('keeps asking after a failure, and only once however often it is started', async () => {
  const store = useChatsStore()
  unseenCount.mockRejectedValueOnce(new Error('Offline'))
  await Promise.all([store.fetchLatestChats(), store.fetchLatestChats()])
  expect(unseenCount).toHaveBeenCalledTimes(1)
  // The async variant lets promises settle between timers, which a round needs because it awaits
  // the count before it asks for chats.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(unseenCount).toHaveBeenCalledTimes(2)
  expect(ids()).toEqual([2, 1])
  expect(store.unseenCount).toBe(3)

  // The development tools wrap the store for each call.
  await new Proxy(store, {}).fetchLatestChats()
  await vi.advanceTimersByTimeAsync(60_000)
  // Two calls so far, one at once for the new start and one after each of two pauses make 5. A
  // second loop beside the first would make more.
  expect(unseenCount).toHaveBeenCalledTimes(5)
})

it('keeps asking though an answer never comes', async () => {
  listChats.mockReturnValueOnce(new Promise(() => {}))
  void useChatsStore().fetchLatestChats()
  // While the first listing hangs, `unlistedCount` stays 0 although 3 messages are counted, so a
  // later round still sees a difference and lists again.
  await vi.advanceTimersByTimeAsync(100_000)
  expect(ids()).toEqual([2, 1])
})

it('lists chats again only when the unread count has changed, and then only the latest', async () => {
  const store = useChatsStore()
  const old = chat(1, { unseen: 2, lastdate: '2024-02-20T09:00:00Z' })
  listChats.mockResolvedValue([]).mockResolvedValueOnce([old, chat(2, { lastdate: '2024-03-05T09:00:00Z' })])
  // Nothing is counted yet, so the two unread messages of chat 1 make `unlistedCount` 0 - 2 = -2.
  // The first round counts 3, finds 3 - 2 = 1 and lists; later rounds compare with that 1.
  await store.listChats({})
  await store.fetchLatestChats()
  listChats.mockClear()
  await vi.advanceTimersByTimeAsync(120_000)
  expect(listChats).not.toHaveBeenCalled()

  // Messages that were read here are no news.
  unseenCount.mockResolvedValue(1)
  // Reading chat 1 takes 2 off both the total and what is unread in the list. The difference is
  // now 1 - 0, still 1, so no listing follows.
  await store.markSeen({ id: 1 })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(listChats).not.toHaveBeenCalled()

  // Now 2 - 0 differs from 1. The chat that arrives holds one unread message, which makes it 2 - 1
  // = 1 again, so the second round within this minute lists nothing.
  unseenCount.mockResolvedValue(2)
  listChats.mockResolvedValue([chat(3, { unseen: 1, lastdate: '2024-03-06T09:00:00Z' })])
  await vi.advanceTimersByTimeAsync(60_000)
  // The last known message is from 5 March, 09:00 UTC. Twelve hours earlier is 4 March, 21:00,
  // hence the day in `age`.
  expect(listChats.mock.calls).toEqual([[{ chattypes: ['User2User', 'User2Mod'], age: '4 March 2024' }]])
  expect(ids()).toEqual([3, 2, 1])
})

it('asks anew for the console while the answer for the member site is on its way', async () => {
  const store = useChatsStore()
  void store.fetchLatestChats()
  useMiscStore().set({ key: 'tendrix', value: true })
  await store.fetchLatestChats()
  const forConsole = ['User2Mod', 'Mod2Mod']
  expect(unseenCount.mock.calls).toEqual([[['User2User', 'User2Mod']], [forConsole]])
  expect(listChats.mock.lastCall![0].chattypes).toEqual(forConsole)
  await vi.advanceTimersByTimeAsync(30_000)
  // One call more, not two: the loop that began for the member site must not go on beside the new
  // one.
  expect(unseenCount).toHaveBeenCalledTimes(3)
})

it('shows the chats of the console though those of the member site come later', async () => {
  const store = useChatsStore()
  const [late, answer] = later<ChatRoom[]>()
  listChats.mockReturnValueOnce(late).mockResolvedValueOnce([chat(7)])
  const first = store.fetchLatestChats()
  useMiscStore().set({ key: 'tendrix', value: true })
  await store.fetchLatestChats()
  // `listLatest` adds to the list without dropping others, so if this late answer were applied,
  // the result would be [7, 1].
  answer([chat(1)])
  await first
  expect(ids()).toEqual([7])
})

// Both queries set `isExtended`, but only a search fills `found`.
it.each([
  [{ search: 'sofa', summary: true }, [8, 7]],
  [{ age: '11 September 2009' }, []],
])('keeps what %o brought through a refresh, and takes in new chats', async (query, found) => {
  const store = useChatsStore()
  listChats.mockResolvedValueOnce([chat(8), chat(7)])
  await store.listChats(query)
  listChats.mockResolvedValue([chat(1), chat(7, { unseen: 2 })])
  // Chat 8 is missing from this listing and stays only because `isExtended` is set. The plain
  // listing further down clears that and drops it.
  await store.refreshChats()
  expect(ids()).toEqual([8, 7, 1])
  expect(store.found).toEqual(found)
  expect(store.get('7')?.unseen).toBe(2)

  await store.listChats({})
  expect(ids()).toEqual([7, 1])
})

it('keeps the chats on the screen when a listing leaves them out, and drops the others', async () => {
  const store = useChatsStore()
  listChats.mockResolvedValueOnce([chat(1), chat(2), chat(3)])
  await store.refreshChats()
  // Chats 2 and 3 are open, one on the page and one in a pop-up, so `dropOthers` spares them. Chat
  // 1 is neither open nor newer than the refresh.
  store.setCurrentChat({ chatid: 2 })
  usePopupChatsStore().popup({ id: 3 })
  listChats.mockResolvedValue([])
  await store.refreshChats()
  expect(ids()).toEqual([3, 2])
})

it('drops a hidden chat at once, though it was open beside the page', async () => {
  const store = useChatsStore()
  await store.refreshChats()
  usePopupChatsStore().popup({ id: 1 })
  // Being open protects a chat from a listing that leaves it out, but not from `drop`, which
  // closes the pop-up as well.
  await store.hide({ id: 1 })
  expect(ids()).toEqual([2])
  expect(usePopupChatsStore().list).toEqual({})
})

it('keeps a newly opened chat and a read mark when an older listing arrives', async () => {
  const store = useChatsStore()
  const unread = [chat(1, { unseen: 2 })]
  listChats.mockResolvedValueOnce(unread)
  await store.fetchLatestChats()
  const [[list, answerList], [count, answerCount]] = [later<ChatRoom[]>(), later<number>()]
  listChats.mockReturnValueOnce(list)
  unseenCount.mockReturnValueOnce(count)
  const late = store.fetchLatestChats()

  fetchChat.mockResolvedValueOnce(chat(8))
  await store.fetch({ id: 8 })
  unseenCount.mockResolvedValueOnce(1)
  // Cancels the pending count and lowers 3 by the 2 messages read; the new count says 1 too. The 3
  // that is answered below was asked for earlier and must not replace it.
  await store.markSeen({ id: 1 })
  answerList(unread)
  answerCount(3)
  await late
  expect(ids()).toEqual([8, 1])
  expect(store.get(1)?.unseen).toBe(0)
  expect(store.unseenCount).toBe(1)
})

it("saves one's own chats, and those of one's groups, but not what a moderator reads of others", async () => {
  const group = (id: number) => ({ id, namedisplay: `Group ${id}` })
  useAuthStore().groups = [{ id: 1, role: 'Owner' } as MyGroup, { id: 2, role: 'Member' } as MyGroup]
  listChats.mockResolvedValue([
    chat(1, { user1: 5, user2: 9 }),
    chat(2, { user1: 8, user2: 9 }),
    chat(3, { chattype: 'User2Mod', user1: 9, user2: null, group: group(1) }),
    chat(4, { chattype: 'User2Mod', user1: 9, group: group(2) }),
  ])
  const store = useChatsStore()
  await store.refreshChats()
  // User 5 is in chat 1 and owns the group of chat 3. Plain membership of group 2 isn't enough for
  // chat 4.
  expect(Object.keys(savedChats(store.list))).toEqual(['1', '3'])
})

it('finds nothing for a chat that belongs to others', async () => {
  const store = useChatsStore()
  // The refusal is in `ret`, although the HTTP status is 200. `fetch` throws errors that are no
  // refusal, which would fail this test.
  fetchChat.mockRejectedValue(
    new APIError({ path: '', method: 'GET' }, { status: 200, data: { ret: 2 } }, 'Refused'),
  )
  await store.fetch({ id: 9 })
  expect(store.get(9)).toBeUndefined()
})

it('keeps a chat read, and another hidden, though their own fetches were on their way', async () => {
  const store = useChatsStore()
  await store.refreshChats()
  const [[first, answerFirst], [second, answerSecond]] = [later<ChatRoom>(), later<ChatRoom>()]
  fetchChat.mockReturnValueOnce(first).mockReturnValueOnce(second)
  const late = Promise.all([store.fetch({ id: 1 }), store.fetch({ id: 2 })])
  await store.markSeen({ id: 1 })
  await store.hide({ id: 2 })
  answerFirst(chat(1, { unseen: 2 }))
  answerSecond(chat(2))
  await late
  // An array given to `toMatchObject` must also match in length, so this shows that chat 2 hasn't
  // come back.
  expect(store.getAll).toMatchObject([{ id: 1, unseen: 0 }])
})

it('puts the latest chat first and those without messages last', async () => {
  const [monday, friday] = ['2024-03-04T09:00:00Z', '2024-03-08T09:00:00Z']
  listChats.mockResolvedValue([chat(1), chat(2, { lastdate: monday }), chat(3, { lastdate: friday })])
  await useChatsStore().refreshChats()
  expect(ids()).toEqual([3, 2, 1])
})

it('lowers the count of unread messages as soon as a chat is read, and then asks for it', async () => {
  const store = useChatsStore()
  listChats.mockResolvedValue([chat(1, { unseen: 2 })])
  await store.fetchLatestChats()
  // Holding the new count back leaves time to see the lowered one, 3 - 2 = 1.
  const [count, answerCount] = later<number>()
  unseenCount.mockReturnValueOnce(count)
  await store.markSeen({ id: 1 })
  expect(store.get(1)?.unseen).toBe(0)
  expect(store.unseenCount).toBe(1)
  // A message that was read had come after the last count.
  answerCount(2)
  // `markSeen` doesn't wait for the count it asks for, so the test has to.
  await vi.waitFor(() => expect(store.unseenCount).toBe(2))
})
