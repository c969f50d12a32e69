import localforage from 'localforage'
import type { Pinia, StateTree, Store } from 'pinia'
import { toRaw } from 'vue'
import type { Router } from 'vue-router'
import { restored, settleRestored } from '@/store'
import { useAuthStore } from '@/store/auth'

declare module 'pinia' {
  // eslint-disable-next-line @typescript-eslint/no-unused-vars
  export interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /** What of the state survives a restart; without it, all does. What is left out starts anew. */
    saved?: (state: S) => Partial<S>
  }
}

const KEY = 'velmo'
// These hold what a person has written and chosen, and who they are: saved at once, and to the last.
const FUNCTIONAL_PARTS = ['auth', 'compose', 'reply', 'misc']
const TICK = 'misc/setTime'
const THROTTLE = 1000
const PATIENCE = 10_000

/** The saved state: one JSON text for each store, so that a change costs only the store that it is in. */
type Saved = Record<string, string>

interface Held {
  store: Store
  saved: (state: StateTree) => Partial<StateTree>
}

const flag = {
  isSet: (name: string) => !!localStorage.getItem(name),
  set: (name: string) => {
    try {
      localStorage.setItem(name, 'true')
    } catch {
      // A flag only spares the next start some trying.
    }
  },
}

function canStore() {
  try {
    localStorage.setItem('velmotest', 'true')
    return true
  } catch (error) {
    console.log('No storage mechanism to persist store.', error)
    return false
  }
}

/** Records of other people can hold a link that signs in as them, wherever in a store they stand. */
const textOf = (state: object) =>
  JSON.stringify(state, (name, value) => (name === 'loginlink' ? undefined : value))

/** Keeps the stores on the device: back at the start, and saved after each change. */
export function keepStores(pinia: Pinia, router: Router) {
  router.beforeEach(() => restored as Promise<void>)
  if (!canStore()) return settleRestored()

  const storage = localforage.createInstance({ name: 'tendrix', storeName: 'state' })
  const stores = new Map<string, Held>()
  const changed = new Set<string>()
  let texts: Saved = {}
  let owner: number | undefined
  let ready = false
  let smaller = flag.isSet('useSmaller2')
  let writing = false
  let lastSave = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let due = Infinity

  function lay(store: Store) {
    if (!texts[store.$id]) return
    try {
      store.$patch(JSON.parse(texts[store.$id]))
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
    schedule(FUNCTIONAL_PARTS.includes(id) ? 0 : lastSave + THROTTLE - Date.now())
  }

  /** Nothing that is held of one person reaches the next. */
  function forgetOthers() {
    const { user } = useAuthStore(pinia)
    if (user?.id === owner) return
    owner = user?.id
    texts = {}
  }

  function schedule(delay: number) {
    const time = Date.now() + Math.max(delay, 0)
    if (writing || time >= due) return
    clearTimeout(timer)
    due = time
    timer = setTimeout(save, time - Date.now())
  }

  /** The state as it is now, worked out again only for the stores that have changed. */
  function snapshot(): Saved {
    if (!owner) {
      const { userlist, loggedInEver, loginType } = useAuthStore(pinia)
      changed.clear()
      return { auth: JSON.stringify({ userlist, loggedInEver, loginType }) }
    }
    for (const [id, { store, saved }] of stores) {
      if (changed.has(id) || !texts[id]) texts[id] = textOf(saved(toRaw(store.$state)))
    }
    changed.clear()
    return smaller
      ? Object.fromEntries(FUNCTIONAL_PARTS.filter((id) => texts[id]).map((id) => [id, texts[id]]))
      : { ...texts }
  }

  const write = (state: Saved) => storage.setItem(KEY, state)

  async function save() {
    writing = true
    due = Infinity
    try {
      if (!smaller) await checkSpace()
      await write(snapshot())
    } catch (error) {
      console.log('Storage save failed', error)
      await saveSomehow()
    }
    writing = false
    lastSave = Date.now()
    if (changed.size && ready) {
      const functional = [...changed].some((id) => FUNCTIONAL_PARTS.includes(id))
      schedule(functional ? 0 : THROTTLE)
    }
  }

  async function checkSpace() {
    const size = Object.values(texts).reduce((sum, text) => sum + text.length, 0)
    try {
      const { quota, usage = 0 } = await navigator.storage.estimate()
      if (quota && quota - usage >= size) return
      console.log('Storage too full, use smaller')
      flag.set('useSmaller2')
    } catch (error) {
      console.log('Quota exception, use smaller', error)
    }
    smaller = true
  }

  /** Each way is tried with the state as it is by then, so that nothing older overwrites it. */
  async function saveSomehow() {
    const wasSmaller = smaller
    smaller = true
    const ways = [
      async () => {
        await write(snapshot())
        flag.set('useSmaller2')
        return true
      },
      async () => {
        closeDatabase()
        await write(snapshot())
        return wasSmaller
      },
      async () => {
        closeDatabase()
        await storage.setDriver(localforage.LOCALSTORAGE)
        await write(snapshot())
        flag.set('disableIndexedDB')
        return wasSmaller
      },
    ]
    for (const way of ways) {
      try {
        smaller = await way()
        return
      } catch (error) {
        console.log('Storage save of smaller failed', error)
      }
    }
    ready = false
  }

  function closeDatabase() {
    const { _dbInfo } = storage as unknown as { _dbInfo?: { db?: IDBDatabase } }
    _dbInfo?.db?.close()
  }

  async function read(): Promise<Saved> {
    const legacy = readLegacyCopy()
    if (legacy) return legacy
    if (flag.isSet('disableIndexedDB')) await storage.setDriver(localforage.LOCALSTORAGE)
    return (await storage.getItem<Saved>(KEY)) ?? {}
  }

  async function restore() {
    const waited = Symbol('waited')
    const patience = new Promise<typeof waited>((resolve) => setTimeout(resolve, PATIENCE, waited))
    try {
      const saved = await Promise.race([read(), patience])
      if (saved === waited) {
        console.log('Storage does not answer: nothing is saved in this run')
        return
      }
      texts = saved
    } catch (error) {
      console.log('Storage getItem failed', error)
    }
    const auth = useAuthStore(pinia)
    for (const { store } of stores.values()) lay(store)
    owner = auth.user?.id
    ready = true
  }

  restore().finally(settleRestored)
}

/** Earlier versions left one text under a plain key. Its caches are out of date; the rest still counts. */
function readLegacyCopy(): Saved | undefined {
  try {
    const text = localStorage.getItem(KEY)
    if (!text) return undefined
    const state: Record<string, object> = JSON.parse(text) ?? {}
    localStorage.removeItem(KEY)
    return Object.fromEntries(
      FUNCTIONAL_PARTS.filter((id) => state[id]).map((id) => [id, JSON.stringify(state[id])]),
    )
  } catch (error) {
    console.log('Failed to migrate', error)
    return undefined
  }
}
