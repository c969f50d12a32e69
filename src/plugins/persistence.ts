import type { Pinia, StateTree, Store } from 'pinia'
import { toRaw } from 'vue'
import type { Router } from 'vue-router'
import { forgetVisited } from '@/composables/forgetVisited'
import { restored, settleRestored } from '@/store'
import { useAuthStore } from '@/store/auth'
import { useComposeStore } from '@/store/compose'
import { useMiscStore } from '@/store/misc'
import { useReplyStore } from '@/store/reply'
import { logFailure } from '@/utils/logFailure'
import { savedOwner } from './savedOwner'
import {
  FUNCTIONAL_PARTS,
  pickStores,
  pickTexts,
  putTexts,
  stateOf,
  storeOf,
  textsOf,
  type Changes,
  type Saved,
} from './savedTexts'
import { openStorage } from './storage'

declare module 'pinia' {
  // eslint-disable-next-line @typescript-eslint/no-unused-vars
  export interface DefineStoreOptionsBase<S extends StateTree, Store> {
    /** What of the state survives a restart. Without it nothing does. */
    saved?: (state: S) => Partial<S>
  }
}

const TICK = 'misc/setTime'
// Serialising the state would make scrolling stutter, so saving waits for a pause in the changes.
const QUIET = 1000
const TIMEOUT_MS = 10_000

/** What is left on the device while nobody is signed in: the accounts used there, and a reply that is to be sent. */
const VISITOR_PARTS = ['auth', 'reply']

/** What all tabs show alike. The choices of a view, such as a filter, are read only at the start. */
const SHARED = /^(compose|reply)\/|^misc\/values\/(chat(draft|unconfirmed)-|nothandover$|replies$)/

/** Where and by whom something is posted. A tab that has shown it goes on with that. */
const PLACE = /^compose\/(postcode|group|email)$/

/** What a tab needs of a sign-in in another. */
const SESSION = /^auth\/(user\/|session$)/

interface Held {
  store: Store
  saved: (state: StateTree) => Partial<StateTree>
  /** The state of a new store. */
  initial: () => StateTree
}

/** What a tab sends to the others after it has saved. */
interface TabMessage {
  /** Whose state it is; nobody's for a visitor. */
  owner?: number
  changes: Changes
}

