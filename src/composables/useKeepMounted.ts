import {
  computed,
  inject,
  onScopeDispose,
  provide,
  shallowReactive,
  toValue,
  watch,
  type InjectionKey,
  type MaybeRefOrGetter,
} from 'vue'

/** The place around a card. It holds what is in use there, and stays the same while the card isn't drawn. */
export const CARD_PLACE: InjectionKey<Set<unknown>> = Symbol('place')

/** Marks content as in use, so that the surrounding `NearView` keeps it drawn when it is out of view. */
export function useKeepMounted(busy: MaybeRefOrGetter<boolean>, me: unknown = Symbol()) {
  const holders = inject(CARD_PLACE, undefined)
  if (!holders) return
  watch(
    () => toValue(busy),
    (isBusy) => (isBusy ? holders.add(me) : holders.delete(me)),
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => holders.delete(me))
}

/** Whether anything in the surrounding `NearView` is in use. */
export function useIsInUse() {
  const holders = inject(CARD_PLACE, undefined)
  return computed(() => !!holders?.size)
}

/** Collects in `holders` what is in use in a component's content. While there is something, the component is in use too. */
export function useHolders(holders = shallowReactive(new Set<unknown>()), me?: unknown) {
  const inUse = computed(() => holders.size > 0)
  useKeepMounted(inUse, me)
  provide(CARD_PLACE, holders)
  return inUse
}

/**
 * A list of records, for cards that each call `useKeepMounted` with the record's id. A record whose card is in use stays
 * in its place, whatever becomes of it meanwhile.
 */
export function useKeptRecords<Entry extends { id: number }>(all: () => Entry[]) {
  const holders = shallowReactive(new Set<unknown>())
  useHolders(holders)
  return computed<Entry[]>((before = []) => {
    const records = [...all()]
    before.forEach((record, place) => {
      const isMissing = holders.has(record.id) && !records.some(({ id }) => id === record.id)
      if (isMissing) records.splice(place, 0, record)
    })
    return records
  })
}
