import { shallowRef, watch } from 'vue'
import { useSaving } from './useSaving'

/**
 * A choice that is saved as soon as it is made. It shows what was chosen while that is on its way, and goes
 * back when the save fails or resolves to false.
 */
export function useSavedChoice<Value>(current: () => Value, save: (value: Value) => Promise<unknown>) {
  const choice = shallowRef(current())
  const { saving, saved, run } = useSaving()
  watch(current, (value) => (choice.value = value))

  async function choose(value: Value) {
    choice.value = value
    try {
      await run(() => save(value))
    } finally {
      if (!saved.value) choice.value = current()
    }
  }

  return { choice, choose, saving, saved }
}
