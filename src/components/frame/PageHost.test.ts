/*
 * Mounts PageHost with a real router whose two routes share one component, and tells pages apart
 * by the identity of their input. The same element means that a page was kept, another one that it
 * was built anew.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { createRouter, createWebHistory } from 'vue-router'
import { useFakeApi } from '@/testing/stores'
import PageHost from './PageHost.vue'

enableAutoUnmount(afterEach)

/** Opens a page that has a text field. */
async function setUp() {
  const component = { render: () => h('input') }
  const router = createRouter({
    history: createWebHistory(),
    routes: [
      { name: 'list', path: '/list/:id?', component },
      { name: 'other', path: '/other', component },
    ],
  })
  const place = document.body.appendChild(document.createElement('main'))
  await router.push('/list')
  mount(PageHost, { props: { place }, global: { plugins: [useFakeApi({}), router] } })
  await flushPromises()
  // `field` searches again at each call, so it finds the input that is in place at that moment.
  return { router, field: () => place.querySelector('input')! }
}

it('goes back to a page as it was left, although a link has opened it anew since', async () => {
  const { router, field } = await setUp()
  const first = field()
  await router.push('/other')
  await router.push('/list')
  expect(field()).not.toBe(first)
  router.back()
  // `router.back()` returns no promise, so the route is polled before the next step back.
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/other'))
  router.back()
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/list'))
  await flushPromises()
  // The history is list, other, list. Two steps back reach its first entry, which must bring its
  // own element and not that of the later visit.
  expect(field()).toBe(first)
})

it('keeps a page with something unsaved on show when its address is corrected', async () => {
  const { router, field } = await setUp()
  const first = field()
  first.dataset.unsaved = ''
  await router.replace('/list/5')
  await flushPromises()
  expect(field()).toBe(first)
})
