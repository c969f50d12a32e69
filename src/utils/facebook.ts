import { settings } from './settings'

export const facebookPageAddress = (id: string) => `${settings.facebook}/${encodeURIComponent(id)}`

/** The server's page that links a community to a Facebook page. It opens outside the app. */
export const relinkAddress = (groupid: number) =>
  `${settings.apiHost || location.origin}/facebook/facebook_request.php?type=Page&groupid=${groupid}`
