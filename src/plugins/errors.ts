import type { App } from 'vue'
import type { Router } from 'vue-router'
import { APIError, isNetworkError, MaintenanceError, SupersededError } from '@/api/errors'
import { PhoneError } from '@/phone'
import { showFailure, showToast } from '@/utils/toasts'

/**
 * The last stop of every failure that a screen doesn't handle itself: refused requests become a toast,
 * maintenance leads to its page, and what is left goes to the handler that was there before.
 */
export function catchErrors(app: App, router: Router) {
  const earlier = app.config.errorHandler

  app.config.errorHandler = (error, screen, where) => {
    if (error instanceof SupersededError) return
    if (error instanceof MaintenanceError) {
      if (router.currentRoute.value.path !== '/maintenance') void router.push('/maintenance')
      return
    }
    if (error instanceof APIError || isNetworkError(error)) return showFailure()
    if (error instanceof PhoneError) {
      return showToast({ title: 'Sorry', text: error.message, variant: 'danger' })
    }
    console.error(error, where)
    earlier?.(error, screen, where)
  }

  // The code of a dialog or a part of a page, which is loaded when somebody first wants it, didn't come.
  addEventListener('vite:preloadError', showFailure)

  // A promise that nobody waits for fails out here: a poll, a refresh in the background.
  addEventListener('unhandledrejection', (event) => {
    event.preventDefault()
    app.config.errorHandler!(event.reason, null, 'unhandled rejection')
  })
}
