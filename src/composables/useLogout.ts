import { ref } from 'vue'
import { useRouter } from 'vue-router'
import { useAuthStore } from '@/store/auth'
import { logFailure } from '@/utils/logFailure'
import { forgetVisited } from './forgetVisited'
import { mayLeave } from './useAskBeforeLeaving'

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
