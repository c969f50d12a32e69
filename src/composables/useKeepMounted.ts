import { inject, onScopeDispose, toValue, watch, type InjectionKey, type MaybeRefOrGetter } from 'vue'

export const KEEP_MOUNTED: InjectionKey<Set<symbol>> = Symbol('holders')

/** Marks content as in use, so that the surrounding `NearView` keeps it drawn when it is out of view. */
export function useKeepMounted(busy: MaybeRefOrGetter<boolean>) {
  const holders = inject(KEEP_MOUNTED, undefined)
  if (!holders) return
  const me = Symbol()
  watch(
    () => toValue(busy),
    (isBusy) => (isBusy ? holders.add(me) : holders.delete(me)),
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => holders.delete(me))
}
