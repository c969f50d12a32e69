import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, vi } from 'vitest'
import type { Component } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { provideApi, type Api } from '@/api'
import type { MyGroup } from '@/records/group'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from './stores'

enableAutoUnmount(afterEach)

/** Waits for answers, and for dialogs whose code is loaded when they open. */
export async function settle() {
  await flushPromises()
  await vi.dynamicImportSettled()
  await flushPromises()
}

/** What the fake server fails with. The app's own handler would show it. */
export const lost = new Error('The connection broke')

function errorHandler(error: unknown) {
  if (error !== lost) throw error
}

/** A screen part before a moderator of Ashcombe, over server clients that a test writes itself. */
export function showModerator(
  part: Component,
  props: object,
  clients: Parameters<typeof useFakeApi>[0] = {},
) {
  const pinia = useFakeApi(clients)
  const auth = useAuthStore()
  auth.setUser({ id: 1, displayname: 'Morwenna Ash', systemrole: 'Moderator' })
  auth.keepParts({
    groups: [{ id: 1, nameshort: 'Ashcombe', namedisplay: 'Ashcombe Trovana', role: 'Owner' } as MyGroup],
  })
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:all(.*)*', component: {} }],
  })
  // Dialogs draw their content once they have faded in.
  const stubs = { transition: false }
  const api = { install: (app: Parameters<typeof provideApi>[0]) => void provideApi(app, clients as Api) }
  return mount(part, {
    props,
    global: { plugins: [pinia, router, api], config: { errorHandler }, stubs },
    attachTo: document.body,
  })
}

/** Presses a button by what is written on it, in the part or in a dialog. */
export async function press(label: string) {
  const button = [...document.querySelectorAll('button')].find((one) => one.textContent?.trim() === label)
  if (!button) throw new Error(`There is no button "${label}"`)
  button.click()
  await settle()
}
