import { computed } from 'vue'
import { useMiscStore } from '@/store/misc'

/** Whether a page's help is on show. The device remembers which ones somebody has read and hidden. */
export function useHelpBox(id: string) {
  const misc = useMiscStore()
  const helpKey = `help-${id}`
  const showHelp = computed(() => !misc.get(helpKey))

  return {
    showHelp,
    toggleHelp: () => misc.set({ key: helpKey, value: showHelp.value }),
  }
}
