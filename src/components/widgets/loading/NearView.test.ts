import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { onePerFrame } from '@/utils/onePerFrame'
import NearView from './NearView.vue'

afterEach(() => vi.unstubAllGlobals())

const Card = defineComponent(() => {
  const whole = ref(false)
  onePerFrame(() => (whole.value = true))
  return () => h('p', whole.value ? 'whole' : 'part')
})

it('lays out a card that is out of sight once, after all of its parts are built', async () => {
  const frames: (() => void)[] = []
  let report!: (entries: object[]) => void
  vi.stubGlobal('requestAnimationFrame', (frame: () => void) => frames.push(frame))
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(callback: typeof report) {
        report = callback
      }
      observe() {}
      disconnect() {}
    },
  )
  const place = mount(NearView, { slots: { default: () => h(Card) } })
  await flushPromises()

  report([{ isIntersecting: true, boundingClientRect: { top: 1900, bottom: 2300, width: 390 } }])
  const states: string[] = []
  while (frames.length) {
    frames.shift()!()
    await flushPromises()
    states.push(`${place.text()}, ${place.attributes('style') ? 'hidden' : 'shown'}`)
  }
  expect(states).toEqual(['part, hidden', 'whole, hidden', 'whole, shown'])
})
