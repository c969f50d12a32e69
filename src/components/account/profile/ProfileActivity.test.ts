/*
 * Mounts the activity summary with one count null and another left out, then reads the numbers
 * from the rendered text.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { UserInfo } from '@/records/user'
import ProfileActivity from './ProfileActivity.vue'

it('shows a count that is null or absent as 0', () => {
  const info = { offers: 2, wanteds: null } as unknown as UserInfo
  const text = mount(ProfileActivity, { props: { info } }).text()
  expect(text).toMatch(/2 recent OFFERs.*0 recent WANTEDs.*0 replies/)
})
