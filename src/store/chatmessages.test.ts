/*
 * Checks how pages, moderators' decisions and sent texts come together in the chat message store,
 * with four mocked chat calls. Before each test the mocks are emptied and person 5 is signed in,
 * who then appears as sender and as holder. Two tests hold a page back with `later` and let it
 * arrive after a decision, which it must not undo.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { ChatMessage } from '@/records/chat'
import type { Me } from '@/records/user'
import { useAuthStore } from './auth'
import { useChatMessagesStore } from './chatmessages'
import { later, useFakeApi } from '@/testing/stores'

/**
 * The id also gives the second of the date, so message 3 is from 09:00:03 and ids up to 59 sort
 * alike by id and by time.
 */
const message = (id: number, more: Partial<ChatMessage> = {}): ChatMessage => ({
  id,
  chatid: 1,
  userid: 9,
  type: 'Default',
  message: `Text ${id}`,
  date: `2024-03-04T09:00:${String(id).padStart(2, '0')}Z`,
  ...more,
})

/**
 * `last` becomes the context for the next page; the ids follow newest first, as in `page(3, 4,
 * 3)`.
 */
const page = (last: number, ...ids: number[]) => ({
  chatmessages: ids.map((id) => message(id)),
  users: { 9: { id: 9, displayname: 'Priya' } },
  context: { last },
})

const fetch = vi.fn()
const send = vi.fn()
const approve = vi.fn()
const hold = vi.fn()

beforeEach(() => {
  vi.resetAllMocks()
  useFakeApi({ chat: { fetch, send, approve, hold } })
  useAuthStore().user = { id: 5, displayname: 'Mo' } as Me
})

const idsOf = (chatid: number | null) =>
  useChatMessagesStore()
    .getMessages(chatid)
    .map(({ id }) => id)

it('holds the pages of a chat oldest first, with their authors', async () => {
  const store = useChatMessagesStore()
  fetch.mockResolvedValueOnce(page(3, 4, 3)).mockResolvedValueOnce(page(1, 2, 1))
  const { context } = await store.fetch({ chatid: 1 })
  await store.fetch({ chatid: 1, context })
  expect(fetch).toHaveBeenLastCalledWith(1, { context: { last: 3 } })
  expect(idsOf(1)).toEqual([1, 2, 3, 4])
  expect(store.getUsers(1)).toHaveLength(1)
})

it('takes an approved message off the queue for good, also when a page that holds it comes late', async () => {
  const store = useChatMessagesStore()
  const [answer, arrive] = later<ReturnType<typeof page>>()
  fetch.mockResolvedValueOnce(page(1, 2, 1)).mockReturnValueOnce(answer)
  await store.fetch({ chatid: null })
  // Requested before the approval but answered after it, so the page still lists message 2.
  const late = store.fetch({ chatid: null })
  await store.approve({ id: 2, chatid: null })
  arrive(page(1, 2, 1))
  await late
  expect(idsOf(null)).toEqual([1])
  // The queue is cached under the key `null`, apart from the chat that its messages belong to.
  expect(idsOf(1)).toEqual([])
})

it('shows who holds a message, also after a page that comes late', async () => {
  const store = useChatMessagesStore()
  const [answer, arrive] = later<ReturnType<typeof page>>()
  fetch.mockResolvedValueOnce(page(1, 2, 1)).mockReturnValueOnce(answer)
  await store.fetch({ chatid: null })
  const late = store.fetch({ chatid: null })
  await store.hold({ id: 2, chatid: null })
  arrive(page(1, 2, 1))
  await late
  expect([1, 2].map((id) => store.getReviewItem(id)?.held?.id)).toEqual([undefined, 5])
})

it('leaves a message in the queue when the server refuses to approve it', async () => {
  const store = useChatMessagesStore()
  fetch.mockResolvedValue(page(1, 1))
  await store.fetch({ chatid: null })
  approve.mockRejectedValue(new Error('Permission denied'))
  await expect(store.approve({ id: 1, chatid: null })).rejects.toThrow('Permission denied')
  expect(idsOf(null)).toEqual([1])
})

it('shows a message that was sent even if the chat cannot be read again', async () => {
  const store = useChatMessagesStore()
  fetch.mockRejectedValueOnce(new Error('Offline'))
  send.mockResolvedValueOnce({ id: 7 })
  expect(await store.send({ roomid: 1, message: 'Hello' })).toBe(7)
  expect(store.getMessages(1)).toMatchObject([{ id: 7, userid: 5, message: 'Hello' }])
  // The next one joins it at once, and comes last although this device's clock is slow.
  vi.useFakeTimers({ now: 0 })
  fetch.mockRejectedValueOnce(new Error('Offline'))
  send.mockResolvedValueOnce({ id: 8 })
  await store.send({ roomid: 1, message: 'Are you there?' })
  expect(store.getMessages(1)).toMatchObject([{ id: 7, sameasnext: true }, { id: 8 }])
  vi.useRealTimers()
  send.mockRejectedValueOnce(new Error('You are banned'))
  await expect(store.send({ roomid: 1, message: 'Hello' })).rejects.toThrow('You are banned')
})

it('reads the queue again, and tells what colleagues have decided', async () => {
  const store = useChatMessagesStore()
  fetch.mockResolvedValueOnce(page(1, 3, 2, 1))
  await store.fetchQueue({})
  // The server's pages are shorter than was asked for.
  fetch.mockResolvedValueOnce(page(4, 4)).mockResolvedValueOnce(page(2, 2)).mockResolvedValueOnce(page(2))
  // Page 4 reaches none of the cached messages, so reading goes on. Page 2 finds 2, but 1 is older
  // still; the empty page ends it, with 1 and 3 not found.
  const decided = await store.refetchQueue()
  expect(decided.map(({ id }) => id)).toEqual([1, 3])
  // `refetchQueue` just reports the decided messages: 1 and 3 stay cached until somebody drops
  // them.
  expect(idsOf(null)).toEqual([1, 2, 3, 4])
})
