import { settings } from '@/utils/settings'

/** The full address of a picture or document on the files host. */
export const fileAddress = (path: string) => new URL(`${settings.filesHost}${path}`, location.origin).href

/** The full address of a page of the members' website. */
export const websiteAddress = (path = '') => `https://${settings.memberSite}${path}`

export const withoutScheme = (address: string) => address.replace(/^https?:\/\//, '')
