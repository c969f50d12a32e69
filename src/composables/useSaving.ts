import { refAutoReset } from '@vueuse/core'
import { ref } from 'vue'

const TICK_SHOWN_FOR = 2000

/** How far a save is, for `SavedSign` to show. A save that resolves to false had nothing to do. */
export function useSaving() {
  const saving = ref(false)
  const saved = refAutoReset(false, TICK_SHOWN_FOR)

  async function run(save: () => Promise<unknown>) {
    saved.value = false
    saving.value = true
    try {
      saved.value = (await save()) !== false
    } finally {
      saving.value = false
    }
  }

  return { saving, saved, run }
}
