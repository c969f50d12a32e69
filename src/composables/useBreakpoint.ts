import { breakpointsBootstrapV5, useBreakpoints } from '@vueuse/core'

/** Whether the screen is at least of the small width class, at the moment of the call. */
export function useBreakpoint() {
  const breakpoints = useBreakpoints(breakpointsBootstrapV5)
  return { sm: () => breakpoints.isGreaterOrEqual('sm') }
}
