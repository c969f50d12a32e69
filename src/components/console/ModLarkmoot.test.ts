/*
 * Mounts the notice at a fixed time, first signed out and then signed in, and checks that the text
 * shows without a link until there is a user.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useMiscStore } from '@/store/misc'
import { useFakeApi } from '@/testing/stores'
import { settings } from '@/utils/settings'
import ModLarkmoot from './ModLarkmoot.vue'

it('leads only volunteers who are signed in to the meeting', async () => {
  settings.meeting = 'https://forum.sandbox.test/t/meeting'
  const pinia = useFakeApi({})
  // Without a zone, this is read as local time wherever the tests run.
  useMiscStore().time = Date.parse('2024-03-07T14:30')
  const notice = mount(ModLarkmoot, { global: { plugins: [pinia] } })
  expect(notice.text()).toContain('happening now')
  expect(notice.find('a').exists()).toBe(false)

  useAuthStore().setUser({ id: 1, displayname: 'Mo' } as Me)
  // Vue redraws after the current tick, so the link isn't there until then.
  await notice.vm.$nextTick()
  expect(notice.get('a').attributes('href')).toBe(settings.meeting)
})
