import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import type { ModConfig } from '@/records/modconfig'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useModConfigsStore } from '@/store/modconfigs'
import { useFakeApi } from '@/testing/stores'
import { useConsoleData } from './useConsoleData'

afterEach(() => vi.useRealTimers())

it('asks for the configurations until they come, and for the work again and again', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const asked: string[] = []
  let online = false
  const fetch = async ({ components }: { components: string[] }) => {
    asked.push(...components)
    if (!online) throw new Error('offline')
    return { ret: 0, status: 'Success', configs: [{ id: 1 } as ModConfig], work: { total: 1 } }
  }
  useFakeApi({ session: { fetch }, chat: { listChats: async () => [], unseenCount: async () => 0 } })
  const auth = useAuthStore()
  auth.setUser({ id: 1, displayname: 'Mo' } as Me)
  const screen = effectScope()
  screen.run(useConsoleData)

  const count = (name: string) => asked.filter((one) => one === name).length
  await vi.advanceTimersByTimeAsync(0)
  online = true
  await vi.advanceTimersByTimeAsync(95_000)
  expect([count('work'), count('configs')]).toEqual([4, 2])
  expect(useModConfigsStore().configs).toHaveLength(1)

  auth.setUser({ id: 2, displayname: 'Bo' } as Me)
  await vi.advanceTimersByTimeAsync(0)
  expect([count('work'), count('configs')]).toEqual([5, 3])
  screen.stop()
})
