import { useAuthStore } from '@/store/auth'
import { useMe } from './useMe'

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
