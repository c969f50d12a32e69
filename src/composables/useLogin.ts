import { useTimeoutFn } from '@vueuse/core'
import { onMounted, onScopeDispose, ref, watch } from 'vue'
import { useRouter } from 'vue-router'
import { useAuthStore } from '@/store/auth'
import { logFailure } from '@/utils/logFailure'
import { mayLeave } from './useAskBeforeLeaving'
import { forgetVisited } from './forgetVisited'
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

/** Wraps an action that the server refuses to visitors: they get the login dialog instead, and the result is false. */
export function useSignInFirst<Result>(action: () => Result) {
  const auth = useAuthStore()
  const { loggedIn } = useMe()
  return () => {
    if (loggedIn.value) return action()
    auth.offerLogin()
    return false
  }
}

/** Signs out, and opens a page that needs no sign-in. `leaving` is true until the server has been told. */
export function useLogout(home: string) {
  const auth = useAuthStore()
  const router = useRouter()
  const leaving = ref(false)

  async function logOut() {
    if (!(await mayLeave())) return
    leaving.value = true
    // Without a network the server isn't told, but this device has forgotten the person all the same.
    await auth.logout().catch(logFailure('Signed out on this device only'))
    forgetVisited(router)
    await router.replace(home).finally(() => (leaving.value = false))
  }

  return { logOut, leaving }
}
