import { usePreferredReducedMotion, useTimeoutFn } from '@vueuse/core'
import { onScopeDispose } from 'vue'
import { useRoute, useRouter } from 'vue-router'

// Long pages need a moment to finish their layout.
const SETTLING_MS = 500

/** Brings the section that the address names into view: on arrival, and after each link within the page. */
export function useSectionScroll() {
  const route = useRoute()
  const motion = usePreferredReducedMotion()

  function scrollTo(hash: string) {
    const behavior = motion.value === 'reduce' ? 'auto' : 'smooth'
    document.getElementById(hash.slice(1))?.scrollIntoView({ behavior })
  }

  useTimeoutFn(() => scrollTo(route.hash), SETTLING_MS)

  // Unlike a watcher, this also runs when the same link is followed twice.
  onScopeDispose(
    useRouter().afterEach((to, from) => {
      if (to.path !== from.path) return
      if (to.hash) scrollTo(to.hash)
      else window.scrollTo({ top: 0 })
    }),
  )
}
