/*
 * Watches what telemetry hands to the browser by putting a mock in place of
 * `navigator.sendBeacon`. `sent` reads the mocked calls back as parsed JSON. The mock starts empty
 * in each test, but the session, the reported person and the set of known crashes live in the
 * telemetry module and last from one test to the next.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { buildDate, settings } from './settings'
import { countPageView, reportCrash, reportFailure, setReportedUser, tagSession } from './telemetry'

const sendBeacon = vi.fn()
const sent = () => sendBeacon.mock.calls.map(([, text]) => JSON.parse(text))

beforeEach(() => {
  vi.stubGlobal('navigator', { sendBeacon: sendBeacon.mockReset() })
  settings.reportUrl = 'https://reports.test'
  settings.replayUrl = 'https://replay.test'
})
afterEach(() => vi.unstubAllGlobals())

it('counts a page without the keys and ids in its address', () => {
  const routes = [{ path: '/settings/confirmmail/:key', component: {} }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  const page = router.resolve('/settings/confirmmail/secret?u=5&k=secret')

  // `statisticsUrl` has not been set yet, so `send` drops this view.
  countPageView(page)
  expect(sendBeacon).not.toHaveBeenCalled()
  settings.statisticsUrl = 'https://statistics.test'
  countPageView(page)
  expect(sendBeacon).toHaveBeenCalledWith('https://statistics.test', '/settings/confirmmail/:key')
})

it('names the build in each report, and the person until they sign out', () => {
  setReportedUser(5)
  reportFailure('First')
  // `JSON.stringify` leaves out undefined values, so the second report has no `userid` at all.
  setReportedUser(undefined)
  reportFailure('Second')
  expect(sent()).toEqual([
    { message: 'First', builddate: buildDate, isapp: 'TX', userid: 5 },
    { message: 'Second', builddate: buildDate, isapp: 'TX' },
  ])
})

it('reports a repeated crash once, without the fields of its error', () => {
  // Makes a new error for each report, since repeats are known by their text and not by their
  // object.
  const crash = () => Object.assign(new TypeError('x is undefined'), { request: { password: 'secret' } })
  reportCrash(crash())
  reportCrash(crash())
  expect(sent()).toMatchObject([{ message: 'TypeError: x is undefined' }])
  expect(JSON.stringify(sent())).not.toContain('secret')
})

it('gives all tags of a run the same session', () => {
  tagSession('userid', 'Logged out')
  tagSession('browsepage', 'newskool')
  const [first, second] = sent()
  expect(first).toEqual({ session: expect.stringMatching(/\w+/), userid: 'Logged out' })
  expect(second).toEqual({ session: first.session, browsepage: 'newskool' })
})

it('does not fail its caller when the browser refuses to send', () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  sendBeacon.mockImplementation(() => {
    throw new TypeError('Invalid URL')
  })
  // `send` catches the error that the mock throws.
  expect(() => tagSession('userid', 5)).not.toThrow()
})
