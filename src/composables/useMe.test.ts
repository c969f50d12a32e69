/*
 * Checks `amActiveModOn` for one stored group under several pairs of role and setting.
 */
import { expect, it } from 'vitest'
import type { MyGroup, MySettings, Role } from '@/records/group'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import { useMe } from './useMe'

// The role counts only where `active` is true; the last row passes because the setting is absent.
it.each<[Role, MySettings | undefined, boolean]>([
  ['Owner', { active: true }, true],
  ['Moderator', { active: false }, false],
  ['Member', { active: true }, false],
  ['Moderator', undefined, true],
])('tells a group’s active moderators from its backups: %s with %o', (role, mysettings, active) => {
  useFakeApi({})
  const auth = useAuthStore()
  auth.setUser({ id: 1, displayname: 'Morwenna Ash' })
  auth.keepParts({ groups: [{ id: 7, role, mysettings } as MyGroup] })
  expect(useMe().amActiveModOn(7)).toBe(active)
  // Group 8 isn't stored, which gives false.
  expect(useMe().amActiveModOn(8)).toBe(false)
})
