import type { Pinia } from 'pinia'
import { useAuthStore } from '@/store/auth'
import { useComposeStore } from '@/store/compose'
import { savedOwner } from './savedOwner'
import { FUNCTIONAL_PARTS, pickStores, pickTexts, stateOf, VISITOR_PARTS, type Changes } from './savedTexts'
import type { StoreSaver } from './saveStores'
import type { DeviceStorage } from './storage'

/** What all tabs show alike. The choices of a view, such as a filter, are read only at the start. */
const SHARED = /^(compose|reply)\/|^misc\/values\/(chat(draft|unconfirmed)-|typed-|nothandover$|replies$)/

/** Where and by whom something is posted. A tab that has shown it goes on with that. */
const PLACE = /^compose\/(postcode|group|email)$/

/** What a tab needs of a sign-in in another. */
const SESSION = /^auth\/(user\/|session$)/

interface TabMessage {
  /** Whose state it is; nobody's for a visitor. */
  owner?: number
  changes: Changes
}

/**
 * Tells the other tabs what this one has saved, and goes on with what another tab of the same person has saved. A
 * visitor's tab also takes over a sign-in.
 */
export function shareWithTabs(pinia: Pinia, saver: StoreSaver, storage: DeviceStorage) {
  const auth = useAuthStore(pinia)
  const compose = useComposeStore(pinia)
  const tabs = new BroadcastChannel('tendrix')

  saver.onSaved((changes, owner) => {
    // After a sign-out, each tab empties the rest itself.
    const message: TabMessage = {
      owner,
      changes: pickStores(changes, owner ? FUNCTIONAL_PARTS : VISITOR_PARTS),
    }
    tabs.postMessage(message)
  })

  function goOnWith({ owner, changes }: TabMessage) {
    if (!savedOwner.is(owner)) return
    if (owner !== auth.ownerId) {
      const isSignIn = !!changes['auth/user/id']
      if (auth.ownerId || !isSignIn) return
      compose.separateDrafts(stateOf(pickStores(changes, ['compose'])).messages)
    }
    // The session's key is among the changes after a sign-in, and when the server has renewed it.
    if (changes['auth/user/persistent']) {
      const session = pickTexts(changes, (place) => SESSION.test(place))
      storage.noteWritten(session)
      auth.takeOver(stateOf(session))
    }
    const { placeSeen } = compose
    saver.takeIn(pickTexts(changes, (place) => SHARED.test(place) && !(placeSeen && PLACE.test(place))))
  }
  tabs.onmessage = ({ data }: MessageEvent<TabMessage>) => goOnWith(data)

  // Safari may show a page again as it was left, and that page has missed what was saved since.
  addEventListener('pageshow', async ({ persisted }) => {
    const changes = persisted && (await storage.read())
    if (changes) goOnWith({ owner: Number(changes['auth/user/id']) || undefined, changes })
  })
}
