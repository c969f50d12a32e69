import { useDialog } from '@/composables/useDialog'
import { useSignInFirst } from '@/composables/useLogin'

/** Returns what a "Tell your story" button does. */
export function useTellStory() {
  const dialog = useDialog(() => import('./StoriesAddModal.vue'))
  return useSignInFirst(() => dialog.open())
}
