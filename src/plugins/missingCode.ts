import { START_LOCATION, type RouteLocationNormalized, type Router } from 'vue-router'
import { wouldLoseChanges } from '@/composables/useReload'
import { isMissingCode } from '@/utils/isMissingCode'
import { showOffline, showToast } from '@/utils/toasts'

/**
 * Asks for a file once more, past the browser's cache, which may hold a page in its place. Safari also needs that before it
 * tries to load the file as code again.
 */
const askAgain = (address: string) => fetch(address, { cache: 'reload' }).catch(() => undefined)

/** Whether the server has no such script any more. Many answer with `index.html` instead. */
async function isGone(script: string) {
  const answer = await askAgain(script)
  return !!answer && answer.status < 500 && !/javascript/.test(answer.headers.get('Content-Type') ?? '')
}

/**
 * Decides what happens when code can't be loaded. Without a connection the page stays, and the same press works later. If
 * the server has a new version of the app, the page that is wanted is loaded anew, unless something would be lost.
 */
export function handleMissingCode(router: Router) {
  const wanted = new WeakMap<object, RouteLocationNormalized>()
  router.onError((error, to) => isMissingCode(error) && wanted.set(error, to))

  async function respond(error: Error) {
    // Safari doesn't name the script.
    const [script = location.href] = /https?:\S+/.exec(error.message) ?? []
    const hasNewVersion = await isGone(script)
    const page = wanted.get(error)
    const address = page?.fullPath ?? location.pathname + location.search
    const isStart = router.currentRoute.value === START_LOCATION

    if (!hasNewVersion) return showOffline(isStart ? address : undefined)
    // The browser may have kept an old `index.html` for the wanted page, or for this one, to which Back leads. It would ask
    // for the old files again.
    await Promise.all([askAgain(address), askAgain(location.href)])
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

  addEventListener('vite:preloadError', ({ payload }) => {
    if (isMissingCode(payload)) void respond(payload)
  })

  const askForPreload = ({ target }: Event) => {
    if (target instanceof HTMLLinkElement) void askAgain(target.href)
  }
  addEventListener('error', askForPreload, { capture: true })
}
