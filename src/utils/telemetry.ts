// The outside services that watch the app. Each is switched on by its setting, and gets nothing without it.
import type { RouteLocationNormalized } from 'vue-router'
import { logFailure } from './logFailure'
import { buildDate, settings } from './settings'

/** Tells the replay service which tags belong together. It lasts until the app is started again. */
const session = Math.random().toString(36).slice(2)
const reportedCrashes = new Set<string>()
let userid: number | undefined

function send(url: string, text: string) {
  try {
    if (url) navigator.sendBeacon(url, text)
  } catch (error) {
    logFailure('Telemetry not sent')(error)
  }
}

/** Names the signed-in person in all further reports. */
export function setReportedUser(id: number | undefined) {
  userid = id
}

/** Sends a failure to the error-reporting service. */
export const reportFailure = (message: string, stack?: string) =>
  send(settings.reportUrl, JSON.stringify({ message, stack, builddate: buildDate, isapp: 'TX', userid }))

/** Reports a programming error once in a run, and without its fields, which may hold what a request said. */
export function reportCrash(error: unknown) {
  if (!(error instanceof Error) || reportedCrashes.has(String(error))) return
  reportedCrashes.add(String(error))
  reportFailure(String(error), error.stack)
}

/** Counts a page view by the pattern of its route, since paths and queries can hold keys and ids. */
export const countPageView = ({ matched }: Pick<RouteLocationNormalized, 'matched'>) =>
  send(settings.statisticsUrl, matched.at(-1)?.path ?? '')

/** Labels this session for the session-replay service. */
export const tagSession = (name: 'browsepage' | 'builddate' | 'userid', value: string | number) =>
  send(settings.replayUrl, JSON.stringify({ session, [name]: value }))
