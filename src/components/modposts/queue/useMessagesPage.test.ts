import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import type { MyGroup } from '@/records/group'
import type { Message } from '@/records/message'
import { useAuthStore } from '@/store/auth'
import { useMessagesStore } from '@/store/messages'
import { useFakeApi } from '@/testing/stores'
import { useKeepMounted } from '@/composables/useKeepMounted'
import { useMessagesPage } from './useMessagesPage'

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
let queue: ReturnType<typeof useMessagesPage>

const ids = () => queue.records.map(({ id }) => id)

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
  await queue.loadMore()
})

it('drops a post that has moved to a community of others, and takes in none that another screen fetched', () => {
  useMessagesStore().keepPresent([post(50, 9), post(60)], 0)
  expect(ids()).toEqual([40])
})

it.each([
  ['begins anew', false, []],
  ['leaves somebody who writes in peace', true, [50, 40]],
])('%s when colleagues have worked while the app was hidden', async (_, writing, expected) => {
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
