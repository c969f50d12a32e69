import { computed } from 'vue'
import { useBreakpoint } from '@/composables/useBreakpoint'

/** The usual height of a post's card, whose picture stands above the text on phones and beside it elsewhere. */
export function usePostCardHeight() {
  const { sm } = useBreakpoint()
  return computed(() => (sm() ? 220 : 360))
}
