/*
 * Mounts a page on a memory router and checks how its address, the community it shows and the
 * remembered one follow each other. `open` fills the stores, goes to the path and mounts the page,
 * in that order, because the composable looks at all of them during setup. The tests then read the
 * result from `groupid`, the store and the router's path.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { useAuthStore } from '@/store/auth'
import { useGroupStore } from '@/store/group'
import { useFakeApi } from '@/testing/stores'
import { useGroupRoute } from './useGroupRoute'

const PAGE = 'tendrix/messages/pending'

async function open(path: string, remembered?: number) {
  const pinia = useFakeApi({})
  // One's own communities are 2 and 3, so 4 serves as one that somebody has left or only visits.
  Object.assign(useAuthStore(), { user: { id: 1 }, groups: [{ id: 2 }, { id: 3 }] })
  if (remembered) useGroupStore().remember({ id: PAGE, val: remembered })
  let page!: ReturnType<typeof useGroupRoute>
  const component = {
    setup() {
      page = useGroupRoute(PAGE)
      return () => null
    },
  }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: `/${PAGE}/:id?`, component }],
  })
  await router.push(path)
  mount(RouterView, { global: { plugins: [pinia, router] } })
  await flushPromises()
  return { page, path: () => router.currentRoute.value.path }
}

it.each([
  ['the community of a link, whatever was chosen before', `/${PAGE}/2`, 3, 2],
  ['the community chosen last', `/${PAGE}`, 3, 3],
  ['all communities where none was ever chosen', `/${PAGE}`, undefined, null],
  ['all communities where one has left the last', `/${PAGE}`, 4, null],
])('opens on %s', async (_, path, remembered, groupid) => {
  const { page } = await open(path, remembered)
  expect(page.groupid.value).toBe(groupid)
})

it("doesn't remember a community that somebody only looks at", async () => {
  // The link's 4 wins over the remembered 3, but `myGroup` doesn't find it, so the store keeps 3.
  const { page } = await open(`/${PAGE}/4`, 3)
  expect(page.groupid.value).toBe(4)
  expect(useGroupStore().remembered(PAGE)).toBe(3)
})

it('remembers a community, and all of them too', async () => {
  const { page, path } = await open(`/${PAGE}`)
  page.groupid.value = 2
  await flushPromises()
  expect(path()).toBe(`/${PAGE}/2`)
  expect(useGroupStore().remembered(PAGE)).toBe(2)
  // Choosing all must also forget 2, or the page would go straight back to it from the address
  // without a number.
  page.groupid.value = null
  await flushPromises()
  expect(path()).toBe(`/${PAGE}`)
  expect(useGroupStore().remembered(PAGE)).toBeUndefined()
})
