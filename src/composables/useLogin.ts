import { onMounted, watch } from 'vue'
import { useTimeoutFn } from '@vueuse/core'
import { useAuthStore } from '@/store/auth'
import { useMe } from './useMe'

// The page sends its own first requests before the person is refreshed.
const REFRESH_DELAY = 100

/** Refreshes whoever is signed in, and whoever signs in while the page is open. */
function useRefresh() {
  const { fetchMe, myid } = useMe()
  const { start } = useTimeoutFn(() => fetchMe(['me', 'groups']), REFRESH_DELAY, { immediate: false })
  watch(
    myid,
    (id) => {
      if (id) start()
    },
    { immediate: true },
  )
}

/** For pages that need somebody signed in: while nobody is, the login dialog stays open. */
export function useLoginRequired() {
  const auth = useAuthStore()
  const { me } = useMe()
  onMounted(() => watch(me, () => auth.setForceLogin(!me.value), { immediate: true }))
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
