/*
 * Checks how BaseAPI sends requests, repeats them and turns their answers into results or errors.
 * Each test gives `setUp` a list of replies, which a replaced axios adapter hands out in order, so
 * the real client code runs without a network. The adapter and the fake session share `held`,
 * through which a test changes who is signed in while a request is under way. Time is faked, so a
 * test that waits for timeouts or repeats must go through `settle` or advance the timers itself.
 */
import { inspect } from 'node:util'
import { AxiosError, CanceledError, type AxiosProgressEvent, type InternalAxiosRequestConfig } from 'axios'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { BaseAPI } from './BaseAPI'
import { APIError, MaintenanceError, NetworkError, OutcomeUnknownError, SupersededError } from './errors'
import { createHttp, type ApiSession } from './http'

/**
 * Gives each way of sending a short name, so that a table of tests can pick one by its key.
 */
class TestAPI extends BaseAPI {
  read = (params?: object | null, logError?: boolean) => this.$get('/thing', params, logError)
  write = (data?: object) => this.$patch('/thing', data ?? {})
  create = () => this.$postOnce('/thing', {})
  lookUp = () => this.$getDirect('/thing', { id: 5 })
  signIn = () => this.$post('/session', {})
}

/** An answer that takes some seconds, and of which a piece arrives every second unless it is silent. */
class Slow {
  constructor(
    readonly seconds: number,
    readonly silent = false,
  ) {}

  arrive({ signal, onDownloadProgress }: InternalAxiosRequestConfig) {
    return new Promise((resolve, reject) => {
      // Axios leaves it to the adapter to stop a running request. Without this, an abort would go
      // unnoticed until the answer came.
      signal?.addEventListener?.('abort', () => reject(new CanceledError()))
      // An answer of 100 seconds reports progress 99 times, a silent one not at all.
      for (let second = 1; second < this.seconds && !this.silent; second++) {
        setTimeout(() => onDownloadProgress?.({} as AxiosProgressEvent), second * 1000)
      }
      setTimeout(() => resolve({ ret: 0 }), this.seconds * 1000)
    })
  }
}

const signedIn = (id: number, series: string) => ({ id, persistent: { id, series, token: 't' } })

/**
 * A number is an HTTP status, an Error a request that got no answer, and anything else the body of
 * a 200. A Slow is an object too, and is waited for first.
 */
type Reply = object | string | null | Error | number

/** A server that gives one reply after another, and keeps the requests. */
function setUp(...replies: Reply[]) {
  const held: { user?: ReturnType<ApiSession['user']>; pushAccepted: number | null } = {
    user: signedIn(1, 'a'),
    pushAccepted: null,
  }
  const session: ApiSession = {
    restored: Promise.resolve(),
    // Read anew at each call, so a test can replace the user between the sending of a request and
    // its answer.
    user: () => held.user,
    sessionId: () => undefined,
    pushAccepted: () => held.pushAccepted,
    check: vi.fn(async () => {}),
    suspended: () => false,
    maintenance: vi.fn(),
    transferred: vi.fn(),
    signedOut: vi.fn(() => (held.user = undefined)),
  }
  const http = createHttp(session)
  const sent: InternalAxiosRequestConfig[] = []
  const arriving = vi.fn()
  http.defaults.adapter = async (config) => {
    sent.push(config)
    const next = replies[sent.length - 1]
    const reply = next instanceof Slow ? await next.arrive(config) : next
    // Runs when the reply is ready but before the client sees it. A mock put here changes the
    // session in just that gap.
    arriving()
    // Axios errors carry the request's config, and with it the body. The test that looks for a
    // leaked password depends on that.
    if (reply instanceof Error) throw Object.assign(reply, { config })
    const status = typeof reply === 'number' ? reply : 200
    const response = { data: status === 200 ? reply : '', status, statusText: '', headers: {}, config }
    // Rejecting a bad status is the adapter's task in axios, so a replaced adapter has to do it
    // itself.
    if (status >= 300) throw new AxiosError(`status code ${status}`, 'ERR_BAD_RESPONSE', config, {}, response)
    return response
  }
  return { api: new TestAPI(http, session), held, session, sent, http, arriving }
}

const offline = () => new AxiosError('Network Error', 'ERR_NETWORK')
const signedOut = { ret: 1, status: 'Not logged in' }

beforeEach(() => {
  vi.useFakeTimers()
  // Keeps the output quiet and also records the calls, which one test searches for secrets.
  vi.spyOn(console, 'log').mockImplementation(() => {})
})
afterEach(() => vi.useRealTimers())

