import { shallowRef, watch } from 'vue'
import { useChange } from './useChange'

/**
 * A choice that is saved as soon as it is made. It shows what was chosen while that is on its way, and goes
 * back when the save fails or resolves to false.
 */
export function useSavedChoice<Value>(
  current: () => Value,
  save: (value: Value) => Promise<unknown>,
  options?: Parameters<typeof useChange>[0],
) {
  const choice = shallowRef(current())
  const { busy: saving, saved, failure, run } = useChange(options)
  watch(current, (value) => (choice.value = value))

  async function choose(value: Value) {
    choice.value = value
    if (!(await run(() => save(value)))) choice.value = current()
  }

  return { choice, choose, saving, saved, failure }
}
