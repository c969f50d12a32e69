// The settings of the build, read from the environment when it is made. Each default suits the sandbox
// network; what has no safe default is left empty, and the screens that need it do without.
const env = import.meta.env

const text = (name: string, fallback = ''): string => env[`TENDRIX_${name}`] || fallback

export const settings = {
  /** The host of the server's API, without a path. Empty: the host that serves the app. */
  apiHost: text('API_HOST'),
  /** The tiles of the maps. */
  tiles: text('TILES', '/tile/{z}/{x}/{y}.png'),
  /** The place search of the maps. */
  geocoder: text('GEOCODER', '/geocoder/api'),
  /** Who helps when the app fails. */
  supportEmail: text('SUPPORT_EMAIL', 'support@sandbox.test'),
  /** The charity's page at the payment provider. */
  fundraisingPage: text('FUNDRAISING_PAGE', 'https://donate.sandbox.test/'),
  /** The volunteers' wiki. */
  wiki: text('WIKI', 'https://wiki.sandbox.test'),
  /** The volunteers' forum. */
  forum: text('FORUM', 'https://forum.sandbox.test'),
  /** Takes reports of failed requests, one text each. Empty: nothing is reported. */
  reportUrl: text('REPORT_URL'),
  /** Takes page views: the pattern of the route, never its values. Empty: nothing is counted. */
  statisticsUrl: text('STATISTICS_URL'),
}

/** When the build was made. */
export const buildDate = __BUILD_DATE__
