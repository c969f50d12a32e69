import { computed } from 'vue'
import { useMe } from './useMe'

/** Where "Home" leads on the members' pages. The app's own first page is the console, which is for moderators. */
export function useHomePath() {
  const { loggedIn, mod } = useMe()
  return computed(() => {
    if (mod.value) return '/'
    return loggedIn.value ? '/browse' : '/explore'
  })
}
