import { refAutoReset } from '@vueuse/core'
import { computed, ref, watch } from 'vue'

const TICK_SHOWN_FOR = 2000

/**
 * A choice that is saved as soon as it is made, for `v-model`. It shows what was chosen while that is on its
 * way, and goes back when it is refused. `SavedSign` shows how far it is; a save that resolves to false had
 * nothing to do.
 */
export function useSavedChoice<Value>(current: () => Value, save: (value: Value) => Promise<unknown>) {
  const shown = ref<Value>()
  const saving = ref(false)
  const saved = refAutoReset(false, TICK_SHOWN_FOR)
  watch(current, (value) => (shown.value = value), { immediate: true })

  async function choose(value: Value) {
    shown.value = value
    saved.value = false
    saving.value = true
    try {
      saved.value = (await save(value)) !== false
    } catch (error) {
      shown.value = current()
      throw error
    } finally {
      saving.value = false
    }
  }

  return { choice: computed({ get: () => shown.value as Value, set: choose }), choose, saving, saved }
}
