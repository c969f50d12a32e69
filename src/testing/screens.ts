import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, vi } from 'vitest'
import type { Component } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { provideApi, type Api } from '@/api'
import DialogHost from '@/components/widgets/dialog/DialogHost.vue'
import { forgetDialogs, isDialogOpen, mountedDialogs } from '@/composables/dialogs'
import type { MyGroup } from '@/records/group'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from './stores'

enableAutoUnmount(afterEach)
afterEach(forgetDialogs)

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

/** Mounts a component for a moderator of Ashcombe, with fake server clients. */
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
  const global = { plugins: [pinia, router, api], config: { errorHandler }, stubs }
  mount(DialogHost, { global, attachTo: document.body })
  return mount(part, { props, global, attachTo: document.body })
}

/** Presses a button by what is written on it: in the topmost open dialog, or else in the part. */
export async function press(label: string) {
  const within = isDialogOpen.value ? [...document.querySelectorAll('.modal')].at(-1)! : document
  const button = [...within.querySelectorAll('button')].find((one) => one.textContent?.trim() === label)
  if (!button) throw new Error(`There is no button "${label}"`)
  button.click()
  await settle()
  // Tests don't wait for a closed dialog to fade.
  for (const one of mountedDialogs.keys()) if (!one.visible.value && !one.busy.value) one.remove()
  await flushPromises()
}
