import type { App } from 'vue'
import type { Router } from 'vue-router'
import {
  APIError,
  explain,
  isNetworkError,
  isOutcomeUnknown,
  MaintenanceError,
  MissingPayloadError,
  SupersededError,
} from '@/api/errors'
import { PhoneError } from '@/phone'
import { showFailure, showToast } from '@/utils/toasts'

/** Called for every answer that says so, whatever the screen that asked does with its failure. */
export function openMaintenancePage(router: Router) {
  if (router.currentRoute.value.path !== '/maintenance') void router.push('/maintenance')
}

/**
 * The last stop of every failure that a screen doesn't handle itself: failed requests become a toast, and
 * what is left goes to the handler that was there before.
 */
export function catchErrors(app: App) {
  const earlier = app.config.errorHandler

  app.config.errorHandler = (error, screen, where) => {
    if (error instanceof SupersededError || error instanceof MaintenanceError) return
    if (isOutcomeUnknown(error))
      return showToast({ title: 'Please check', text: explain(error), variant: 'danger' })
    if (error instanceof APIError || error instanceof MissingPayloadError || isNetworkError(error)) {
      return showFailure()
    }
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
