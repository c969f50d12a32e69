import { usePreferredReducedMotion, useTimeoutFn } from '@vueuse/core'
import { onScopeDispose } from 'vue'
import { isNavigationFailure, NavigationFailureType, useRoute, useRouter } from 'vue-router'
import { useShown } from '@/composables/useShown'

// Long pages need a moment to finish their layout.
const SETTLING_MS = 500

/** Brings the section that the address names into view: on arrival, and after each link within the page. */
export function useSectionScroll() {
  const route = useRoute()
  const shown = useShown()
  const motion = usePreferredReducedMotion()

  function scrollTo(hash: string) {
    const behavior = motion.value === 'reduce' ? 'auto' : 'smooth'
    document.getElementById(hash.slice(1))?.scrollIntoView({ behavior })
  }

  useTimeoutFn(() => {
    // A page that is not at its top was scrolled by the reader, or by Back to where they left off.
    if (window.scrollY === 0) scrollTo(route.hash)
  }, SETTLING_MS)

  // Unlike a watcher, this also runs when the same link is followed twice.
  onScopeDispose(
    useRouter().afterEach((to, from, failure) => {
      // Back is aborted when it only closes a dialog.
      const isAborted = isNavigationFailure(failure, NavigationFailureType.aborted)
      if (!shown.value || to.path !== from.path || isAborted) return
      if (to.hash) scrollTo(to.hash)
      else window.scrollTo({ top: 0 })
    }),
  )
}
