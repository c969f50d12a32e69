import { expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { settings } from './settings'
import { countPageView } from './telemetry'

it('counts a page without the keys and ids in its address', () => {
  const sendBeacon = vi.fn()
  vi.stubGlobal('navigator', { sendBeacon })
  const routes = [{ path: '/settings/confirmmail/:key', component: {} }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  const page = router.resolve('/settings/confirmmail/secret?u=5&k=secret')

  countPageView(page)
  expect(sendBeacon).not.toHaveBeenCalled()
  settings.statisticsUrl = 'https://statistics.test'
  countPageView(page)
  expect(sendBeacon).toHaveBeenCalledWith('https://statistics.test', '/settings/confirmmail/:key')
  vi.unstubAllGlobals()
})
