import { useEventListener } from '@vueuse/core'
import { connected } from '@/api/connection'
import { isExpectedLeave, leave } from '@/phone'
import { showOffline } from '@/utils/toasts'
import { isChangeUnderWay } from './useChange'
import { DISCARD, useConfirm } from './useConfirm'

let wouldLoseText = () => false

/** Whether a reload would lose something typed, or end a change before all of it is sent. */
export const wouldLoseChanges = () => isChangeUnderWay() || wouldLoseText()

/** Has the browser ask whether to leave. Chromium before version 119 looks only at the return value. */
export function askBrowser(event: BeforeUnloadEvent) {
  event.preventDefault()
  event.returnValue = true
}

/** Has the browser ask before a reload, or the end of the tab, while `check` finds something typed that would be lost. */
export function useCheckBeforeReload(check: () => boolean) {
  wouldLoseText = check
  useEventListener(window, 'beforeunload', (event) => {
    if (!isExpectedLeave() && wouldLoseChanges()) askBrowser(event)
  })
}

/** Returns a function that loads the app anew, after a question if something typed would be lost. */
export function useReload() {
  const { confirm } = useConfirm()
  return async () => {
    // The browser's own error page would take the place of the app.
    if (!connected.value || !navigator.onLine) return showOffline()
    const question = { ...DISCARD, message: 'You have typed something that is not sent yet.' }
    // The browser itself asks about a change that is on its way.
    if (!wouldLoseText()) location.reload()
    else if (await confirm(question)) leave(() => location.reload())
  }
}
