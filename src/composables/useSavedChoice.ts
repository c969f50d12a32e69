import { computed, ref, watch } from 'vue'

/**
 * A choice that is saved as soon as it is made, for `v-model`. It shows what was chosen while that is on its
 * way, and goes back when it is refused.
 */
export function useSavedChoice<Value>(current: () => Value, save: (value: Value) => Promise<unknown>) {
  const shown = ref<Value>()
  const saving = ref(false)
  watch(current, (value) => (shown.value = value), { immediate: true })

  async function choose(value: Value) {
    const before = shown.value
    shown.value = value
    saving.value = true
    try {
      await save(value)
    } catch (error) {
      shown.value = before
      throw error
    } finally {
      saving.value = false
    }
  }

  return { choice: computed({ get: () => shown.value as Value, set: choose }), saving }
}
