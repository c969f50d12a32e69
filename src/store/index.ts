import { createPinia, getActivePinia, getStores } from 'pinia'
import { markRaw } from 'vue'
import type { Api } from '@/api'

declare module 'pinia' {
  interface PiniaCustomProperties {
    $api: Api
  }
}

let settle: () => void

/** Settles once the saved state is back. Routes, requests and the layouts' first steps wait for it. */
export const restored = new Promise<void>((resolve) => (settle = resolve))

/** For the persistence alone. */
export const settleRestored = () => settle()

export function createStore(api: Api) {
  const pinia = createPinia()
  pinia.use(() => ({ $api: markRaw(api) }))
  return pinia
}

// These belong to the device, or know themselves what does.
const OF_THE_DEVICE = ['auth', 'misc', 'mobileapp', 'uniqueid']

/** Forgets what the stores hold of a person, so that the next one to sign in here doesn't see it. */
export function resetStores() {
  for (const store of getStores(getActivePinia()!)) {
    if (!OF_THE_DEVICE.includes(store.$id)) store.$reset()
  }
}
