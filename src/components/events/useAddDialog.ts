import { useDialog } from '@/composables/useDialog'
import { useSignInFirst } from '@/composables/useSignInFirst'
import type { HappeningKind } from './kinds'

/** Returns what an Add button does: it opens the empty form, or asks a visitor to sign in. */
export function useAddDialog(kind: HappeningKind) {
  const dialog = useDialog(() => import('./dialog/HappeningModal.vue'))
  return useSignInFirst(() => dialog.open({ kind, startEdit: true }))
}
