/*
 * Mounts the status light with a fake status client and reads its label and the colour of its dot.
 * The helper open signs somebody in with a role, waits for the first answer and returns a function
 * that reads the light anew at each call, so a test can move the clock between two looks.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import type { App } from 'vue'
import { provideApi, type Api } from '@/api'
import type { PlatformStatus } from '@/records/status'
import type { Me, SystemRole } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import ModStatus from './ModStatus.vue'

const MINUTE = 60_000

// Runs after a failed test too, so fake timers can't leak into the next one.
afterEach(() => vi.useRealTimers())

async function open(fetch: () => Promise<PlatformStatus>, systemrole: SystemRole) {
  const clients = { status: { fetch } } as unknown as Api
  const pinia = useFakeApi(clients)
  useAuthStore().setUser({ id: 1, displayname: 'Mo', systemrole } as Me)
  const install = (app: App) => provideApi(app, clients)
  const light = mount(ModStatus, { global: { plugins: [pinia, install] } })
  await flushPromises()
  return () => [
    light.get('button').attributes('aria-label'),
    light.get('.dot').classes().at(-1)!.replace('dot--', ''),
  ]
}

const status = (flags: Partial<PlatformStatus>) => ({ error: false, warning: false, info: {}, ...flags })

// A warning alone leaves a moderator's light green, while support sees orange. An error outranks
// the warning.
it.each<[Partial<PlatformStatus>, SystemRole, string, string]>([
  [{ error: true, warning: true }, 'Moderator', 'Error', 'red'],
  [{ warning: true }, 'Moderator', 'Fine', 'green'],
  [{ warning: true }, 'Support', 'Warning', 'orange'],
  [{}, 'Support', 'Fine', 'green'],
])('%j for a %s: %s, %s', async (flags, role, headline, colour) => {
  const light = await open(async () => status(flags), role)
  expect(light()).toEqual([`Platform status: ${headline}`, colour])
})

it("isn't sure after a minute without an answer, until the next one", async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  // Only the first call succeeds; the later ones fail until the test gives the mock another
  // answer.
  const fetch = vi.fn().mockResolvedValueOnce(status({})).mockRejectedValue(new Error('offline'))
  const light = await open(fetch, 'Moderator')
  // At 59,999 ms the first answer still counts; the next millisecond makes it a minute old.
  await vi.advanceTimersByTimeAsync(MINUTE - 1)
  expect(light()[1]).toBe('green')
  await vi.advanceTimersByTimeAsync(1)
  expect(light()).toEqual(['Platform status: Not sure', 'grey'])

  fetch.mockResolvedValue(status({}))
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(light()[1]).toBe('green')
})
