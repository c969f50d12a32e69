import { onBeforeUnmount, type Ref } from 'vue'

const HASTE = 500

let slid = -Infinity

/**
 * When a card goes, the next one slides under the thumb. The second tap of two, meant for the card that has
 * gone, would then decide on a post that nobody has read.
 */
export const isTooSoon = () => performance.now() - slid < HASTE

/** Notes when a card goes from before somebody's eyes because its post has gone. */
export function useHaste(card: Readonly<Ref<HTMLElement | null>>, isGone: () => boolean) {
  onBeforeUnmount(() => {
    if (!isGone()) return
    const { top, bottom } = card.value!.getBoundingClientRect()
    if (bottom > 0 && top < innerHeight) slid = performance.now()
  })
}
