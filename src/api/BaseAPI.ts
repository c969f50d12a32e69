import { isAxiosError, type AxiosInstance } from 'axios'
import type { Answer } from '@/records/common'
import { reportFailure } from '@/utils/telemetry'
import { APIError, MaintenanceError, NetworkError, SupersededError } from './errors'
import { apiAddress, authorization, isSignedOut, type ApiSession } from './http'

const RETRY_DELAY = 2000
// A question that nobody answers is asked again. A change is not: it may have been made.
const TIMEOUT_MS = 30_000
const MAINTENANCE = 111

/** Whether a refusal is reported; a function decides it from the answer, which is absent when none came. */
export type LogError = boolean | ((body?: Partial<Answer>) => boolean)

interface RequestRecord {
  params?: object | null
  data?: object
  headers?: Record<string, string>
}

interface Outcome {
  status?: number
  body?: Partial<Answer>
}

// Leaving the page cuts off what is under way. That is no failure, unless the browser brings the page back.
let leaving = false
addEventListener('pagehide', () => (leaving = true))
addEventListener('pageshow', () => (leaving = false))
const comeBack = () => new Promise((resolve) => addEventListener('pageshow', resolve, { once: true }))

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

  protected $postOverride<T>(verb: string, path: string, data?: object, logError: LogError = true) {
    return this.$request<T>('POST', path, { data, headers: { 'X-HTTP-Method-Override': verb } }, logError)
  }

  async $request<T>(
    method: 'GET' | 'POST',
    path: string,
    record: RequestRecord,
    logError: LogError = true,
  ): Promise<Answer & T> {
    await this.session.restored

    const request = this.complete(method, record)
    const sentBy = authorization(this.session)
    const { status, body } = await this.transfer(method, path, request)

    const ofSession = path === '/session' && method === 'POST'
    const signedOut = isSignedOut(body)
    const current = authorization(this.session)
    // Somebody else's data must not reach the stores of the person who is signed in now.
    if (sentBy && sentBy !== current && !ofSession && (current || !signedOut)) {
      throw new SupersededError(`${method} ${path}`)
    }

    const accepted = body?.ret === 0 || body?.ret === 999 || ofSession || (signedOut && method === 'GET')
    if (status === 200 && body && accepted) return body as Answer & T

    const ret = body?.ret || 'Unknown'
    const reason = body?.status || 'Unknown'
    console.log('Request refused', method, path, 'HTTP', status ?? null, 'ret', ret)
    if (ret === MAINTENANCE) throw new MaintenanceError(body?.status ?? '')

    if (!signedOut && (typeof logError === 'function' ? logError(body) : logError)) {
      reportFailure(`API request failed ${path} returned HTTP ${status ?? null} ret ${ret} status ${reason}`)
    }

    throw new APIError(
      { path, method },
      { status, data: body },
      `API Error ${method} ${path} -> ret: ${ret} status: ${reason}`,
    )
  }

  /** Adds what the server wants to know of the app to every request. */
  private complete(method: string, { params, data, headers }: RequestRecord) {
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

  private async transfer(method: string, path: string, request: object): Promise<Outcome> {
    const timeout = method === 'GET' ? TIMEOUT_MS : 0
    const send = async (): Promise<Outcome> => {
      try {
        const { status, data } = await this.http.request({
          ...request,
          method,
          url: apiAddress(path),
          timeout,
        })
        return { status, body: data || undefined }
      } catch (error) {
        console.log('Transfer failed', method, path, isAxiosError(error) ? error.code : error)
        if (leaving) await comeBack()
        if (isAxiosError(error) && !error.response) throw new NetworkError(`${method} ${path}`)
        return {}
      }
    }

    try {
      const outcome = await send()
      const { status, body } = outcome
      if (!status || typeof body === 'string' || body?.ret !== undefined) return outcome
      console.log('Empty answer', method, path)
    } catch {
      // A phone between two networks finds the next one within moments.
    }
    await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY))
    return send()
  }
}
