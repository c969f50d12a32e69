import { createSharedComposable, useBreakpoints } from '@vueuse/core'
import { computed } from 'vue'

export type Breakpoint = 'xs' | 'sm' | 'md' | 'lg' | 'xl'

const WIDTHS = { sm: 576, md: 768, lg: 992, xl: 1200 }

/** The width class of the screen; all that ask share its media queries. */
export const useBreakpoint = createSharedComposable(() => {
  const breakpoints = useBreakpoints(WIDTHS)
  const active = breakpoints.active()
  const breakpoint = computed<Breakpoint>(() => active.value || 'xs')

  return {
    breakpoint,
    /** There is room for columns. */
    wide: breakpoints.greaterOrEqual('lg'),
    /** Whether the screen is at least of the small width class, at the moment of the call. */
    sm: () => breakpoint.value !== 'xs',
  }
})
