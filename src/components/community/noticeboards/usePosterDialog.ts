import { ref } from 'vue'
import { useDialog } from '@/composables/useDialog'
import { useSignInFirst } from '@/composables/useLogin'

/** Returns what "I put up a poster!" does. What was typed survives a cancel, and is cleared by a save. */
export function usePosterDialog() {
  const dialog = useDialog(() => import('./PosterModal.vue'))
  const name = ref('')
  const description = ref('')

  return useSignInFirst(async () => {
    const saved = await dialog.open(() => ({
      name: name.value,
      description: description.value,
      'onUpdate:name': (text: string) => (name.value = text),
      'onUpdate:description': (text: string) => (description.value = text),
    }))
    if (saved) name.value = description.value = ''
  })
}
