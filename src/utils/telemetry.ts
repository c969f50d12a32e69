import type { RouteLocationNormalized } from 'vue-router'
import { settings } from './settings'

const send = (url: string, text: string) => {
  if (url) navigator.sendBeacon(url, text)
}

/** Tells the volunteers who look after the app of a refused request. */
export const reportFailure = (text: string) => send(settings.reportUrl, text)

/** Counts a page view by the pattern of its route, since paths and queries can hold keys and ids. */
export const countPageView = ({ matched }: Pick<RouteLocationNormalized, 'matched'>) =>
  send(settings.statisticsUrl, matched.at(-1)?.path ?? '')

/** Labels this session for the session-replay service. */
export const tagSession = (name: 'browsepage' | 'builddate' | 'userid', value: string | number) =>
  send(settings.replayUrl, JSON.stringify({ [name]: value }))
