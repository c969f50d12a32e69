import { mailto } from './emails'

// Addresses can come from users, so other schemes, above all scripts, are not opened.
const OPENABLE = /^(https?|mailto|tel|sms|whatsapp|market):/i

// What people type when they leave out the scheme.
const BARE_SITE = /^[\w-]+(\.[\w-]+)+(:\d+)?([/?#]|$)/
const EMAIL = /^[^\s@:/?#]+@[\w-]+(\.[\w-]+)+$/

/** The address in a form that the system can open, or nothing if it is unsafe. */
export function openable(address: string): string | undefined {
  const url = address.trim()
  if (OPENABLE.test(url)) return url
  if (EMAIL.test(url)) return mailto(url)
  return BARE_SITE.test(url) ? `https://${url}` : undefined
}
