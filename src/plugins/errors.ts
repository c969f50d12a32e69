import type { App } from 'vue'
import type { Router } from 'vue-router'
import { showError } from '@/composables/showError'
import { isMissingCode } from '@/utils/isMissingCode'
import { reportCrash } from '@/utils/telemetry'

/** Called for every answer that says so, whatever the screen that asked does with its failure. */
export function openMaintenancePage(router: Router) {
  if (router.currentRoute.value.path !== '/maintenance') void router.push('/maintenance')
}

/**
 * Handles the errors that no screen catches: a failed request becomes a toast, and anything else is reported
 * and goes to the previous handler.
 */
export function catchErrors(app: App) {
  const earlier = app.config.errorHandler

  app.config.errorHandler = (error, screen, where) => {
    if (isMissingCode(error) || showError(error)) return
    console.error(error, where)
    reportCrash(error)
    earlier?.(error, screen, where)
  }

  // Errors outside of components, such as those of timers and map events.
  addEventListener('error', ({ error }) => reportCrash(error))

  // Unhandled rejections, such as those of a poll or a background refresh.
  addEventListener('unhandledrejection', (event) => {
    event.preventDefault()
    app.config.errorHandler!(event.reason, null, 'unhandled rejection')
  })
}
