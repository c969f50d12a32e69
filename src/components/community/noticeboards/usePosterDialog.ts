import { useDialog } from '@/composables/useDialog'
import { useSignInFirst } from '@/composables/useSignInFirst'

/** Returns what "I put up a poster!" does. */
export function usePosterDialog() {
  const dialog = useDialog(() => import('./PosterModal.vue'))
  return useSignInFirst(() => dialog.open())
}
