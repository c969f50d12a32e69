import { useDialog } from '@/composables/useDialog'
import { useMe } from '@/composables/useMe'
import { useAuthStore } from '@/store/auth'
import type { HappeningKind } from './kinds'

/** Returns what an Add button does: it opens the empty form, or asks a visitor to sign in. */
export function useAddDialog(kind: HappeningKind) {
  const auth = useAuthStore()
  const { loggedIn } = useMe()
  const dialog = useDialog(() => import('./dialog/HappeningModal.vue'))

  return async function add() {
    if (loggedIn.value) await dialog.open({ kind, startEdit: true })
    else auth.setForceLogin(true)
  }
}
