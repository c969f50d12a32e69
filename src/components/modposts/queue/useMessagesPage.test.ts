import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import type { MyGroup } from '@/records/group'
import type { Message } from '@/records/message'
import { useAuthStore } from '@/store/auth'
import { useMessagesStore } from '@/store/messages'
import { later, useFakeApi } from '@/testing/stores'
import { useKeepMounted } from '@/composables/useKeepMounted'
import { useMessagesPage, type MessagesPage } from './useMessagesPage'

enableAutoUnmount(afterEach)

/** A later id is a newer post. */
const post = (id: number, groupid = 1) =>
  ({
    id,
    groups: [{ groupid, collection: 'Pending', arrival: new Date(id * 1000).toISOString() }],
  }) as Message

const page = (context: number, ...messages: Message[]) => ({
  ...{ ret: 0, status: 'Success', messages },
  context: { after: context },
})

const fetchMessages = vi.fn()
const groupid = ref<number | null>(null)
const isWriting = ref(false)
let queue: MessagesPage

const ids = () => queue.list.value.map(({ id }) => id)

async function count(pending: number) {
  useAuthStore().keepParts({ work: { pending } })
  await flushPromises()
}

beforeEach(async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  fetchMessages.mockReset()
  groupid.value = null
  isWriting.value = false
  const session = { fetch: () => Promise.resolve({ ret: 0, status: 'Success' }) }
  const pinia = useFakeApi({ message: { fetchMessages }, session })
  const auth = useAuthStore()
  auth.setUser({ id: 1, displayname: 'Morwenna Ash' })
  auth.keepParts({
    groups: [1, 2].map((id) => ({ id, role: 'Owner' }) as MyGroup),
    work: { pending: 4 },
  })

  const Card = defineComponent(() => {
    useKeepMounted(isWriting)
    return () => null
  })
  const Page = defineComponent(() => {
    queue = useMessagesPage({ collection: 'Pending', groupid, work: ['pending'] })
    return () => h(Card)
  })
  mount(Page, { global: { plugins: [pinia] } })
  fetchMessages.mockResolvedValueOnce(page(40, post(50), post(40)))
  expect(await queue.loadMore()).toBe(true)
})

it('shows what is new on top, and goes on where the list had ended', async () => {
  fetchMessages.mockResolvedValueOnce(page(50, post(60), post(50)))
  await count(5)
  expect(ids()).toEqual([60, 50, 40])

  fetchMessages.mockResolvedValueOnce(page(30, post(30)))
  await queue.loadMore()
  expect(fetchMessages.mock.lastCall![0]).toMatchObject({ context: { after: 40 } })
  expect(ids()).toEqual([60, 50, 40, 30])
})

it('ends at an empty page, not at one that holds nothing new', async () => {
  fetchMessages.mockResolvedValueOnce(page(35, post(40))).mockResolvedValueOnce(page(35))
  expect(await queue.loadMore()).toBe(true)
  expect(queue.ended.value).toBe(false)
  expect(await queue.loadMore()).toBe(false)
  expect(queue.ended.value).toBe(true)
})

it('begins anew when it is empty although the count says that something waits', async () => {
  const loader = queue.listKey.value
  for (const id of [50, 40]) useMessagesStore().removeFromCache({ id })
  await nextTick()
  expect(queue.listKey.value).toBe(loader + 1)
  fetchMessages.mockResolvedValueOnce(page(60, post(60)))
  await queue.loadMore()
  expect(fetchMessages.mock.lastCall![0]).toMatchObject({ context: null })
  expect(ids()).toEqual([60])
})

it('drops what arrives late for another community', async () => {
  const [late, answer] = later<ReturnType<typeof page>>()
  fetchMessages.mockReturnValueOnce(late)
  const loading = queue.loadMore()
  groupid.value = 2
  await nextTick()
  answer(page(30, post(30, 2)))
  await loading
  expect(ids()).toEqual([])
})

it.each([
  ['begins anew', false, []],
  ['leaves somebody who writes in peace', true, [50, 40]],
])('%s when others have worked while the phone was away', async (_, writing, expected) => {
  isWriting.value = writing
  const visibility = vi.spyOn(document, 'visibilityState', 'get')
  for (const [state, waiting] of [
    ['hidden', 4],
    ['visible', 2],
  ] as const) {
    await count(waiting)
    visibility.mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
    await flushPromises()
  }
  expect(ids()).toEqual(expected)
})
