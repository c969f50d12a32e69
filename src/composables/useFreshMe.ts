import { useTimeoutFn } from '@vueuse/core'
import { watch } from 'vue'
import { firstPageLoaded } from '@/api/firstPage'
import { useAuthStore } from '@/store/auth'
import { useMe } from './useMe'
import { useShown } from './useShown'

// The page sends its own first requests before the person is refreshed.
const REFRESH_DELAY = 100
// The communities come with their outlines, which are large, and whoever joins or leaves one reads them again.
const GROUPS_FRESH_MS = 10 * 60_000

/**
 * Refreshes whoever is signed in: at once, whenever somebody signs in or comes back to the page, and when what `trigger`
 * returns changes.
 */
export function useFreshMe(trigger: () => unknown = () => undefined) {
  const auth = useAuthStore()
  const { fetchMe, myid, loggedIn } = useMe()
  async function refresh() {
    await firstPageLoaded()
    const areFresh = Date.now() - auth.groupsReadAt < GROUPS_FRESH_MS
    if (loggedIn.value) await fetchMe(areFresh ? ['me'] : ['me', 'groups'])
  }
  const { start } = useTimeoutFn(refresh, REFRESH_DELAY, { immediate: false })
  const shown = useShown()
  watch([myid, loggedIn, shown, trigger], () => loggedIn.value && shown.value && start(), { immediate: true })
}
