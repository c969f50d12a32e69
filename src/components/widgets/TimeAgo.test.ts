/*
 * Tests how the age of a time is worded, as the app's clock moves on and when the time lies ahead
 * of the device's clock.
 */
import { mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { nextTick } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { useMiscStore } from '@/store/misc'
import TimeAgo from './TimeAgo.vue'

afterEach(() => void vi.useRealTimers())

it("goes on with the app's clock", async () => {
  // Only `Date` is faked, so that timers go on as usual.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-03-05T12:00:00Z') })
  const pinia = createPinia()
  const age = mount(TimeAgo, { props: { time: '2024-03-05T11:59:50Z' }, global: { plugins: [pinia] } })
  expect(age.text()).toBe('a few seconds ago')
  vi.setSystemTime(new Date('2024-03-05T12:05:00Z'))
  // Changing the system time alone tells no component anything. Setting the store's time does, and
  // 5 minutes and 10 seconds then read as 5 minutes.
  useMiscStore(pinia).setTime()
  await nextTick()
  expect(age.text()).toBe('5 minutes ago')
})

it('says that what is new is of now, although the clock of the device is slow', () => {
  // A time 18 minutes ahead is what a clock that is 18 minutes slow makes of something new. Only
  // with `upcoming` is it taken as the future.
  const time = new Date(Date.now() + 18 * 60_000).toISOString()
  const textOf = (props: object) =>
    mount(TimeAgo, { props: { time, ...props }, global: { plugins: [createPinia()] } }).text()
  expect(textOf({})).toBe('a few seconds ago')
  expect(textOf({ upcoming: true })).toBe('in 18 minutes')
})
