import { settings } from './settings'

/** Where the app's pages can be opened from outside. */
export const appAddress = () => settings.site || location.origin

/** The full address of a page of the members' website. */
export const memberSiteAddress = (path = '') => `https://${settings.memberSite}${path}`

/** The page of a community, by its short name or its id. */
export const explorePath = (group: string | number) => `/explore/${encodeURIComponent(group)}`

export const shortUrl = (name: string) => `https://${settings.shortLinkHost}/${encodeURIComponent(name)}`

/** The path inside the app that a link from outside names. A link to anywhere else has none. */
export function pathInside(link: string): string | undefined {
  const site = appAddress()
  try {
    const { origin, pathname, search, hash } = new URL(link, site)
    return origin === new URL(site).origin ? pathname.replace(/^\/+/, '/') + search + hash : undefined
  } catch {
    return undefined
  }
}
