import { useTimeoutFn } from '@vueuse/core'
import { onMounted, onScopeDispose, watch } from 'vue'
import { useAuthStore } from '@/store/auth'
import { useMe } from './useMe'
import { useShown } from './useShown'

// The page sends its own first requests before the person is refreshed.
const REFRESH_DELAY = 100

/** Refreshes whoever is signed in, and whoever signs in while the page is open. */
function useRefresh() {
  const { fetchMe, myid, loggedIn } = useMe()
  const shown = useShown()
  const { start } = useTimeoutFn(() => fetchMe(['me', 'groups']), REFRESH_DELAY, { immediate: false })
  watch(
    [myid, loggedIn, shown],
    () => {
      if (loggedIn.value && shown.value) start()
    },
    { immediate: true },
  )
}

/** For pages that need somebody signed in: while nobody is, the login dialog stays open. */
export function useLoginRequired() {
  const auth = useAuthStore()
  const { loggedIn } = useMe()
  const shown = useShown()

  function demand(isNeeded: boolean) {
    auth.setNeedsLogin(isNeeded)
    auth.setForceLogin(isNeeded && !loggedIn.value)
  }
  onMounted(() => {
    demand(true)
    watch(shown, demand, { flush: 'sync' })
    watch(loggedIn, () => shown.value && demand(true))
  })
  onScopeDispose(() => shown.value && demand(false))
  useRefresh()
}

/** For pages that work signed out too. */
export function useLoginOptional() {
  const auth = useAuthStore()
  onMounted(() => {
    if (auth.forceLogin) auth.setForceLogin(false)
  })
  useRefresh()
}
