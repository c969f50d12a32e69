import { shallowRef, watch } from 'vue'
import { useChange } from './useChange'

/**
 * A choice that is saved as soon as it is made. It shows what was chosen while that is on its way, and goes
 * back when the save fails or resolves to false. Of the choices made during a save, the last is saved next.
 */
export function useSavedChoice<Value>(
  current: () => Value,
  save: (value: Value) => Promise<unknown>,
  options?: Parameters<typeof useChange>[0],
) {
  const choice = shallowRef(current())
  const { busy: saving, saved, failure, run } = useChange(options)
  let next: { value: Value } | undefined
  // While a choice is being saved, only an earlier one can have arrived.
  watch(current, (value) => saving.value || next || (choice.value = value))

  async function choose(value: Value) {
    choice.value = value
    next = { value }
    if (saving.value) return
    while (next) {
      const sent: Value = next.value
      next = undefined
      if (!(await run(() => save(sent))) && !next) choice.value = current()
    }
  }

  return { choice, choose, saving, saved, failure }
}
