import {
  getCurrentScope,
  hasInjectionContext,
  inject,
  onScopeDispose,
  ref,
  watch,
  type InjectionKey,
  type Ref,
} from 'vue'

export const SHOWN: InjectionKey<Readonly<Ref<boolean>>> = Symbol('shown')

const ALWAYS = ref(true)

/**
 * Whether the page or dialog around a component is on show. The last few pages, and dialogs with typed text, are kept
 * when they are left: meanwhile their timers must not ask the server for anything.
 */
export const useShown = () => (hasInjectionContext() ? inject(SHOWN, ALWAYS) : ALWAYS)

/** Runs a step whenever the page or dialog around a component is left, or the component unmounts. */
export function onLeave(step: () => unknown) {
  const shown = useShown()
  watch(shown, (isShown) => isShown || step())
  onScopeDispose(() => shown.value && step())
}

/** Returns whether a component is still there to be seen. What it can't show goes into a toast. */
export function useIsSeen() {
  const shown = useShown()
  let isMounted = true
  if (getCurrentScope()) onScopeDispose(() => (isMounted = false))
  return () => isMounted && shown.value
}
