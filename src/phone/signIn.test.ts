/*
 * Tests signing in with Google, Apple and Yahoo on a pretended iPhone, with both plugins mocked.
 * For Google and Apple the mocked `login` supplies the answer. For Yahoo the tests play the in-app
 * browser: they wait until it is opened, read the state and return address from its URL, then fire
 * the collected listeners as if the page had moved or closed.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { settings } from '@/utils/settings'
import { signInWithApple, signInWithGoogle, signInWithYahoo } from './signIn'

const { login, openWebView, listeners } = vi.hoisted(() => ({
  login: vi.fn(),
  openWebView: vi.fn(),
  listeners: {} as Record<string, (event: { url: string }) => void>,
}))

vi.mock('@capgo/capacitor-social-login', () => ({
  SocialLogin: { initialize: async () => {}, login },
}))
vi.mock('@capgo/inappbrowser', () => ({
  InAppBrowser: {
    addListener: async (name: string, listener: () => void) => (listeners[name] = listener),
    removeAllListeners: async () => {},
    close: async () => {},
    openWebView,
  },
}))

beforeEach(() => {
  vi.stubGlobal('Capacitor', { getPlatform: () => 'ios' })
  // Lets the ten-minute wait below pass at once.
  vi.useFakeTimers()
  login.mockReset()
  openWebView.mockReset().mockResolvedValue(undefined)
  Object.assign(settings, {
    googleClient: 'app',
    yahooAddress: 'https://yahoo.test/oauth2/request_auth',
    yahooClient: 'app',
    site: 'https://trovana.test',
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('can be tried again after an answer without a token, and waits as long as the person takes', async () => {
  login.mockResolvedValueOnce({ result: { idToken: null } })
  await expect(signInWithGoogle()).rejects.toThrow('Google gave no token')

  const TEN_MINUTES = 600_000
  // The third argument of `setTimeout` is handed to `resolve`, so the token arrives only after ten
  // minutes.
  login.mockImplementationOnce(
    () => new Promise((resolve) => setTimeout(resolve, TEN_MINUTES, { result: { idToken: 'token' } })),
  )
  const token = signInWithGoogle()
  // The plugin is imported first, so `login` must have set its timer before the clock is moved on.
  await vi.waitFor(() => expect(login).toHaveBeenCalledTimes(2))
  await vi.advanceTimersByTimeAsync(TEN_MINUTES)
  expect(await token).toBe('token')
})

it.each([
  ['The operation failed. (AuthorizationError error 1001.)', 'Cancelled'],
  ['Not possible today', 'Not possible today'],
])('says why a sign-in with Apple failed: %s', async (reason, shown) => {
  login.mockRejectedValue(new Error(reason))
  await expect(signInWithApple()).rejects.toThrow(shown)
})

it('starts no sign-in without a connection, or with a provider that the phone lacks', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  // Each has what it needs to get past its earlier checks on platform and settings, so the
  // connection is what stops it.
  for (const signIn of [signInWithApple, signInWithGoogle, () => signInWithYahoo('/')]) {
    await expect(signIn()).rejects.toThrow('No connection')
  }
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' })
  // Still offline, but the platform is checked before the connection, hence this message.
  await expect(signInWithApple()).rejects.toThrow('iPhones')
  expect(login).not.toHaveBeenCalled()
  expect(openWebView).not.toHaveBeenCalled()
})

/** Starts a sign-in with Yahoo, and returns the parameters sent to Yahoo. */
async function startYahoo() {
  // Otherwise a call from an earlier start would end the wait below too soon.
  openWebView.mockClear()
  const code = signInWithYahoo('/message/7?a=1&b=2')
  // A refusal may come before the test awaits `code`; this keeps it from being reported as
  // unhandled, and the test still sees it.
  code.catch(() => {})
  await vi.waitFor(() => expect(openWebView).toHaveBeenCalled())
  const query = new URL(openWebView.mock.lastCall![0].url).searchParams
  return { code, state: query.get('state'), back: query.get('redirect_uri')! }
}

it('takes the code that Yahoo comes back with, and only for a sign-in that began here', async () => {
  const own = await startYahoo()
  // The path is encoded within the return address; otherwise its `&b=2` would be split off as a
  // separate parameter.
  expect(new URL(own.back).searchParams.get('returnto')).toBe('/message/7?a=1&b=2')
  // Not the return page, so the wait goes on.
  listeners.urlChangeEvent!({ url: 'https://yahoo.test/consent' })
  listeners.urlChangeEvent!({ url: `${own.back}&code=yes&state=${own.state}` })
  expect(await own.code).toBe('yes')

  const planted = await startYahoo()
  // The second start stored a new state, so the first one's no longer matches, and the code is
  // refused although present.
  listeners.urlChangeEvent!({ url: `${planted.back}&code=theirs&state=${own.state}` })
  await expect(planted.code).rejects.toThrow('Yahoo permission not given or failed')
})

it('gives up when the Yahoo window is closed, or Yahoo refuses', async () => {
  const closed = await startYahoo()
  // Closing gives no answer at all, so the general message is used; a refusal below brings its
  // own.
  listeners.closeEvent!({ url: '' })
  await expect(closed.code).rejects.toThrow('Yahoo permission not given or failed')

  const refused = await startYahoo()
  listeners.urlChangeEvent!({ url: `${refused.back}&error=access_denied` })
  await expect(refused.code).rejects.toThrow('access_denied')
})
