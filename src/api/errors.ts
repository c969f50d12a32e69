import { isSignedOut } from './http'

// Errors are logged, so they name the request but never hold its data, such as passwords or the session.

export interface FailedRequest {
  path: string
  method: string
}

export interface FailedResponse {
  status?: number
  data?: { ret?: number; status?: string }
}

/** The server refused a request, or answered something that can't be used. */
export class APIError extends Error {
  override name = 'APIError'

  constructor(
    readonly request: FailedRequest,
    readonly response: FailedResponse,
    message: string,
  ) {
    super(message)
  }
}

/** The server could not be reached, or its answer never came. */
export class NetworkError extends Error {
  override name = 'NetworkError'
}

export const isNetworkError = (error: unknown) => error instanceof NetworkError

/** A change was sent, and whether the server made it is not known. Sending it again could make it twice. */
export class OutcomeUnknownError extends Error {
  override name = 'OutcomeUnknownError'

  constructor(
    message?: string,
    /** Tells people what to do, where the usual text doesn't fit. */
    readonly advice?: string,
  ) {
    super(message)
  }
}

export const isOutcomeUnknown = (error: unknown): error is OutcomeUnknownError =>
  error instanceof OutcomeUnknownError

/** The server said that all went well, but left out what was asked for. The message names the field. */
export class MissingPayloadError extends Error {
  override name = 'MissingPayloadError'
}

/** The same where it is the server's way to say that the record no longer exists. */
export class GoneError extends MissingPayloadError {
  override name = 'GoneError'
}

/** The server refused: the record doesn't exist, or this person may not see it. An expired sign-in doesn't count. */
export const isRefusal = (error: unknown) =>
  error instanceof GoneError ||
  (error instanceof APIError &&
    error.response.status === 200 &&
    !!error.response.data?.ret &&
    !isSignedOut(error.response.data))

/** The server has taken a change as a visitor's, because the sign-in had ended. */
export class SignedOutError extends Error {
  override name = 'SignedOutError'
}

/** The server has refused a change because nobody is signed in, perhaps any more. */
export const isSignInNeeded = (error: unknown) =>
  error instanceof SignedOutError || (error instanceof APIError && isSignedOut(error.response.data))

/** The server is down for maintenance; the message is its own. The maintenance page is opening already. */
export class MaintenanceError extends Error {
  override name = 'MaintenanceError'
}

/** The app's own reason for not doing something, in words fit to show. */
export class ExplainedError extends Error {
  override name = 'ExplainedError'
}

/** The answer was meant for somebody who has signed out meanwhile. Nobody needs to be told. */
export class SupersededError extends Error {
  override name = 'SupersededError'
}

class Refusal extends Error {
  constructor(
    readonly ret: number,
    readonly status: string,
  ) {
    super(status)
  }
}

export class LoginError extends Refusal {
  override name = 'LoginError'
}

export class SignUpError extends Refusal {
  override name = 'SignUpError'
}

/** The server's reason for a refusal, where it gave one that can be shown. */
export function reasonOf(error: unknown): string | undefined {
  if (error instanceof APIError) return error.response.data?.status
  if (error instanceof Refusal) return error.status
  if (error instanceof ExplainedError) return error.message
  if (error instanceof MaintenanceError) return error.message || undefined
  if (error instanceof GoneError) return "That isn't there any more."
}

/** The message to show for a failure. */
export function explain(error: unknown, otherwise = 'Something went wrong. Please try again.'): string {
  if (isNetworkError(error)) return 'We could not reach the server. Are you online?'
  if (isOutcomeUnknown(error)) {
    return (
      error.advice ??
      "The server's answer didn't arrive, so this may have gone through. Please check before you try again."
    )
  }
  return reasonOf(error) || otherwise
}
