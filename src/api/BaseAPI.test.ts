import { inspect } from 'node:util'
import { AxiosError, type InternalAxiosRequestConfig } from 'axios'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { PersistentSession } from '@/records/user'
import { BaseAPI } from './BaseAPI'
import { APIError, MaintenanceError, NetworkError, SupersededError } from './errors'
import { createHttp, type ApiSession } from './http'

class TestAPI extends BaseAPI {
  read = (params?: object | null, logError?: boolean) => this.$get('/thing', params, logError)
  write = (data?: object) => this.$patch('/thing', data ?? {})
  signIn = () => this.$post('/session', {})
}

type Reply = object | string | null | Error | number

/** A server that gives one reply after another, and keeps the requests. */
function setUp(...replies: Reply[]) {
  const held: { persistent?: PersistentSession; pushAccepted: number | null } = {
    persistent: { id: 1, series: 'a', token: 't' },
    pushAccepted: null,
  }
  const session: ApiSession = {
    restored: Promise.resolve(),
    persistent: () => held.persistent,
    sessionId: () => undefined,
    pushAccepted: () => held.pushAccepted,
    signedOut: vi.fn(() => (held.persistent = undefined)),
  }
  const http = createHttp(session)
  const sent: InternalAxiosRequestConfig[] = []
  const arriving = vi.fn()
  http.defaults.adapter = async (config) => {
    sent.push(config)
    const reply = replies[sent.length - 1]
    arriving()
    if (reply instanceof Error) throw Object.assign(reply, { config })
    const status = typeof reply === 'number' ? reply : 200
    const response = { data: status === 200 ? reply : '', status, statusText: '', headers: {}, config }
    if (status >= 300) throw new AxiosError(`status code ${status}`, 'ERR_BAD_RESPONSE', config, {}, response)
    return response
  }
  return { api: new TestAPI(http, session), held, session, sent, http, arriving }
}

const offline = () => new AxiosError('Network Error', 'ERR_NETWORK')
const signedOut = { ret: 1, status: 'Not logged in' }

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockImplementation(() => {})
})
afterEach(() => vi.useRealTimers())

/** Settles a request, the pause before its second try included. */
async function settle<Result>(request: Promise<Result>) {
  const outcome = request.catch((error) => error)
  await vi.advanceTimersByTimeAsync(2000)
  return outcome
}

describe('what is sent', () => {
  it('adds the flags to the query, encodes it once, and carries the session', async () => {
    const { api, sent, held, http } = setUp({ ret: 0 })
    held.pushAccepted = 2
    await api.read({ search: 'a & b #1+1', components: ['me', 'work'], context: null })
    const url = new URL(http.getUri(sent[0]), 'http://network')
    expect([...url.searchParams]).toEqual([
      ['search', 'a & b #1+1'],
      ['components[0]', 'me'],
      ['components[1]', 'work'],
      ['tendrix', 'true'],
      ['app', 'true'],
      ['pushAccepted', 'true'],
    ])
    expect(sent[0]!.headers.get('Authorization')).toBe('Velmo {"id":1,"series":"a","token":"t"}')
  })

  it('sends every change as a POST with the flags in its body', async () => {
    const { api, sent } = setUp({ ret: 0 })
    await api.write({ id: 5 })
    expect(sent[0]!.method).toBe('post')
    expect(sent[0]!.headers.get('X-HTTP-Method-Override')).toBe('PATCH')
    expect(JSON.parse(sent[0]!.data)).toEqual({ id: 5, tendrix: true, app: true })
  })
})

describe('what comes back', () => {
  it.each<[string, Reply[], unknown]>([
    ['accepts ret 0', [{ ret: 0, id: 1 }], { ret: 0, id: 1 }],
    ['accepts ret 999', [{ ret: 999 }], { ret: 999 }],
    ['refuses any other ret', [{ ret: 3, status: 'No' }], APIError],
    ['refuses text', ['<html>'], APIError],
    ['does not try again after an HTTP failure', [500, { ret: 0 }], APIError],
    ['knows maintenance', [{ ret: 111, status: 'Back soon' }], MaintenanceError],
    ['tries again when the network failed', [offline(), { ret: 0 }], { ret: 0 }],
    ['tries again after an empty answer', [null, { ret: 0 }], { ret: 0 }],
    ['gives up after the second empty answer', [null, null], APIError],
    ['gives up when the network failed twice', [offline(), offline()], NetworkError],
  ])('%s', async (_, replies, expected) => {
    const { api } = setUp(...replies)
    const outcome = await settle(api.read())
    if (typeof expected === 'function') expect(outcome).toBeInstanceOf(expected)
    else expect(outcome).toEqual(expected)
  })

  it('waits for ever only where the page is left, and goes on when the browser brings it back', async () => {
    const cut = () => new AxiosError('Request aborted', 'ECONNABORTED')
    expect(await settle(setUp(cut(), cut()).api.read())).toBeInstanceOf(NetworkError)

    const done = vi.fn()
    dispatchEvent(new Event('pagehide'))
    void setUp(cut(), { ret: 0 }).api.read().then(done, done)
    await vi.advanceTimersByTimeAsync(10_000)
    expect(done).not.toHaveBeenCalled()
    dispatchEvent(new Event('pageshow'))
    await vi.advanceTimersByTimeAsync(2000)
    expect(done).toHaveBeenCalledWith({ ret: 0 })
  })

  it('passes every ret of a POST to /session to its caller', async () => {
    const { api } = setUp({ ret: 3, status: 'Wrong password' })
    expect(await api.signIn()).toMatchObject({ ret: 3 })
  })

  it.each<[string, Reply]>([
    ['refused', { ret: 3, status: 'No' }],
    ['failed', 500],
    ['lost', offline()],
  ])('says and throws nothing of a request that was %s but its path and outcome', async (_, reply) => {
    const { api } = setUp(reply, reply)
    const error = await settle(api.write({ password: 'secret' }))
    expect(error).toBeInstanceOf(Error)
    expect(inspect([error, vi.mocked(console.log).mock.calls], { depth: null })).not.toContain('secret')
  })
})

describe('an expired session', () => {
  it('clears the user, answers a read, and refuses a change', async () => {
    const { api, session, held } = setUp(signedOut, signedOut)
    expect(await api.read()).toEqual(signedOut)
    expect(session.signedOut).toHaveBeenCalledOnce()
    held.persistent = { id: 1, series: 'a', token: 't' }
    expect(await settle(api.write())).toBeInstanceOf(APIError)
  })

  it('does not undo a sign-in that happened since the request left', async () => {
    const { api, session, held, arriving } = setUp(signedOut)
    arriving.mockImplementation(() => (held.persistent = { id: 1, series: 'b', token: 't' }))
    await settle(api.read())
    expect(session.signedOut).not.toHaveBeenCalled()
  })

  it("keeps the last person's data from the next", async () => {
    const { api, held, arriving } = setUp({ ret: 0, secret: true })
    arriving.mockImplementation(() => (held.persistent = { id: 2, series: 'b', token: 't' }))
    expect(await settle(api.read())).toBeInstanceOf(SupersededError)
  })
})
