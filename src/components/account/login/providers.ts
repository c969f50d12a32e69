import type { Credentials } from '@/api/SessionAPI'
import { NO_APPLE_TOKEN, platform, signInWithApple, signInWithGoogle, signInWithYahoo } from '@/phone'
import type { LoginType } from '@/store/auth'
import type { IconName } from '@/utils/icons'
import { settings } from '@/utils/settings'

/** An external sign-in provider. */
export interface Provider {
  label: string
  icon: IconName
  /** Whether it can work on this device, and the network has an account for it. */
  works: () => boolean
  /** The sign-in method that the dialog mentions next time. */
  loginType?: LoginType
  /** Matches the addresses whose owners have an account there. */
  addresses?: RegExp
  describeFailure: (reason: string) => string
  /** Signs in at the provider; resolves to the credentials for our server. */
  prove: (page: string) => Promise<Credentials>
}

const apple: Provider = {
  label: 'Sign in with Apple',
  icon: 'brands/apple',
  works: () => platform() === 'ios',
  describeFailure: (reason) =>
    reason === NO_APPLE_TOKEN ? 'Apple login fail: no token' : `Apple login error: ${reason}`,
  prove: async () => ({ applelogin: true, applecredentials: await signInWithApple() }),
}

const google: Provider = {
  label: 'Sign in with Google',
  icon: 'brands/google',
  works: () =>
    platform() !== 'web' &&
    !!settings.googleClient &&
    (platform() === 'android' || !!settings.googleClientIos),
  loginType: 'Google',
  addresses: /gmail|googlemail/i,
  describeFailure: (reason) => `Google login error ${reason}`,
  prove: async () => ({ googlelogin: true, googlejwt: await signInWithGoogle() }),
}

const yahoo: Provider = {
  label: 'Continue with Yahoo',
  icon: 'brands/yahoo',
  works: () => !!settings.yahooAddress && !!settings.yahooClient,
  loginType: 'Yahoo',
  addresses: /yahoo/i,
  describeFailure: (reason) => `Yahoo login failed: ${reason}`,
  prove: async (page) => ({ yahoocodelogin: await signInWithYahoo(page) }),
}

export const providers = () => [apple, google, yahoo].filter(({ works }) => works())

export const providersOf = (email: string) => providers().filter(({ addresses }) => addresses?.test(email))
