import { onScopeDispose, ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { isNavigationFailure, NavigationFailureType, type Router } from 'vue-router'
import { isPhone } from '@/phone'

// How to close each open dialog, the topmost last.
const closers = new Set<() => void>()

/** The state of the entry on show. */
let entry: { position?: number; isSecond?: boolean } | null = null

/**
 * On a tab's first page, Back would leave the app. So the history gets a second entry for it when a dialog opens there
 * for the first time. A phone's Back key first asks the app.
 */
function addSecondEntry() {
  const { state } = history
  if (isPhone() || state?.back !== null || state.isSecond) return
  // Safari's Back passes over an entry that was added before anybody has touched the page.
  if (!navigator.userActivation.hasBeenActive) return
  history.pushState({ ...state, isSecond: true }, '')
  entry = history.state
}

/** Has Back and links close a dialog while it is `open`. */
export function useCloseOnNavigation(open: MaybeRefOrGetter<boolean>, close: () => void) {
  watch(
    () => toValue(open),
    (isOpen) => {
      if (!isOpen) return void closers.delete(close)
      closers.add(close)
      addSecondEntry()
    },
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => closers.delete(close))
}

/** The page that says so covers what was open when the server went down for maintenance. */
export const isCovered = ref(false)
let covered: string | undefined

/** Returns whether there was one to close. */
export function closeTopDialog() {
  const close = [...closers].at(-1)
  close?.()
  return !!close
}

/** Call this before the router is created: for the router, the page's two entries are one, and it must not see this. */
export function watchSecondEntry() {
  // A dialog may have opened by itself.
  for (const type of ['click', 'input']) addEventListener(type, () => closers.size && addSecondEntry())
  addEventListener('popstate', (event) => {
    const left = entry
    entry = event.state
    if (entry?.position !== left?.position || entry?.isSecond === left?.isSecond) return
    event.stopImmediatePropagation()
    if (!left?.isSecond) return
    // Without a dialog Back leaves the page. Otherwise there may be another below, or one may be opened later.
    if (closeTopDialog()) history.forward()
    else history.back()
  })
}

/** Back closes the topmost dialog and stays on the page. A link closes all of them and is followed. */
export function closeDialogsOnNavigation(router: Router) {
  const { history } = router.options
  // A button that is disabled while it works loses the focus, and the dialog with it its Escape key.
  addEventListener('keydown', ({ key, target }) => {
    if (key === 'Escape' && target === document.body) closeTopDialog()
  })
  let wentBack = false
  let position = window.history.state?.position

  history.listen((_to, _from, { delta }) => (wentBack = delta < 0))

  router.beforeEach(() => {
    const closed = wentBack && !isCovered.value && closeTopDialog()
    wentBack = false
    return !closed
  })

  router.afterEach((to, from, failure) => {
    entry = window.history.state
    const isSameEntry = entry?.position === position
    position = entry?.position
    const isBack = to.fullPath === covered
    isCovered.value = to.path === '/maintenance'
    covered = isCovered.value ? (covered ?? from.fullPath) : undefined
    if (isCovered.value || isBack) return
    // A page that only corrects its own address keeps its dialogs.
    const followed = failure ? isNavigationFailure(failure, NavigationFailureType.duplicated) : !isSameEntry
    if (followed) [...closers].forEach((close) => close())
  })
}
