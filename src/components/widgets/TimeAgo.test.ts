import { mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { nextTick } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { useMiscStore } from '@/store/misc'
import TimeAgo from './TimeAgo.vue'

afterEach(() => void vi.useRealTimers())

it("goes on with the app's clock", async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-03-05T12:00:00Z') })
  const pinia = createPinia()
  const age = mount(TimeAgo, { props: { time: '2024-03-05T11:59:50Z' }, global: { plugins: [pinia] } })
  expect(age.text()).toBe('a few seconds ago')
  vi.setSystemTime(new Date('2024-03-05T12:05:00Z'))
  useMiscStore(pinia).setTime()
  await nextTick()
  expect(age.text()).toBe('5 minutes ago')
})
