import { computed, ref, watch } from 'vue'
import { useSaving } from './useSaving'

/**
 * A choice that is saved as soon as it is made, for `v-model`. It shows what was chosen while that is on its
 * way, and goes back when it is refused.
 */
export function useSavedChoice<Value>(current: () => Value, save: (value: Value) => Promise<unknown>) {
  const shown = ref<Value>()
  const { saving, saved, run } = useSaving()
  watch(current, (value) => (shown.value = value), { immediate: true })

  async function choose(value: Value) {
    shown.value = value
    try {
      await run(() => save(value))
    } catch (error) {
      shown.value = current()
      throw error
    }
  }

  return { choice: computed({ get: () => shown.value as Value, set: choose }), choose, saving, saved }
}
