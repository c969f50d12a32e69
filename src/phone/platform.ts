type Platform = 'ios' | 'android' | 'web'

// A phone's web view puts its bridge here before the page starts; a browser has none.
const bridge = () => (globalThis as { Capacitor?: { getPlatform?: () => Platform } }).Capacitor

export const platform = (): Platform => bridge()?.getPlatform?.() ?? 'web'
export const isPhone = () => platform() !== 'web'

/** What this device can't do, or didn't. The message is fit to show. */
export class PhoneError extends Error {
  override name = 'PhoneError'
}
