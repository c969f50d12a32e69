import { computed } from 'vue'
import { useRoute } from 'vue-router'

/** Whether the page at the current address is only for people who are signed in. */
export function useNeedsLogin() {
  const route = useRoute()
  return computed(() => !!route.meta.needsLogin || route.meta.layout === 'tendrix')
}
