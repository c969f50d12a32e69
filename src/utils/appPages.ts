import { settings } from './settings'

/** The web pages of this app in the two stores. */
export const APP_PAGES = {
  android: `${settings.androidStore}/store/apps/details?id=${settings.androidApp}`,
  apple: `${settings.appleStore}/gb/app/id${settings.appleApp}`,
}
