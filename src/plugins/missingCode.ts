import { START_LOCATION, type RouteLocationNormalized, type Router } from 'vue-router'
import { wouldLoseChanges } from '@/composables/useReload'
import { MissingFile, onSlowCode } from '@/utils/fetchFirst'
import { isMissingCode } from '@/utils/isMissingCode'
import { showOffline, showToast } from '@/utils/toasts'

/** Asks for a page once more, past the browser's cache, which may hold one that names files of the last version. */
const askAgain = (address: string) => fetch(address, { cache: 'reload' }).catch(() => undefined)

/**
 * Decides what happens when code can't be loaded. Without a connection the page stays, and the same press works later. If
 * the server answers, it has a new version of the app: the page that is wanted is loaded anew, unless something would be
 * lost.
 */
export function handleMissingCode(router: Router) {
  const wanted = new WeakMap<object, RouteLocationNormalized>()
  router.onError((error, to) => isMissingCode(error) && wanted.set(error, to))

  async function respond(error: Error) {
    const isStart = router.currentRoute.value === START_LOCATION
    // With its host, since a path that begins with two slashes would lead to another site.
    const here = location.origin + location.pathname + location.search
    const isOffline = error instanceof MissingFile && !error.isGone
    // Back leads here.
    const answer = isOffline ? undefined : await askAgain(here)
    if (!answer || answer.status >= 500) return showOffline(isStart ? here : undefined)

    const page = wanted.get(error)
    const address = page ? location.origin + page.fullPath : here
    await askAgain(address)
    const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
    if (isStart && visit?.type !== 'reload') location.reload()
    else if (page && !isStart && !wouldLoseChanges()) location.assign(address)
    else {
      showToast({
        title: 'There is a new version of the app',
        // It may stay until after what was typed has been sent.
        text: 'Please load it to go on. If you have typed something here, send or copy it first.',
        variant: 'info',
        reload: address,
      })
    }
  }

  onSlowCode((until) =>
    showToast({ title: 'Loading...', text: 'This takes longer than usual.', variant: 'info', until }),
  )

  addEventListener('vite:preloadError', ({ payload }) => {
    if (isMissingCode(payload)) void respond(payload)
  })
}
