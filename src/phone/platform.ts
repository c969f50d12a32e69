type Platform = 'ios' | 'android' | 'web'

// A phone's web view injects its bridge here before the page starts; a browser has none.
const bridge = () => (globalThis as { Capacitor?: { getPlatform?: () => Platform } }).Capacitor

export const platform = (): Platform => bridge()?.getPlatform?.() ?? 'web'
export const isPhone = () => platform() !== 'web'

/** A device feature is missing or has failed. The message can be shown to the user. */
export class PhoneError extends Error {
  override name = 'PhoneError'
}
