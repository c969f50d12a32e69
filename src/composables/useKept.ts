import { inject, onScopeDispose, toValue, watch, type InjectionKey, type MaybeRefOrGetter } from 'vue'

export const KEEPERS: InjectionKey<Set<symbol>> = Symbol('keepers')

/** Says that somebody is at work here: the `NearView` round it keeps its content drawn wherever it is. */
export function useKept(busy: MaybeRefOrGetter<boolean>) {
  const keepers = inject(KEEPERS, undefined)
  if (!keepers) return
  const me = Symbol()
  watch(
    () => toValue(busy),
    (isBusy) => (isBusy ? keepers.add(me) : keepers.delete(me)),
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => keepers.delete(me))
}
