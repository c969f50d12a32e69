import {
  APIError,
  explain,
  isNetworkError,
  isOutcomeUnknown,
  isSignInNeeded,
  MaintenanceError,
  MissingPayloadError,
  reasonOf,
  SupersededError,
} from '@/api/errors'
import { PhoneError } from '@/phone'
import { useAuthStore } from '@/store/auth'
import { FAILURE, showToast } from '@/utils/toasts'

/**
 * Opens the login dialog, over any other, if a change has failed for want of a sign-in. Afterwards the same press works.
 * `sentBy` is who was signed in when the change began, which may have been with a read that got a visitor's answer.
 */
export function askToSignIn(error: unknown, sentBy?: number): boolean {
  const hasExpired = !!sentBy && !isOutcomeUnknown(error) && !useAuthStore().user
  const isNeeded = isSignInNeeded(error) || hasExpired
  if (isNeeded) useAuthStore().offerLogin()
  return isNeeded
}

/**
 * Tells of a failure in a toast: what may have been done, why the server refused, or else that something went wrong.
 * For a change of several steps, `done` says which of them succeeded. `name` is that of the record, which may be out of
 * view by then. Returns false for an error of the app itself.
 */
export function showError(error: unknown, done = '', name?: string | null): boolean {
  const show = (title: string, text: string) =>
    showToast({
      title,
      text: `${name ? `"${name}": ` : ''}${`${done} ${text}`.trim()}`,
      variant: 'danger',
      failed: name ?? undefined,
    })

  // The maintenance page is opening, and an answer for somebody who has signed out concerns nobody.
  if (error instanceof SupersededError || error instanceof MaintenanceError || askToSignIn(error)) return true
  if (isOutcomeUnknown(error)) show('Please check', explain(error))
  else if (reasonOf(error)) {
    show(done ? 'That was only partly done' : 'That was not done', explain(error))
  } else if (error instanceof PhoneError) show('Sorry', error.message)
  else if (isNetworkError(error)) show('Sorry, that did not work', `${explain(error)} Please try again.`)
  else if (error instanceof APIError || error instanceof MissingPayloadError) {
    show(FAILURE.title, FAILURE.text)
  } else return false
  return true
}
