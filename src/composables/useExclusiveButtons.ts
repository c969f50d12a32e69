import { inject, provide, ref, type InjectionKey, type Ref } from 'vue'
import { useKeepMounted } from './useKeepMounted'

const BUSY: InjectionKey<Ref<boolean>> = Symbol('busy')

/**
 * Makes the `SpinButton`s below a component exclude each other, as those of one question should: while one works, the
 * others are disabled. Returns whether one does.
 */
export function useExclusiveButtons() {
  const busy = ref(false)
  provide(BUSY, busy)
  useKeepMounted(busy)
  return busy
}

/** Whether one of the buttons that a button stands among is working. */
export const useSharedBusy = () => inject(BUSY, () => ref(false), true)
