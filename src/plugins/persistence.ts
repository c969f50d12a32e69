import type { Pinia, StateTree, Store } from 'pinia'
import { toRaw } from 'vue'
import type { Router } from 'vue-router'
import { forgetVisited } from '@/composables/forgetVisited'
import { restored, settleRestored } from '@/store'
import { useAuthStore } from '@/store/auth'
import { useComposeStore } from '@/store/compose'
import { useReplyStore } from '@/store/reply'
import type { Saved } from './database'
import { savedOwner } from './savedOwner'
import { functional, FUNCTIONAL_PARTS, openStorage } from './storage'

declare module 'pinia' {
  // eslint-disable-next-line @typescript-eslint/no-unused-vars
  export interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /** What of the state survives a restart; without it, all does. What is left out starts anew. */
    saved?: (state: S) => Partial<S>
  }
}

const TICK = 'misc/setTime'
// Serialising the state would make scrolling stutter, so saving waits for a pause in the changes.
const QUIET = 1000
const TIMEOUT_MS = 10_000

interface Held {
  store: Store
  saved: (state: StateTree) => Partial<StateTree>
}

/** Records of other people can hold a link that signs in as them, wherever in a store they stand. */
function textOf(state: object): string {
  const text = JSON.stringify(state)
  // Looking at each field takes long, and hardly ever finds one.
  if (!text.includes('"loginlink"')) return text
  return JSON.stringify(state, (name, value) => (name === 'loginlink' ? undefined : value))
}

/** Restores the stores at the start, and saves them on the device after each change. */
export function persistStores(pinia: Pinia, router: Router) {
  router.beforeEach(() => restored as Promise<void>)
  const storage = openStorage()
  if (!storage) return settleRestored()
  const { read, write } = storage

  const stores = new Map<string, Held>()
  const changed = new Set<string>()
  let texts: Saved = {}
  let owner: number | undefined
  let ready = false
  let givenUp = false
  let writing = false
  let timer: ReturnType<typeof setTimeout> | undefined

  function lay(store: Store) {
    const text = texts[store.$id]
    if (!text) return
    try {
      store.$patch(JSON.parse(text))
    } catch (error) {
      console.log('Saved state unreadable', store.$id, error)
    }
  }

  pinia.use(({ store, options }) => {
    stores.set(store.$id, { store, saved: options.saved ?? ((state) => state) })
    if (ready) lay(store)
    store.$onAction(({ name, after, onError }) => {
      after(() => noteChange(store.$id, name))
      onError(() => noteChange(store.$id, name))
    }, true)
  })

  function noteChange(id: string, action: string) {
    if (!ready || `${id}/${action}` === TICK) return
    if (id === 'auth') forgetOthers()
    changed.add(id)
    schedule()
  }

  /** Drops the saved state when the signed-in person changes. */
  function forgetOthers() {
    const { ownerId } = useAuthStore(pinia)
    if (ownerId === owner) return
    owner = ownerId
    texts = {}
    savedOwner.set(owner)
    // A sign-out is worth another try, and is small enough to fit.
    if (!owner) givenUp = false
  }

  /** Applies a sign-out from another tab or an earlier run, without broadcasting it again. */
  function dropOwner() {
    owner = undefined
    // A store that is first used here still finds its text.
    useAuthStore(pinia).setUser(null)
    texts = {}
    forgetVisited(router)
  }

  savedOwner.onSignOutElsewhere((id) => id === owner && dropOwner())

  function schedule() {
    if (writing || givenUp || !changed.size) return
    const urgent = [...changed].some((id) => FUNCTIONAL_PARTS.includes(id))
    clearTimeout(timer)
    timer = setTimeout(save, urgent ? 0 : QUIET)
  }

  // A phone may end an app that is in the background.
  document.addEventListener('visibilitychange', () => {
    if (document.hidden && changed.size && !givenUp && !writing) void save()
  })

  /** The state as it is now, worked out again only for the stores that have changed. */
  function snapshot(): Saved {
    for (const [id, { store, saved }] of stores) {
      if ((texts[id] && !changed.has(id)) || (!owner && id !== 'auth')) continue
      try {
        texts[id] = textOf(saved(toRaw(store.$state)))
      } catch (error) {
        console.log('Store not saved', id, error)
        delete texts[id]
      }
    }
    changed.clear()
    if (!owner) return { auth: texts.auth ?? '' }
    // After an expired sign-in, drafts and choices are kept, but no records of the server's.
    return useAuthStore(pinia).user ? { ...texts } : functional(texts)
  }

  async function save() {
    clearTimeout(timer)
    if (!savedOwner.allows(owner)) return
    writing = true
    givenUp = !(await write(snapshot))
    writing = false
    schedule()
  }

  async function restore() {
    const timeout = new Promise<undefined>((resolve) => setTimeout(resolve, TIMEOUT_MS))
    try {
      const saved = await Promise.race([read(), timeout])
      if (!saved) console.log('Storage does not answer: nothing is saved in this run')
      givenUp = !saved
      texts = saved ?? {}
    } catch (error) {
      console.log('Storage getItem failed', error)
    }
    const auth = useAuthStore(pinia)
    // A change of person asks these two what a visitor has written.
    useReplyStore(pinia)
    useComposeStore(pinia)
    for (const { store } of stores.values()) lay(store)
    owner = auth.ownerId
    ready = true
    if (!savedOwner.isSet()) savedOwner.set(owner)
    else if (!savedOwner.allows(owner)) dropOwner()
  }

  restore().finally(settleRestored)
}
