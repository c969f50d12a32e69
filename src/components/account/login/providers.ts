import type { Credentials } from '@/api/SessionAPI'
import { platform, signInWithApple, signInWithGoogle, signInWithYahoo } from '@/phone'
import type { LoginType } from '@/store/auth'
import type { IconName } from '@/utils/icons'

/** Somebody outside the network who can vouch for a person. */
export interface Provider {
  label: string
  icon: IconName
  /** What the next dialog reminds people of. */
  loginType?: LoginType
  /** Matches the addresses whose owners have an account there. */
  addresses?: RegExp
  /** Comes before the reason when it fails. */
  complaint: string
  /** Asks the provider; resolves to what the server takes for a password. */
  prove: (page: string) => Promise<Credentials>
}

const apple: Provider = {
  label: 'Sign in with Apple',
  icon: 'brands/apple',
  complaint: 'Apple login error: ',
  prove: async () => ({ applelogin: true, applecredentials: await signInWithApple() }),
}

const google: Provider = {
  label: 'Sign in with Google',
  icon: 'brands/google',
  loginType: 'Google',
  addresses: /gmail|googlemail/i,
  complaint: 'Google login error ',
  prove: async () => ({ googlelogin: true, googlejwt: await signInWithGoogle() }),
}

const yahoo: Provider = {
  label: 'Continue with Yahoo',
  icon: 'brands/yahoo',
  loginType: 'Yahoo',
  addresses: /yahoo/i,
  complaint: 'Yahoo login failed: ',
  prove: async (page) => ({ yahoocodelogin: await signInWithYahoo(page) }),
}

/** Apple's own way works on its own phones only. */
export const providers = () => (platform() === 'ios' ? [apple, google, yahoo] : [google, yahoo])

export const providersOf = (email: string) => providers().filter(({ addresses }) => addresses?.test(email))
