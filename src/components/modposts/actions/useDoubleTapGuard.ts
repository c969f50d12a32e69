import { refAutoReset } from '@vueuse/core'
import { onBeforeUnmount, type Ref } from 'vue'

const HASTE = 500

/**
 * When a card goes, the next one slides under the thumb. The second tap of two, meant for the card that has
 * gone, would then decide on a post that nobody has read. So the buttons rest for a moment.
 */
export const resting = refAutoReset(false, HASTE)

/** Lets the buttons rest when a card goes from before somebody's eyes because its post has gone. */
export function useDoubleTapGuard(card: Readonly<Ref<HTMLElement | null>>, isGone: () => boolean) {
  onBeforeUnmount(() => {
    if (!isGone()) return
    const { top, bottom } = card.value!.getBoundingClientRect()
    if (bottom > 0 && top < innerHeight) resting.value = true
  })
}
