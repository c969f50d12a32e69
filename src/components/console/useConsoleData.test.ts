/*
 * Runs the console's polling on a fake clock, with a session client that notes which parts are
 * asked for. An effect scope stands in for the component, so each test can stop the watchers at
 * its end. The first test follows the work and the configurations through an outage and a change
 * of person, the second the reading of communities when roles and counts disagree.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import type { ModConfig } from '@/records/modconfig'
import type { MyGroup } from '@/records/group'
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
    // Noted before the failure is thrown, so attempts that fail are counted as well.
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
  // Lets the first attempts run while the session is still offline.
  await vi.advanceTimersByTimeAsync(0)
  online = true
  await vi.advanceTimersByTimeAsync(95_000)
  // Work is asked for at 0, 30, 60 and 90 seconds. The configurations fail at 0, arrive at 30 and
  // are then left alone.
  expect([count('work'), count('configs')]).toEqual([4, 2])
  expect(useModConfigsStore().configs).toHaveLength(1)

  // A new person makes both polls ask at once instead of waiting for their next turn.
  auth.setUser({ id: 2, displayname: 'Bo' } as Me)
  await vi.advanceTimersByTimeAsync(0)
  expect([count('work'), count('configs')]).toEqual([5, 3])
  screen.stop()
})

// Each row gives the counts by community id, then how often the communities are read. The person
// starts as a moderator of 4 only.
it.each([
  ['a new role, and asks again after a failure', { 5: { pending: 2 } }, 2],
  ['a role that is gone', {}, 2],
  ['a role that the communities never show, but not forever', { 5: {}, 8: { pending: 2 } }, 2],
  ['nothing new, and leaves them alone', { 4: {} }, 0],
])('reads the communities when the counts show %s', async (_, groupwork, reads) => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  let groupReads = 0
  let configReads = 0
  const fetch = async ({ components }: { components: string[] }) => {
    if (components.includes('configs')) configReads++
    const readsGroups = components.includes('groups')
    // The first read fails, so a difference in roles costs two reads: this one and the retry.
    if (readsGroups && ++groupReads === 1) throw new Error('offline')
    // Community 8 is never among the answers, so its difference outlasts a good read and has to be
    // set aside.
    const groups = 5 in groupwork ? [{ id: 5, role: 'Moderator' } as MyGroup] : []
    return { ret: 0, status: 'Success', work: {}, groupwork, ...(readsGroups && { groups }) }
  }
  useFakeApi({ session: { fetch }, chat: { listChats: async () => [], unseenCount: async () => 0 } })
  const auth = useAuthStore()
  auth.setUser({ id: 1, displayname: 'Mo' } as Me)
  // Roles are compared with the counts only once the person's communities are known.
  auth.keepParts({ groups: [{ id: 4, role: 'Moderator' } as MyGroup] })
  const screen = effectScope()
  screen.run(useConsoleData)
  // Ten minutes hold about twenty polls, so a difference that never settled would show as many
  // more reads.
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  // Another role brings other configurations.
  expect([groupReads, configReads]).toEqual([reads, reads ? 2 : 1])
  screen.stop()
})
