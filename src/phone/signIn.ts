import { appAddress } from '@/utils/paths'
import { settings } from '@/utils/settings'
import { leave } from './links'
import { isPhone, platform, PhoneError } from './platform'

const YAHOO_STATE = 'yahoostate'

/** Why a sign-in with Apple fails when its answer holds no token. */
export const NO_APPLE_TOKEN = 'no token'

/** What the server takes for a sign-in with Apple. Names and address come with the first one only. */
export interface AppleCredentials {
  identityToken: string
  user: string
  email: string | null
  fullName: { givenName: string | null; familyName: string | null }
}

/** Each provider shows its own dialog. There is no time limit: the person may still be typing there. */
async function signInWith<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  if (!navigator.onLine) throw new PhoneError('No connection')
  try {
    return await ask()
  } catch (error) {
    if (error instanceof PhoneError) throw error
    const reason = error instanceof Error ? error.message : String(error)
    throw new PhoneError(/cancel|1001/i.test(reason) ? 'Cancelled' : reason, { cause: error })
  }
}

/** Resolves to Google's token for the person. */
export async function signInWithGoogle(): Promise<string> {
  const { googleClient, googleClientIos } = settings
  if (!isPhone() || !googleClient) throw new PhoneError('Signing in with Google works in the phone app only.')
  return signInWith(async () => {
    const { SocialLogin } = await import('@capgo/capacitor-social-login')
    await SocialLogin.initialize({
      google: { webClientId: googleClient, iOSServerClientId: googleClient, iOSClientId: googleClientIos },
    })
    const { result } = await SocialLogin.login({ provider: 'google', options: {} })
    if (!('idToken' in result) || !result.idToken) throw new PhoneError('Google gave no token')
    return result.idToken
  })
}

export async function signInWithApple(): Promise<AppleCredentials> {
  if (platform() !== 'ios') throw new PhoneError('Signing in with Apple works on iPhones and iPads only.')
  return signInWith(async () => {
    const { SocialLogin } = await import('@capgo/capacitor-social-login')
    await SocialLogin.initialize({ apple: {} })
    const { result } = await SocialLogin.login({ provider: 'apple', options: { scopes: ['email', 'name'] } })
    if (!result.idToken) throw new PhoneError(NO_APPLE_TOKEN)
    const { user, email, givenName, familyName } = result.profile
    return { identityToken: result.idToken, user, email, fullName: { givenName, familyName } }
  })
}

/**
 * Resolves to the code that the server exchanges for a session. A browser leaves the page instead, and Yahoo
 * comes back to `/yahoologin`.
 */
export async function signInWithYahoo(returnPath: string): Promise<string> {
  const { yahooAddress, yahooClient } = settings
  if (!yahooAddress || !yahooClient) throw new PhoneError("Signing in with Yahoo isn't set up here.")
  if (!navigator.onLine) throw new PhoneError('No connection')

  const state = crypto.randomUUID()
  sessionStorage.setItem(YAHOO_STATE, state)
  const returnPage = `${appAddress()}/yahoologin`
  const query = new URLSearchParams({
    client_id: yahooClient,
    redirect_uri: `${returnPage}?returnto=${encodeURIComponent(returnPath)}`,
    response_type: 'code',
    language: 'en-us',
    scope: 'sdpp-w',
    state,
  })
  const address = `${yahooAddress}?${query}`
  if (!isPhone()) {
    leave(() => location.assign(address))
    // After Back, the browser may show the page as it was when it was left.
    await new Promise((resolve) => addEventListener('pageshow', resolve, { once: true }))
    throw new PhoneError('Cancelled')
  }

  const answer = await openUntil(address, returnPage)
  const code = answer?.get('code')
  if (!code || !isOwnYahooSignIn(answer?.get('state'))) {
    throw new PhoneError(answer?.get('error') ?? 'Yahoo permission not given or failed')
  }
  return code
}

/** Whether a return from Yahoo belongs to a sign-in started here; a forged one would open another's account. */
export function isOwnYahooSignIn(state: unknown): boolean {
  const own = sessionStorage.getItem(YAHOO_STATE)
  sessionStorage.removeItem(YAHOO_STATE)
  return !!own && state === own
}

/** Offers a password to the browser's own store, so that it can fill it in the next time. */
export async function rememberPassword({ email, password }: { email: string; password: string }) {
  try {
    const offer = { password: { id: email, password } } as CredentialCreationOptions
    const credential = await navigator.credentials?.create(offer)
    if (credential) await navigator.credentials.store(credential)
  } catch (error) {
    console.log('Password not remembered', error)
  }
}

/** Shows a page in the in-app browser until it reaches an address, and resolves to that address's query. */
async function openUntil(address: string, end: string): Promise<URLSearchParams | undefined> {
  const { InAppBrowser } = await import('@capgo/inappbrowser')
  try {
    return await new Promise((resolve, reject) => {
      void InAppBrowser.addListener('urlChangeEvent', ({ url }) => {
        if (url.startsWith(`${end}?`)) resolve(new URL(url).searchParams)
      })
      void InAppBrowser.addListener('closeEvent', () => resolve(undefined))
      InAppBrowser.openWebView({ url: address, title: 'Yahoo' }).catch(reject)
    })
  } finally {
    await InAppBrowser.removeAllListeners()
    await InAppBrowser.close().catch(() => {})
  }
}
