import { shallowRef } from 'vue'
import { onePerFrame } from '@/utils/onePerFrame'
import { useBreakpoint } from './useBreakpoint'

/**
 * For a card that takes a phone more than one frame to draw: turns true in a later frame, in which the card draws
 * the rest. On a wide screen it is true at once.
 */
export function useSecondFrame() {
  const reached = shallowRef(useBreakpoint().wide.value)
  if (!reached.value) onePerFrame(() => (reached.value = true))
  return reached
}
