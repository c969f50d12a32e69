import type { Pinia } from 'pinia'
import type { Router } from 'vue-router'
import { forgetVisited } from '@/composables/forgetVisited'
import { useAuthStore } from '@/store/auth'
import { useComposeStore } from '@/store/compose'
import { logFailure } from '@/utils/logFailure'
import { savedOwner } from './savedOwner'
import type { StoreSaver } from './saveStores'
import type { DeviceStorage } from './storage'

/**
 * Decides whose state the device keeps: that of whoever was the last to sign in, in any tab, until they sign out
 * (`savedOwner`). Each tab is a person's (`auth.ownerId`) or a visitor's, and saves only while the device is theirs too.
 *
 * What happens in this tab:
 * - Somebody signs in: the device becomes theirs. They keep what they have written as a visitor, and find nothing of
 *   another person's.
 * - They sign out: it becomes a visitor's, unless somebody else has signed in in another tab since.
 * - Their sign-in expires: what they have written stays, here and on the device. If somebody else has signed in in
 *   another tab since, they are signed out instead.
 *
 * What happens in another tab:
 * - The same person signs out: they are signed out here too.
 * - Somebody else signs in: this tab's person goes on, but nothing is saved. If their sign-in has expired, they are
 *   signed out.
 * - Somebody else signs out: the device goes back to this tab's person.
 * - Somebody signs in while this tab is a visitor's: it takes over the sign-in (`shareWithTabs`).
 */
export function followSignIns(pinia: Pinia, router: Router, saver: StoreSaver, storage: DeviceStorage) {
  const auth = useAuthStore(pinia)

  auth.$onAction(({ name, after }) => {
    const before = auth.ownerId
    if (name === 'setUser') after(() => changePerson(before))
    if (name === 'expire') after(leaveToNext)
  })

  function changePerson(before?: number) {
    const now = auth.ownerId
    const isSamePerson = now && now === before
    if (!isSamePerson) saver.startAnew()
    // A member's posts are theirs, whatever address a visitor has typed here before.
    if (now && !before) useComposeStore(pinia).setEmail(null)
    // A sign-out leaves the device to whoever has signed in in another tab since.
    if (now || savedOwner.allows(before)) takeDevice()
  }

  function takeDevice() {
    if (savedOwner.is(auth.ownerId)) return
    savedOwner.set(auth.ownerId)
    storage.replaceAll()
  }

  /** Whose sign-in has expired leaves this tab to whoever has signed in in another since. */
  function leaveToNext() {
    if (auth.ownerId && !savedOwner.allows(auth.ownerId)) signOutHere()
  }

  /** The device isn't this person's any more, so it stays as it is. */
  function signOutHere() {
    auth.setUser(null)
    forgetVisited(router)
  }

  savedOwner.onChangeElsewhere((before, now) => {
    const { ownerId, user } = auth
    if (!ownerId || savedOwner.is(ownerId)) return
    const isSignedOut = before === ownerId && !now
    if (isSignedOut || !user) signOutHere()
    else if (now) {
      // This person's sign-in may have ended too, without this tab having noticed.
      auth.fetchUser({ components: ['me'] }).catch(logFailure('Sign-in not checked'))
    } else {
      takeDevice()
      saver.saveSilently()
    }
  })

  // Safari may show a page again as it was left, and that page has heard of nothing since.
  addEventListener('pageshow', ({ persisted }) => persisted && leaveToNext())

  // The last sign-in or sign-out counts, although the page may have closed before it was saved.
  if (savedOwner.allows(auth.ownerId)) savedOwner.set(auth.ownerId)
  else signOutHere()
}