/** Settles a request, its timeouts and the pause before its second try included. */
async function settle<Result>(request: Promise<Result>) {
  // The failure becomes a plain value before the timers run, as it would otherwise count as an
  // unhandled rejection meanwhile.
  const outcome = request.catch((error) => error)
  await vi.runAllTimersAsync()
  return outcome
}

describe('what is sent', () => {
  it('adds the flags to the query, encodes it once, and carries the session', async () => {
    const { api, sent, held, http } = setUp({ ret: 0 })
    held.pushAccepted = 2
    await api.read({ search: 'a & b #1+1', components: ['me', 'work'], context: null })
    const url = new URL(http.getUri(sent[0]), 'http://network')
    // The null is left out, the array gets an index for each entry, and the 2 arrives as a mere
    // `true`. Had the search been encoded twice, decoding it once would leave percent signs in it.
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

it('sends a direct request once, with only its own fields', async () => {
  const { api, sent } = setUp(offline(), { ret: 0 })
  expect(await settle(api.lookUp())).toBeInstanceOf(NetworkError)
  // One entry means that the second reply was never asked for.
  expect(sent.map(({ params }) => params)).toEqual([{ id: 5 }])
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
    // An expected class is a function and is compared by type, an expected answer by its content.
    if (typeof expected === 'function') expect(outcome).toBeInstanceOf(expected)
    else expect(outcome).toEqual(expected)
  })

  it('suspends a request that leaving the page aborted, and resumes it when the page is restored', async () => {
    const cut = () => new AxiosError('Request aborted', 'ECONNABORTED')
    // For contrast, the same error without a `pagehide` before it counts as a failed network.
    expect(await settle(setUp(cut(), cut()).api.read())).toBeInstanceOf(NetworkError)

    const done = vi.fn()
    dispatchEvent(new Event('pagehide'))
    void setUp(cut(), { ret: 0 }).api.read().then(done, done)
    // Far longer than a repeat would take, so the request is really waiting and not just pausing.
    await vi.advanceTimersByTimeAsync(10_000)
    expect(done).not.toHaveBeenCalled()
    dispatchEvent(new Event('pageshow'))
    await vi.advanceTimersByTimeAsync(2000)
    expect(done).toHaveBeenCalledWith({ ret: 0 })
  })

  it('passes every ret of a POST to /session to its caller', async () => {
    // The same ret becomes an APIError for other requests.
    const { api } = setUp({ ret: 3, status: 'Wrong password' })
    expect(await api.signIn()).toMatchObject({ ret: 3 })
  })

  it.each<[string, Reply]>([
    ['refused', { ret: 3, status: 'No' }],
    ['failed', 500],
    ['lost', offline()],
  ])('logs and throws only the path and outcome of a request that was %s', async (_, reply) => {
    // Given twice, because the lost request is sent again.
    const { api } = setUp(reply, reply)
    const error = await settle(api.write({ password: 'secret' }))
    expect(error).toBeInstanceOf(Error)
    // Unlimited depth also reaches a config or cause nested inside the error.
    expect(inspect([error, vi.mocked(console.log).mock.calls], { depth: null })).not.toContain('secret')
  })
})

describe('a missing answer', () => {
  // Can serve both tries, since each call of `arrive` sets its own timers.
  const silence = new Slow(600, true)
  const refused = { ret: 3, status: 'Done already' }

  // The columns are the title, the method, the replies, the class of the outcome and the number of
  // requests sent. The changes of 59 and 61 seconds lie on both sides of the time limit.
  it.each<[string, 'read' | 'write' | 'create', Reply[], unknown, number]>([
    ['a slow read goes on while data arrives', 'read', [new Slow(100)], Object, 1],
    ['a silent read is repeated', 'read', [silence, silence], NetworkError, 2],
    ['a change gets longer than a read', 'write', [new Slow(59, true)], Object, 1],
    ['a change is unknown after a minute', 'write', [new Slow(61, true)], OutcomeUnknownError, 1],
    ['a lost change is repeated', 'write', [offline(), { ret: 0 }], Object, 2],
    ['a refused repeat may have been done before', 'write', [offline(), refused], OutcomeUnknownError, 2],
    ['a refused repeat of a read is a refusal', 'read', [offline(), refused], APIError, 2],
    ['a lost creation is not repeated', 'create', [offline()], OutcomeUnknownError, 1],
    ['nor is one with an empty answer', 'create', [null], OutcomeUnknownError, 1],
    ['nor is one that a gateway gave up on', 'create', [504], OutcomeUnknownError, 1],
    ['a change is unknown after a crash of the server', 'write', [500], OutcomeUnknownError, 1],
    ['so is one that is answered with a page', 'write', ['<html>'], OutcomeUnknownError, 1],
    ['so is one that is lost twice', 'write', [offline(), offline()], OutcomeUnknownError, 2],
    ['so is one whose repeat meets a crash', 'write', [offline(), 500], OutcomeUnknownError, 2],
    ['a change that the server does not take is refused', 'create', [413], APIError, 1],
  ])('%s', async (_, request, replies, type, attempts) => {
    const { api, sent } = setUp(...replies)
    // Compares the exact class, so a subclass of the expected error fails. A plain answer has the
    // constructor Object.
    expect((await settle(api[request]())).constructor).toBe(type)
    expect(sent).toHaveLength(attempts)
  })

  it('is a plain failure when the device was offline', async () => {
    const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
    expect(await settle(setUp(offline()).api.create())).toBeInstanceOf(NetworkError)
    // With the device online, the same two replies leave the outcome unknown. Offline, the first
    // try can't have reached the server, so the refusal of the second is believed.
    expect(await settle(setUp(offline(), refused).api.write())).toBeInstanceOf(APIError)
    online.mockRestore()
  })

  it('is not asked for again in the name of the next person', async () => {
    const { api, held, sent, arriving } = setUp(offline(), { ret: 0 })
    // The user changes as the first try fails, so the repeat would go out with another person's
    // session.
    arriving.mockImplementation(() => (held.user = signedIn(2, 'b')))
    expect(await settle(api.signIn())).toBeInstanceOf(SupersededError)
    expect(sent).toHaveLength(1)
  })
})

it.each(['read', 'signIn'] as const)(
  'announces maintenance whoever catches the failure of %s',
  async (request) => {
    const { api, session } = setUp({ ret: 111, status: 'Back soon' })
    // `settle` swallows the failure, as a caller might, and the session must be told all the same.
    await settle(api[request]())
    expect(session.maintenance).toHaveBeenCalledOnce()
  },
)

describe('an expired session', () => {
  it('clears the user, answers a read, and refuses a change', async () => {
    const { api, session, held } = setUp(signedOut, signedOut)
    expect(await api.read()).toEqual(signedOut)
    expect(session.signedOut).toHaveBeenCalledOnce()
    // The read has cleared the user, so the change needs a new one whose session can expire.
    held.user = signedIn(1, 'a')
    expect(await settle(api.write())).toBeInstanceOf(APIError)
  })

  it("gives no visitor's answers to a page that waits for the next sign-in", async () => {
    const { api, session, held, sent } = setUp(signedOut)
    // Signing out clears the user, which suspends the session from then on. The first read is
    // superseded by its own answer, and the second is never sent.
    session.suspended = () => !held.user
    expect(await settle(api.read())).toBeInstanceOf(SupersededError)
    expect(await settle(api.read())).toBeInstanceOf(SupersededError)
    expect(sent).toHaveLength(1)
  })

  it("is looked for when a read is refused, as a visitor can't see all", async () => {
    const refused = { ret: 3, status: 'No such thing' }
    const { api, session, held } = setUp(refused, refused)
    expect(await settle(api.read())).toBeInstanceOf(APIError)
    // The first check left the user in place, so the refusal stood. This one finds the session
    // gone, so the same refusal says nothing about what the user may see.
    session.check = async () => (held.user = undefined)
    expect(await settle(api.read())).toBeInstanceOf(SupersededError)
  })

  it('does not undo a sign-in that happened since the request left', async () => {
    const { api, session, held, arriving } = setUp(signedOut)
    // The same person with another series, so the expired answer belongs to a session that is no
    // longer in use.
    arriving.mockImplementation(() => (held.user = signedIn(1, 'b')))
    await settle(api.read())
    expect(session.signedOut).not.toHaveBeenCalled()
  })

  it('is renewed without losing what was asked for before', async () => {
    const { api, held, arriving } = setUp({ ret: 0, mine: true }, offline(), { ret: 0 })
    // Each arrival renews the series, from `a` to `a+` and on, while the id stays 1. The id
    // decides whether an answer still counts and whether a lost change may be repeated.
    arriving.mockImplementation(() => (held.user = signedIn(1, `${held.user?.persistent?.series}+`)))
    expect(await api.read()).toMatchObject({ mine: true })
    expect(await settle(api.write())).toEqual({ ret: 0 })
  })

  it("keeps the last person's data from the next", async () => {
    const { api, held, arriving } = setUp({ ret: 0, secret: true })
    // Here the id changes too, so even a successful answer must not reach the caller.
    arriving.mockImplementation(() => (held.user = signedIn(2, 'b')))
    expect(await settle(api.read())).toBeInstanceOf(SupersededError)
  })
})
