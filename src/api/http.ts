import axios, { type AxiosInstance } from 'axios'
import type { Me } from '@/records/user'
import { encodeQuery } from '@/utils/encodeQuery'
import { settings } from '@/utils/settings'
import { readAnswer } from './readAnswer'

/** What the server clients must know of the session. The app hands it down, so that they need no store. */
export interface ApiSession {
  /** Settles once the saved state, and the session in it, is back. */
  restored: Promise<unknown>
  /** Who is signed in. */
  user: () => Pick<Me, 'id' | 'persistent' | 'systemrole'> | null | undefined
  /** The id that phones without cookies send. */
  sessionId: () => string | undefined
  pushAccepted: () => number | null | undefined
  /** Asks the server whether it still knows the session. */
  check: () => Promise<unknown>
  /** The server no longer knows the session. */
  signedOut: () => void
  /** The sign-in has expired under a page that stays mounted until its owner signs in again. */
  suspended: () => boolean
  /** The server is down for maintenance. */
  maintenance: () => void
  /** Takes note of whether a request was answered. */
  transferred: (isAnswered: boolean) => void
}

export const MAINTENANCE = 111

export const isSignedOut = (body: { ret?: number; status?: string } | undefined) =>
  body?.ret === 1 && body.status === 'Not logged in'

/** The header that carries the session. The server may renew it while the same person stays signed in. */
export function authorization(session: ApiSession): string | undefined {
  const persistent = session.user()?.persistent
  return persistent && `Velmo ${JSON.stringify(persistent)}`
}

export function createHttp(session: ApiSession): AxiosInstance {
  const http = axios.create({
    paramsSerializer: { serialize: encodeQuery },
    // The server sets no such cookie, and looking for it holds each request back until the page is idle.
    withXSRFToken: false,
  })

  http.interceptors.request.use((request) => {
    const header = authorization(session)
    if (header) request.headers.set('Authorization', header)
    return request
  })

  http.interceptors.response.use((response) => {
    readAnswer(response.data)
    // An answer that comes late must not undo a sign-in that happened since its request left.
    const sent = response.config.headers.get('Authorization') ?? undefined
    if (isSignedOut(response.data) && sent === authorization(session)) session.signedOut()
    if (response.data?.ret === MAINTENANCE) session.maintenance()
    return response
  })

  return http
}

export const apiAddress = (path: string) => `${settings.apiHost}/api${path}`
