import { useTimeoutFn } from '@vueuse/core'
import { watch } from 'vue'
import { useMe } from './useMe'

// The page sends its own first requests before the person is refreshed.
const REFRESH_DELAY = 100

/** Refreshes whoever is signed in: at once, whenever somebody signs in, and when what `trigger` returns changes. */
export function useFreshMe(trigger: () => unknown = () => undefined) {
  const { fetchMe, myid, loggedIn } = useMe()
  const { start } = useTimeoutFn(() => fetchMe(['me', 'groups']), REFRESH_DELAY, { immediate: false })
  watch([myid, loggedIn, trigger], () => loggedIn.value && start(), { immediate: true })
}
