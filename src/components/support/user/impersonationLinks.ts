/** The links that sign in as somebody: on the live site, and on the development site if one is given. */
export function impersonationLinks(loginlink: string | null | undefined, developmentSite: string) {
  if (!loginlink) return []

  const live = {
    label: 'Impersonate - must right-click and open in Incognito/Private window',
    href: loginlink,
  }
  if (!developmentSite) return [live]

  const site = developmentSite.replace(/\/$/, '')
  const host = site.replace(/^\w+:\/\//, '')
  return [live, { label: `Impersonate (${host})`, href: loginlink.replace(/http.*\?u/, () => `${site}/?u`) }]
}
