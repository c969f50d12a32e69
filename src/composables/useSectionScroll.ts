import { useTimeoutFn } from '@vueuse/core'
import { useRoute } from 'vue-router'

// Long pages need a moment to finish their layout.
const SETTLING = 500

/** Brings the section that the address names into view. */
export function useSectionScroll() {
  const { hash } = useRoute()
  useTimeoutFn(() => {
    if (hash) document.getElementById(hash.slice(1))?.scrollIntoView({ behavior: 'smooth' })
  }, SETTLING)
}
