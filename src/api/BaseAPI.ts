import { isAxiosError, type AxiosInstance } from 'axios'
import type { Answer } from '@/records/common'
import { reportFailure } from '@/utils/telemetry'
import {
  APIError,
  isOutcomeUnknown,
  MaintenanceError,
  NetworkError,
  OutcomeUnknownError,
  SupersededError,
} from './errors'
import { countRequest } from './firstPage'
import { apiAddress, authorization, isSignedOut, MAINTENANCE, type ApiSession } from './http'
import { idleTimeout } from './idleTimeout'

const RETRY_DELAY = 2000
// How long a transfer may go without any data arriving.
const TIMEOUT_MS = { GET: 30_000, POST: 60_000 }

type Method = 'GET' | 'POST'

/** Whether a refusal is reported; a function decides it from the answer, which is absent when none came. */
export type LogError = boolean | ((body?: Partial<Answer>) => boolean)

interface RequestRecord {
  params?: object | null
  data?: object
  headers?: Record<string, string>
  /** The request creates or sends something, so it is never repeated. */
  once?: boolean
  /** The request carries only its own fields. */
  direct?: boolean
}

interface Outcome {
  status?: number
  body?: Partial<Answer>
  /** Why no answer came. Only a request that was made offline is known not to have arrived. */
  failure?: 'offline' | 'timeout' | 'lost' | 'empty'
}

/** Whether the server may have made a change, although no answer says so. */
const mayBeDone = ({ status = 0, body, failure }: Outcome) =>
  body?.ret === undefined && failure !== 'offline' && !(status >= 400 && status < 500)

const override = (verb: string) => ({ 'X-HTTP-Method-Override': verb })

// Leaving the page aborts its requests, which counts as a failure only if the browser restores the page.
let leaving = false
addEventListener('pagehide', () => (leaving = true))
addEventListener('pageshow', () => (leaving = false))
const comeBack = () => new Promise((resolve) => addEventListener('pageshow', resolve, { once: true }))

/**
 * A request whose answer is lost is sent a second time. One that creates or sends something (a note, a mail,
 * a chat message) must use a method that ends in `Once`, and fails with `OutcomeUnknownError` instead.
 */
export class BaseAPI {
  constructor(
    protected readonly http: AxiosInstance,
    protected readonly session: ApiSession,
  ) {}

  protected $get<T = unknown>(path: string, params: object | null = {}, logError: LogError = true) {
    return this.$request<T>('GET', path, { params }, logError)
  }

  protected $post<T = unknown>(path: string, data?: object, logError: LogError = true) {
    return this.$request<T>('POST', path, { data }, logError)
  }

  protected $put<T = unknown>(path: string, data: object, logError: LogError = true) {
    return this.$postOverride<T>('PUT', path, data, logError)
  }

  protected $patch<T = unknown>(path: string, data: object, logError: LogError = true) {
    return this.$postOverride<T>('PATCH', path, data, logError)
  }

  protected $del<T = unknown>(path: string, data?: object, logError: LogError = true) {
    return this.$postOverride<T>('DELETE', path, data, logError)
  }

  protected $postOnce<T = unknown>(path: string, data: object, logError: LogError = true) {
    return this.$request<T>('POST', path, { data, once: true }, logError)
  }

  protected $putOnce<T = unknown>(path: string, data: object, logError: LogError = true) {
    return this.$request<T>('POST', path, { data, headers: override('PUT'), once: true }, logError)
  }

  protected $patchOnce<T = unknown>(path: string, data: object, logError: LogError = true) {
    return this.$request<T>('POST', path, { data, headers: override('PATCH'), once: true }, logError)
  }

  /** Some requests of single screens carry only their own fields, are sent once, and don't report a refusal. */
  protected $getDirect<T = unknown>(path: string, params: object) {
    return this.$request<T>('GET', path, { params, once: true, direct: true }, false)
  }

  protected $postDirect<T = unknown>(path: string, data: object) {
    return this.$request<T>('POST', path, { data, once: true, direct: true }, false)
  }

  protected $postOverride<T>(verb: string, path: string, data?: object, logError: LogError = true) {
    return this.$request<T>('POST', path, { data, headers: override(verb) }, logError)
  }

  /** For a change that does no harm when it is made again: nobody needs to check whether it was. */
  protected async $harmless<T>(request: Promise<T>): Promise<T> {
    try {
      return await request
    } catch (error) {
      throw isOutcomeUnknown(error) ? new NetworkError(error.message) : error
    }
  }

  /** For an answer that may be a visitor's, since that is how the server treats a session that has ended. */
  protected async $checkSession(sentBy: number) {
    await this.session.check()
    if (this.session.user()?.id !== sentBy) throw new SupersededError('The session has ended')
  }

