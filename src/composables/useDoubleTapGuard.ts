import { refAutoReset } from '@vueuse/core'
import { onBeforeUnmount, type Ref } from 'vue'

const DOUBLE_TAP_MS = 500

/**
 * When a card is removed, the next one takes its place, and a double tap would act on an unread record. So the
 * buttons ignore taps for a moment.
 */
export const resting = refAutoReset(false, DOUBLE_TAP_MS)

/** Blocks the buttons for a moment when a visible card is removed with its record. */
export function useDoubleTapGuard(card: Readonly<Ref<HTMLElement | null>>, isGone: () => boolean) {
  onBeforeUnmount(() => {
    if (!isGone()) return
    const { top, bottom } = card.value!.getBoundingClientRect()
    if (bottom > 0 && top < innerHeight) resting.value = true
  })
}
