import { settings } from './settings'

/** The path inside the app that a link from outside names. A link to anywhere else has none. */
export function pathInside(link: string): string | undefined {
  const site = settings.site || location.origin
  try {
    const { origin, pathname, search, hash } = new URL(link, site)
    return origin === new URL(site).origin ? pathname.replace(/^\/+/, '/') + search + hash : undefined
  } catch {
    return undefined
  }
}
