import type { Pinia, StateTree, Store } from 'pinia'
import { toRaw } from 'vue'
import { useAuthStore } from '@/store/auth'
import { useComposeStore } from '@/store/compose'
import { useReplyStore } from '@/store/reply'
import {
  FUNCTIONAL_PARTS,
  pickStores,
  putTexts,
  storesIn,
  textsOf,
  VISITOR_PARTS,
  type Changes,
  type Saved,
} from './savedTexts'
import type { DeviceStorage } from './storage'

declare module 'pinia' {
  // eslint-disable-next-line @typescript-eslint/no-unused-vars
  export interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /** What of the state survives a restart. Without it nothing does. */
    saved?: (state: S) => Partial<S>
  }
}

interface KnownStore {
  store: Store
  saved: (state: StateTree) => Partial<StateTree>
  /** The state of a new store. */
  initial: () => StateTree
}

const TICK = 'misc/setTime'
// Serialising the state would make scrolling stutter, so saving waits for a pause in the changes.
const QUIET = 1000

export type StoreSaver = ReturnType<typeof saveStores>

/** Saves the stores whenever they have changed, from the call of `start` on. */
export function saveStores(pinia: Pinia, storage: DeviceStorage) {
  const stores = new Map<string, KnownStore>()
  /** What was last read or saved of each store, also of those that are not in use yet. */
  const texts = new Map<string, Saved>()
  /** The stores that have changed since. */
  const changed = new Set<string>()
  /** Saving is off until the start, and again once no way of writing has worked. */
  let phase: 'off' | 'waiting' | 'writing' = 'off'
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Whose state the last snapshot holds. Somebody else may have signed in by the time it is written. */
  let savedFor: number | undefined
  let tellOthers: (changes: Changes, owner?: number) => void = () => {}

  pinia.use(({ store, options }) => {
    const { saved = () => ({}), state: initial = () => ({}) } = options
    stores.set(store.$id, { store, saved, initial })
    fill(store.$id, texts.get(store.$id))
    const noteChange = (action: string) => {
      if (`${store.$id}/${action}` === TICK) return
      changed.add(store.$id)
      schedule()
    }
    store.$onAction(({ name, after, onError }) => {
      after(() => noteChange(name))
      onError(() => noteChange(name))
    }, true)
  })
  const auth = useAuthStore(pinia)

  function fill(id: string, saved: Changes = {}) {
    const { store, initial } = stores.get(id)!
    try {
      store.$patch((state: StateTree) => putTexts(state, saved, initial()))
    } catch (error) {
      console.log('Saved state unreadable', id, error)
    }
  }

  function schedule() {
    if (phase !== 'waiting' || !changed.size) return
    const urgent = [...changed].some((id) => FUNCTIONAL_PARTS.includes(id))
    clearTimeout(timer)
    timer = setTimeout(save, urgent ? 0 : QUIET)
  }

  // A phone may end an app that is in the background.
  document.addEventListener('visibilitychange', () => {
    if (document.hidden && changed.size && phase === 'waiting') void save()
  })

  async function save() {
    clearTimeout(timer)
    phase = 'writing'
    const changes = await storage.write(snapshot)
    phase = changes ? 'waiting' : 'off'
    if (changes) tellOthers(changes, savedFor)
    schedule()
  }

  /** What is to be saved now. Only the stores that have changed are serialised again. */
  function snapshot(): Saved {
    for (const id of changed) {
      if (!auth.ownerId && !VISITOR_PARTS.includes(id)) continue
      const { store, saved } = stores.get(id)!
      try {
        texts.set(id, textsOf(id, saved(toRaw(store.$state))))
      } catch (error) {
        console.log('Store not saved', id, error)
        texts.delete(id)
      }
    }
    changed.clear()
    savedFor = auth.ownerId
    return Object.assign({}, ...keptStores().map((id) => texts.get(id)))
  }

  function keptStores() {
    if (auth.user) return [...texts.keys()]
    // After an expired sign-in, drafts and choices are kept, but no records of the server's.
    if (auth.ownerId) return FUNCTIONAL_PARTS
    const parts = ['auth']
    if (useComposeStore(pinia).isRecent()) parts.push('compose')
    if (useReplyStore(pinia).pending()) parts.push('reply')
    return parts
  }

  return {
    /** Fills the stores with what was saved. Without it, nothing is saved in this run. */
    start(saved?: Saved) {
      for (const id of storesIn(saved ?? {})) texts.set(id, pickStores(saved!, [id]))
      for (const id of stores.keys()) fill(id, texts.get(id))
      changed.clear()
      if (saved) phase = 'waiting'
    },

    /** Puts what another tab has saved into the stores. */
    takeIn(changes: Changes) {
      storage.noteWritten(changes)
      for (const id of storesIn(changes)) {
        fill(id, pickStores(changes, [id]))
        changed.add(id)
      }
    },

    /** Forgets what was saved for the last person. */
    startAnew() {
      texts.clear()
      for (const id of stores.keys()) changed.add(id)
      // A sign-out is worth another try, and is small enough to fit.
      if (!auth.ownerId && phase === 'off') phase = 'waiting'
      schedule()
    },

    /** Saves at once without telling the other tabs, where visitors would take over the sign-in. */
    saveSilently: () => void storage.write(snapshot),

    /** Calls `listener` with what has been written, and whose it is. */
    onSaved: (listener: typeof tellOthers) => (tellOthers = listener),
  }
}