  async $request<T>(
    method: Method,
    path: string,
    record: RequestRecord,
    logError: LogError = true,
  ): Promise<Answer & T> {
    await this.session.restored

    const sentBy = this.session.user()?.id
    const sentWith = authorization(this.session)
    this.dropReadIfSuspended(method, path)
    const { status, body, repeated } = await countRequest(this.transfer(method, path, record))
    const signedOut = isSignedOut(body)
    const isRefusedRead = method === 'GET' && !!body?.ret && ![999, MAINTENANCE].includes(body.ret)
    if (sentBy && isRefusedRead && !signedOut && path !== '/session') await this.$checkSession(sentBy)
    this.dropReadIfSuspended(method, path)

    const ofSession = path === '/session' && method === 'POST'
    const current = this.session.user()?.id
    // Neither another person's data nor a visitor's may reach the stores of whoever is signed in now.
    const isOutdated = signedOut ? current && sentWith !== authorization(this.session) : sentBy !== current
    if (sentBy && isOutdated && !ofSession) throw new SupersededError(`${method} ${path}`)

    const accepted = body?.ret === 0 || body?.ret === 999 || ofSession || (signedOut && method === 'GET')
    if (status === 200 && body && accepted) return body as Answer & T

    const ret = body?.ret || 'Unknown'
    const reason = body?.status || 'Unknown'
    console.log('Request refused', method, path, 'HTTP', status ?? null, 'ret', ret)
    if (ret === MAINTENANCE) throw new MaintenanceError(body?.status ?? '')
    // A refused retry may mean that the first attempt succeeded.
    if (repeated && !signedOut) throw new OutcomeUnknownError(`${method} ${path}`)

    if (!signedOut && (typeof logError === 'function' ? logError(body) : logError)) {
      reportFailure(`API request failed ${path} returned HTTP ${status ?? null} ret ${ret} status ${reason}`)
    }

    throw new APIError(
      { path, method },
      { status, data: body },
      `API Error ${method} ${path} -> ret: ${ret} status: ${reason}`,
    )
  }

  /** A visitor's answer would empty the lists of the hidden page, and drop what was typed in their cards. */
  private dropReadIfSuspended(method: Method, path: string) {
    if (method === 'GET' && this.session.suspended()) throw new SupersededError(`${method} ${path}`)
  }

  /** Adds what the server wants to know of the app to every request. */
  private complete(method: string, { params, data, headers, direct }: RequestRecord) {
    if (direct) return { params, data }
    const pushAccepted = this.session.pushAccepted()
    const flags = {
      tendrix: true,
      app: true,
      ...(pushAccepted ? { pushAccepted: pushAccepted === 2 } : {}),
    }
    const sessionId = this.session.sessionId()
    if (sessionId) headers = { ...headers, 'X-Velmo-PHP-Session': sessionId }

    return method === 'POST'
      ? { data: { ...data, ...flags }, headers }
      : { params: params ? { ...params, ...flags } : undefined, headers }
  }

  /** `repeated` says that the answer is to a change which the server may have received before. */
  private async transfer(
    method: Method,
    path: string,
    record: RequestRecord,
  ): Promise<Outcome & { repeated?: boolean }> {
    const name = `${method} ${path}`
    const request = this.complete(method, record)
    const sentBy = this.session.user()?.id
    const isChange = method === 'POST'

    const first = await this.attempt(method, path, request)
    const uncertain = isChange && mayBeDone(first)
    // A server that was too slow, or failed halfway, is not asked to do the same again.
    if (uncertain && (record.once || !first.failure || first.failure === 'timeout')) {
      if (first.status) reportFailure(`API request failed ${path} returned HTTP ${first.status} without ret`)
      throw new OutcomeUnknownError(name)
    }
    if (!first.failure) return first
    if (record.once) throw new NetworkError(name)

    // A phone that switches networks reconnects within moments.
    await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY))
    // The retry would go out as whoever is signed in by now. Only a visitor's read may do that.
    if (sentBy !== this.session.user()?.id && (sentBy || isChange)) throw new SupersededError(name)

    const second = await this.attempt(method, path, request)
    if (isChange && (mayBeDone(second) || (uncertain && second.failure))) throw new OutcomeUnknownError(name)
    if (second.failure && second.failure !== 'empty') throw new NetworkError(name)
    return { ...second, repeated: uncertain }
  }

  private async attempt(method: Method, path: string, request: object): Promise<Outcome> {
    const outcome = await this.exchange(method, path, request)
    this.session.transferred(!!outcome.status && outcome.status < 500)
    return outcome
  }

  private async exchange(method: Method, path: string, request: object): Promise<Outcome> {
    const offline = navigator.onLine === false
    const { signal, restart, stop } = idleTimeout(TIMEOUT_MS[method])
    try {
      const url = apiAddress(path)
      const { status, data } = await this.http
        .request({ ...request, method, url, signal, onDownloadProgress: restart })
        .finally(stop)
      const body = data || undefined
      if (typeof body === 'string' || body?.ret !== undefined) return { status, body }
      console.log('Empty answer', method, path)
      return { status, body, failure: 'empty' }
    } catch (error) {
      console.log('Transfer failed', method, path, isAxiosError(error) ? error.code : error)
      if (leaving) await comeBack()
      if (signal.aborted) return { failure: 'timeout' }
      if (!isAxiosError(error)) return {}
      return error.response ? { status: error.response.status } : { failure: offline ? 'offline' : 'lost' }
    }
  }
}
