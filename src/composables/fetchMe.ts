import type { UserComponent } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useMiscStore } from '@/store/misc'
import { logFailure } from '@/utils/logFailure'

/**
 * Refreshes parts of one's own record. Without `hitServer`, it waits only for the missing parts and refreshes
 * the rest in the background. With it, it waits for the server, sharing requests that are already running.
 */
export function createFetchMe() {
  const auth = useAuthStore()
  const misc = useMiscStore()
  const underWay = new Map<UserComponent, Promise<void>>()

  function fetch(components: UserComponent[]) {
    const answer = auth.fetchUser({ components }).finally(() => {
      for (const component of components) {
        if (underWay.get(component) === answer) underWay.delete(component)
      }
    })
    for (const component of components) underWay.set(component, answer)
    return answer
  }

  return async function fetchMe(asked: UserComponent[], hitServer = false): Promise<void> {
    const components: UserComponent[] = misc.get('tendrix') ? asked : [...asked, 'expectedreplies']
    // Without `hitServer`, the added count of expected replies is never waited for.
    const missing = hitServer
      ? components
      : asked.filter((component) => component !== 'me' && auth.user && !auth.user[component])
    const joined = missing.map((component) => underWay.get(component))

    if (hitServer && joined.every(Boolean)) {
      await Promise.all(joined)
      return
    }

    const answer = fetch(components)
    if (missing.some((_, i) => !joined[i])) await answer
    else {
      answer.catch(logFailure('Background refresh failed'))
      await Promise.all(joined)
    }
  }
}
