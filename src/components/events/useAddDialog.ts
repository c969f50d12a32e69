import { watch } from 'vue'
import { useDialog } from '@/composables/useDialog'
import { useMe } from '@/composables/useMe'
import { useSignInFirst } from '@/composables/useSignInFirst'
import type { Group } from '@/records/group'
import { useAuthStore } from '@/store/auth'
import { logFailure } from '@/utils/logFailure'
import type { HappeningKind } from './kinds'

/**
 * Returns what an Add button does: it opens the empty form, for a visitor once they have signed in. `community` returns the
 * one that the page is about.
 */
export function useAddDialog(kind: HappeningKind, community?: () => Group | undefined) {
  const auth = useAuthStore()
  const { fetchMe, loggedIn, me } = useMe()
  const dialog = useDialog(() => import('./dialog/HappeningModal.vue'))

  async function open() {
    // They are still on their way when somebody has just signed in.
    if (!me.value?.groups) await fetchMe(['groups'], true).catch(logFailure('Communities not loaded'))
    await dialog.open({ kind, startEdit: true, community: community?.() })
  }

  let isSigningIn = false
  watch(
    () => auth.loginOffered,
    (isOffered) => {
      if (isOffered || !isSigningIn) return
      isSigningIn = false
      // Otherwise the login was closed.
      if (loggedIn.value) void open()
    },
  )

  const openOrSignIn = useSignInFirst(open)
  return () => {
    isSigningIn = !loggedIn.value
    return openOrSignIn()
  }
}
