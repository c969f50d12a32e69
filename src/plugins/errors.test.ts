/*
 * Checks which errors become toasts, which go on to the previous handler and the crash report, and
 * which are dropped without a word, and that the maintenance page isn't opened twice. Each error
 * goes straight to the handler that `catchErrors` has set on a fresh app, so no component has to
 * fail. The outcome is read from mocks and from `toasts`, a list that the tests share and that is
 * emptied before each of them.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import type { Router } from 'vue-router'
import {
  APIError,
  GoneError,
  MaintenanceError,
  NetworkError,
  OutcomeUnknownError,
  SupersededError,
} from '@/api/errors'
import { PhoneError } from '@/phone'
import { reportCrash } from '@/utils/telemetry'
import { toasts } from '@/utils/toasts'
import { catchErrors, openMaintenancePage } from './errors'

vi.mock('@/utils/telemetry')

const earlier = vi.fn()
const push = vi.fn()
const currentRoute = { value: { path: '/tendrix' } }

function handle(error: unknown) {
  const app = createApp({})
  // Has to be set before `catchErrors`, which reads the previous handler once, when it is called.
  app.config.errorHandler = earlier
  catchErrors(app)
  app.config.errorHandler(error, null, 'click')
}

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.clearAllMocks()
  // Emptied in place, since an imported binding can't be given a new array.
  toasts.length = 0
})

const refused = new APIError({ path: '/message', method: 'POST' }, { status: 200 }, 'No')

it.each([
  ['a refused request', refused, 'That might be a bug'],
  ['a network that failed twice', new NetworkError(), 'Are you online?'],
])('shows %s in a toast', (_, error, text) => {
  handle(error)
  expect(toasts).toMatchObject([{ text: expect.stringContaining(text), variant: 'danger' }])
  expect(earlier).not.toHaveBeenCalled()
})

it('gives the reason for which a record could not be read', () => {
  const data = { ret: 3, status: 'No such post' }
  handle(new APIError({ path: '/message', method: 'GET' }, { status: 200, data }, 'No'))
  handle(new GoneError('message'))
  expect(toasts.map(({ text }) => text)).toEqual(['No such post', "That isn't there any more."])
})

it('says that a change without an answer may have been made', () => {
  handle(new OutcomeUnknownError())
  expect(toasts[0]?.text).toContain('may have gone through')
})

it('says what a phone or a browser cannot do', () => {
  handle(new PhoneError('A browser has no calendar.'))
  expect(toasts).toMatchObject([{ text: 'A browser has no calendar.' }])
})

it('leads to the maintenance page once', () => {
  const router = { push, currentRoute } as unknown as Router
  openMaintenancePage(router)
  expect(push).toHaveBeenCalledWith('/maintenance')
  // The mocked `push` goes nowhere, so the test moves the route itself. Now the path matches, and
  // the second call must not push.
  currentRoute.value = { path: '/maintenance' }
  openMaintenancePage(router)
  expect(push).toHaveBeenCalledOnce()
})

it('reports other failures and passes them on, and keeps quiet about answers that came too late', () => {
  handle(new SupersededError())
  handle(new MaintenanceError('Back soon'))
  expect(earlier).not.toHaveBeenCalled()
  handle(new TypeError('x is undefined'))
  expect(earlier).toHaveBeenCalledOnce()
  expect(reportCrash).toHaveBeenCalledExactlyOnceWith(new TypeError('x is undefined'))
  // None of the three errors may leave a toast, not even the one that is reported.
  expect(toasts).toHaveLength(0)
})
