import type { UserComponent } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useMiscStore } from '@/store/misc'
import { logFailure } from '@/utils/logFailure'

/**
 * Returns a function that refreshes parts of one's own record.
 *
 *     await fetchMe(['groups'])        // waits only if the groups were never fetched
 *     await fetchMe(['groups'], true)  // always waits for the server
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
    /** The parts to wait for. */
    const awaited = hitServer
      ? components
      : asked.filter((component) => component !== 'me' && auth.user && !auth.user[component])
    const running = awaited.map((component) => underWay.get(component))

    if (hitServer && running.every(Boolean)) {
      await Promise.all(running)
      return
    }

    const answer = fetch(components)
    if (awaited.some((_, i) => !running[i])) await answer
    else {
      answer.catch(logFailure('Background refresh failed'))
      await Promise.all(running)
    }
  }
}
