import { onScopeDispose, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { isNavigationFailure, NavigationFailureType, type Router } from 'vue-router'

// How to close each open dialog, the topmost last.
const closers = new Set<() => void>()

/** Has Back and links close a dialog while it is `open`. */
export function useCloseOnNavigation(open: MaybeRefOrGetter<boolean>, close: () => void) {
  watch(
    () => toValue(open),
    (isOpen) => (isOpen ? closers.add(close) : closers.delete(close)),
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => closers.delete(close))
}

/** Returns whether there was one to close. */
export function closeTopDialog() {
  const close = [...closers].at(-1)
  close?.()
  return !!close
}

/** Back closes the topmost dialog and stays on the page. A link closes all of them and is followed. */
export function closeDialogsOnNavigation(router: Router) {
  const { history } = router.options
  let wentBack = false

  history.listen((_to, _from, { delta }) => (wentBack = delta < 0))

  router.beforeEach(() => {
    const closed = wentBack && closeTopDialog()
    wentBack = false
    return !closed
  })

  router.afterEach((_to, _from, failure) => {
    // A page that only corrects its own address keeps its dialogs.
    const followed = failure
      ? isNavigationFailure(failure, NavigationFailureType.duplicated)
      : !history.state.replaced
    if (followed) [...closers].forEach((close) => close())
  })
}
