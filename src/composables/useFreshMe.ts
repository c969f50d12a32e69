import { useTimeoutFn } from '@vueuse/core'
import { watch } from 'vue'
import { firstPageLoaded } from '@/api/firstPage'
import { useMe } from './useMe'
import { useShown } from './useShown'

// The page sends its own first requests before the person is refreshed.
const REFRESH_DELAY = 100

/**
 * Refreshes whoever is signed in: at once, whenever somebody signs in or comes back to the page, and when what `trigger`
 * returns changes.
 */
export function useFreshMe(trigger: () => unknown = () => undefined) {
  const { fetchMe, myid, loggedIn } = useMe()
  async function refresh() {
    await firstPageLoaded()
    if (loggedIn.value) await fetchMe(['me', 'groups'])
  }
  const { start } = useTimeoutFn(refresh, REFRESH_DELAY, { immediate: false })
  const shown = useShown()
  watch([myid, loggedIn, shown, trigger], () => loggedIn.value && shown.value && start(), { immediate: true })
}
