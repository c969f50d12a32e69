import { useElementVisibility, watchDebounced, type MaybeComputedElementRef } from '@vueuse/core'

/**
 * Runs a step when an element comes into view and stays there for a moment. For look-ups: those of the cards
 * that somebody only scrolls past would be wasted.
 */
export function useWhenSeen(place: MaybeComputedElementRef, step: () => unknown) {
  const seen = useElementVisibility(place)
  watchDebounced(seen, () => seen.value && step(), { debounce: 250 })
}
