/*
 * Checks changes of settings against a fake session that holds one record. Its save replaces that
 * record as a whole and its fetch returns it, so a field left out of what is sent is also gone
 * from `stored`.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { Me, UserSettings } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import { useSettings } from './useSettings'

const done = { ret: 0, status: 'Success' }
let stored: UserSettings
const save = vi.fn()

beforeEach(() => {
  stored = { playbeep: true, simple: false }
  save.mockReset().mockImplementation(async ({ settings }: { settings: UserSettings }) => {
    stored = settings
    return done
  })
  const fetch = async () => ({ ...done, me: { id: 1, displayname: 'Mo', settings: stored } })
  useFakeApi({ session: { save, fetch } as never })
  useAuthStore().setUser({ id: 1, displayname: 'Mo', settings: stored } as Me)
})

it('sends what other screens have set, too, and loses none of two quick changes', async () => {
  const { settings, saveSetting, saveNotification } = useSettings()
  await Promise.all([saveSetting('modcake', true), saveNotification('push', false)])
  // Only `push` was chosen here; the other notification values are the defaults that
  // `saveNotification` fills in.
  expect(stored).toEqual({
    playbeep: true,
    simple: false,
    modcake: true,
    notifications: { email: true, emailmine: false, push: false, facebook: true, app: true },
  })
  expect(settings.value).toEqual(stored)
})

it('does not send a refused change along with the next one', async () => {
  const { settings, saveSetting } = useSettings()
  // The refusal takes the place of one save, so `stored` stays as it was and the next save goes
  // through.
  save.mockResolvedValueOnce({ ret: 2, status: 'Permission denied' })
  await expect(saveSetting('modcake', true)).rejects.toThrow('Permission denied')
  expect(settings.value.modcake).toBeUndefined()
  await saveSetting('showmod', true)
  expect(stored).toEqual({ playbeep: true, simple: false, showmod: true })
})

it('asks for the record before it changes one that it does not hold', async () => {
  // This user has no settings in the store. Sending `showmod` alone would wipe out `playbeep` and
  // `simple`.
  useAuthStore().setUser({ id: 1, displayname: 'Mo' } as Me)
  await useSettings().saveSetting('showmod', true)
  expect(stored).toEqual({ playbeep: true, simple: false, showmod: true })
})
