import { settings } from '@/utils/settings'

/** The full address of a picture or document on the files host. */
export const fileAddress = (path: string) => new URL(`${settings.filesHost}${path}`, location.origin).href

export const withoutScheme = (address: string) => address.replace(/^https?:\/\//, '')
