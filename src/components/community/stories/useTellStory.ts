import { ref } from 'vue'
import { useDialog } from '@/composables/useDialog'
import { useSignInFirst } from '@/composables/useSignInFirst'

/** Returns what a "Tell your story" button does. The choice about sharing is kept for the next story. */
export function useTellStory() {
  const dialog = useDialog(() => import('./StoriesAddModal.vue'))
  const allowpublic = ref(false)

  return useSignInFirst(() =>
    dialog.open(() => ({
      allowpublic: allowpublic.value,
      'onUpdate:allowpublic': (allow: boolean) => (allowpublic.value = allow),
    })),
  )
}
