import { createPinia, getActivePinia, getStores } from 'pinia'
import { markRaw } from 'vue'
import type { Api } from '@/api'
import { RequestCounter } from './helpers/RequestCounter'

declare module 'pinia' {
  interface PiniaCustomProperties {
    $api: Api
  }
}

let settle: () => void

/** Settles once the saved state is back. Routes, requests and the layouts' first steps wait for it. */
export const restored = new Promise<void>((resolve) => (settle = resolve))

/** Only the persistence plugin calls this. */
export const settleRestored = () => settle()

export function createStore(api: Api) {
  const pinia = createPinia()
  pinia.use(() => ({ $api: markRaw(api) }))
  return pinia
}

// These stores belong to the device, or clear their personal data themselves.
const DEVICE_STORES = ['auth', 'misc', 'mobileapp']

/** Advances when the person changes, so that queued requests are not sent for the next person. */
export const storeResets = new RequestCounter()

/**
 * Forgets what the stores hold of a person, so that the next one to sign in here doesn't see it. What a visitor has
 * written since a time, while the person's sign-in had expired, stays in the stores that can tell (`writtenSince`).
 */
export function resetStores(visitingSince?: number | null) {
  storeResets.next()
  for (const store of getStores(getActivePinia()!)) {
    if (DEVICE_STORES.includes(store.$id)) continue
    const { writtenSince } = store as { writtenSince?: (time: number) => object }
    const written = visitingSince && writtenSince?.(visitingSince)
    store.$reset()
    if (written) store.$patch(written)
  }
}
