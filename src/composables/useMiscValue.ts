import { computed, toValue, type MaybeRefOrGetter, type WritableComputedRef } from 'vue'
import { useMiscStore, type MiscKey, type MiscValues } from '@/store/misc'

/** One remembered value as a writable ref. Until it has been set, it reads as `fallback`. */
export function useMiscValue<Key extends MiscKey>(
  key: MaybeRefOrGetter<Key>,
): WritableComputedRef<MiscValues[Key] | undefined>
export function useMiscValue<Key extends MiscKey>(
  key: MaybeRefOrGetter<Key>,
  fallback: MiscValues[Key],
): WritableComputedRef<MiscValues[Key]>
export function useMiscValue(key: MaybeRefOrGetter<MiscKey>, fallback?: MiscValues[MiscKey]) {
  const misc = useMiscStore()

  return computed({
    get: () => misc.get(toValue(key)) ?? fallback,
    set: (value) => misc.set({ key: toValue(key), value }),
  })
}
