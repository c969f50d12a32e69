import { until } from '@vueuse/core'
import { useApi } from '@/api'
import { isRefusal } from '@/api/errors'
import { useDialog } from '@/composables/useDialog'
import { useMe } from '@/composables/useMe'
import { useShown } from '@/composables/useShown'
import { useAuthStore } from '@/store/auth'
import { logFailure } from '@/utils/logFailure'

// Kept so that a second try after a failed sign-in doesn't ask for a password that was never shown.
const passwords = new Map<string, string>()

/** Signs in a visitor of whom at most the address is known: a new one is registered, anybody else must log in. */
export function useVisitorSignIn() {
  const api = useApi()
  const auth = useAuthStore()
  const { loggedIn } = useMe()
  const shown = useShown()
  const welcome = useDialog(() => import('@/components/account/login/WelcomeModal.vue'), {
    outlivesOpener: true,
  })

  /** Resolves to the new account's password, or to nothing for an address that has an account. */
  async function register(email: string) {
    try {
      return (await api.user.add(email, false)).password
    } catch (error) {
      if (!isRefusal(error)) throw error
    }
  }

  let welcomed: Promise<unknown> | undefined

  /**
   * Resolves once the visitor is signed in, or has given up logging in. The welcome of a new account asks how often to
   * mail about its communities, so it waits for `join`.
   */
  async function signIn(email: string | null | undefined, join: () => Promise<unknown>) {
    const password = email && (passwords.get(email) ?? (await register(email)))
    auth.setLoggedInEver(true)
    if (password) {
      passwords.set(email, password)
      await auth.login({ email, password })
      passwords.delete(email)
      await join().catch(logFailure('Community not joined yet'))
      welcomed = welcome.open({ password })
    } else {
      auth.setForceLogin(true, email || null)
      // Back closes the post's dialog, which lies below the login.
      await until(() => loggedIn.value || !auth.forceLogin || !shown.value).toBe(true)
      auth.setForceLogin(false)
    }
  }

  /** Runs a step as soon as no welcome is open that a new member must read first. */
  function afterWelcome(step: () => void) {
    if (welcomed) void welcomed.then(step)
    else step()
  }

  return { signIn, afterWelcome }
}