/** Restores the stores at the start, saves what changes in them, and takes over what other tabs have saved. */
export function persistStores(pinia: Pinia, router: Router) {
  router.beforeEach(() => restored as Promise<void>)
  let owner: number | undefined
  const storage = openStorage(() => savedOwner.allows(owner))
  if (!storage) return settleRestored()
  const { read, write, replaceAll, noteWritten } = storage

  const tabs = new BroadcastChannel('tendrix')
  const stores = new Map<string, Held>()
  const changed = new Set<string>()
  const texts = new Map<string, Saved>()
  let signedIn = false
  let ready = false
  let givenUp = false
  let writing = false
  /** Whose state the last snapshot holds. */
  let savedFor: number | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  function lay(store: Store, saved: Changes = {}) {
    try {
      store.$patch((state: StateTree) => putTexts(state, saved, stores.get(store.$id)!.initial()))
    } catch (error) {
      console.log('Saved state unreadable', store.$id, error)
    }
  }

  pinia.use(({ store, options }) => {
    stores.set(store.$id, {
      store,
      saved: options.saved ?? (() => ({})),
      initial: options.state ?? (() => ({})),
    })
    if (ready) lay(store, texts.get(store.$id))
    store.$onAction(({ name, after, onError }) => {
      after(() => noteChange(store.$id, name))
      onError(() => noteChange(store.$id, name))
    }, true)
  })

  function noteChange(id: string, action: string) {
    if (!ready || `${id}/${action}` === TICK) return
    if (id === 'auth') followOwner()
    changed.add(id)
    schedule()
  }

  function setOwner(id: number | undefined) {
    owner = id
    texts.clear()
    for (const store of stores.keys()) changed.add(store)
  }

  /** The device keeps the state of whoever was the last to sign in, in any tab. */
  function followOwner() {
    const { ownerId, user } = useAuthStore(pinia)
    const hasSignedIn = !signedIn && !!user
    signedIn = !!user
    if (ownerId === owner && !hasSignedIn) return leaveToNext()
    const ownedDevice = savedOwner.allows(owner)
    if (ownerId !== owner) setOwner(ownerId)
    // A sign-out here leaves the state of somebody who has signed in in another tab since.
    if (savedOwner.is(ownerId) || (!ownerId && !ownedDevice)) return
    savedOwner.set(ownerId)
    replaceAll()
    // A sign-out is worth another try, and is small enough to fit.
    if (!ownerId) givenUp = false
  }

  /** Applies a sign-out from another tab or an earlier run, without broadcasting it again. */
  function dropOwner() {
    owner = undefined
    // A store that is first used here still finds its text.
    useAuthStore(pinia).setUser(null)
    setOwner(undefined)
    forgetVisited(router)
  }

  /** Whose sign-in has ended leaves this tab, too, to whoever has signed in since in another. */
  function leaveToNext() {
    if (owner && !useAuthStore(pinia).user && !savedOwner.allows(owner)) dropOwner()
  }

  savedOwner.onChangeElsewhere((id, next) => {
    if (next) {
      leaveToNext()
      // This person's sign-in may have ended too, without this tab having noticed.
      if (owner && owner !== next)
        useAuthStore(pinia)
          .fetchUser({ components: ['me'] })
          .catch(logFailure('Sign-in not checked'))
      return
    }
    if (id === owner) return dropOwner()
    if (!owner) return
    // Somebody else has signed out, so the device keeps the state of this tab's person again.
    savedOwner.set(owner)
    replaceAll()
    void write(snapshot)
  })

  /** Goes on with what another tab of the same person has saved. A visitor's tab takes over a sign-in. */
  tabs.onmessage = ({ data }: MessageEvent<TabMessage>) => {
    if (!ready || !savedOwner.is(data.owner)) return
    if (data.owner !== owner) {
      if (owner || !data.changes['auth/user/id']) return
      setOwner(data.owner)
      useComposeStore(pinia).separateDrafts()
    }
    if (data.changes['auth/user/persistent']) {
      const session = pickTexts(data.changes, (place) => SESSION.test(place))
      noteWritten(session)
      useAuthStore(pinia).takeOver(stateOf(session))
    }
    // After a sign-out, a visitor's tab has emptied the rest itself.
    const parts = owner ? FUNCTIONAL_PARTS : VISITOR_PARTS
    const { placeSeen } = useComposeStore(pinia)
    const shared = pickTexts(
      pickStores(data.changes, parts),
      (place) => SHARED.test(place) && !(placeSeen && PLACE.test(place)),
    )
    noteWritten(shared)
    for (const id of new Set(Object.keys(shared).map(storeOf))) {
      lay(stores.get(id)!.store, pickStores(shared, [id]))
      changed.add(id)
    }
  }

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
    for (const id of changed) {
      if (!owner && !VISITOR_PARTS.includes(id)) continue
      const { store, saved } = stores.get(id)!
      try {
        texts.set(id, textsOf(id, saved(toRaw(store.$state))))
      } catch (error) {
        console.log('Store not saved', id, error)
        texts.delete(id)
      }
    }
    changed.clear()
    savedFor = owner
    return Object.assign({}, ...keptStores().map((id) => texts.get(id)))
  }

  function keptStores() {
    // After an expired sign-in, drafts and choices are kept, but no records of the server's.
    if (owner) return useAuthStore(pinia).user ? [...texts.keys()] : FUNCTIONAL_PARTS
    return useReplyStore(pinia).pending() ? VISITOR_PARTS : ['auth']
  }

  async function save() {
    clearTimeout(timer)
    writing = true
    const changes = await write(snapshot)
    givenUp = !changes
    writing = false
    if (changes && Object.keys(changes).length) {
      const message: TabMessage = { owner: savedFor, changes: pickStores(changes, FUNCTIONAL_PARTS) }
      tabs.postMessage(message)
    }
    schedule()
  }

  async function restore() {
    const timeout = new Promise<undefined>((resolve) => setTimeout(resolve, TIMEOUT_MS))
    try {
      const saved = await Promise.race([read(), timeout])
      if (!saved) console.log('Storage does not answer: nothing is saved in this run')
      givenUp = !saved
      for (const [place, text] of Object.entries(saved ?? {})) {
        const id = storeOf(place)
        texts.set(id, { ...texts.get(id), [place]: text })
      }
    } catch (error) {
      console.log('Storage getItem failed', error)
    }
    const auth = useAuthStore(pinia)
    // A change of person asks these what a visitor has written, and other tabs send what is new in them.
    const reply = useReplyStore(pinia)
    useComposeStore(pinia)
    useMiscStore(pinia)
    for (const { store } of stores.values()) lay(store, texts.get(store.$id))
    owner = auth.ownerId
    signedIn = !!auth.user
    ready = true
    if (!savedOwner.isSet()) savedOwner.set(owner)
    else if (!savedOwner.allows(owner)) dropOwner()
    // Whoever comes to this device next must not find what a visitor has written long ago.
    if (!owner && reply.replyMessage && !reply.pending()) reply.clear()
  }

  restore().finally(settleRestored)
}
