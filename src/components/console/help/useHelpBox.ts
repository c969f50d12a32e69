import { computed } from 'vue'
import { useMiscValue } from '@/composables/useMiscValue'

/** Whether a page's help is on show. The device remembers which ones somebody has read and hidden. */
export function useHelpBox(id: string) {
  const hidden = useMiscValue(`help-${id}`, false)
  const showHelp = computed(() => !hidden.value)

  return {
    showHelp,
    toggleHelp: () => (hidden.value = !hidden.value),
  }
}
