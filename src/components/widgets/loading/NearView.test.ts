/*
 * Mounts NearView with a fake IntersectionObserver, so that a test decides where the place stands,
 * and in one case with a fake frame queue too, so that it decides when each frame runs. The checks
 * read the text and the style after each move.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { onePerFrame } from '@/utils/onePerFrame'
import NearView from './NearView.vue'

afterEach(() => vi.unstubAllGlobals())

/**
 * It needs a turn of its own to be complete, so a layout that came too early would catch it as
 * 'part'.
 */
const Card = defineComponent(() => {
  const whole = ref(false)
  onePerFrame(() => (whole.value = true))
  return () => h('p', whole.value ? 'whole' : 'part')
})

/** Returns a function that says where a place stands now, as the browser would. */
function stubObserver() {
  let report!: (entries: object[]) => void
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
  return (isIntersecting: boolean, top: number) =>
    report([{ isIntersecting, boundingClientRect: { top, bottom: top + 400, width: 390, height: 400 } }])
}

it('keeps an eager card drawn, and leaves the text of others for a search in the page while they are far away', async () => {
  const slots = { default: () => h('p', 'A lamp, to be collected') }
  for (const eager of [true, false]) {
    const moveTo = stubObserver()
    const place = mount(NearView, { props: { eager, text: 'A lamp' }, slots })
    await flushPromises()
    // The place is now reported far below the window, where only an eager one keeps its slot.
    moveTo(false, 5000)
    await flushPromises()
    expect(place.text()).toBe(eager ? 'A lamp, to be collected' : 'A lamp')
  }
})

it('lays out a card that is out of sight once, after all of its parts are built', async () => {
  const frames: (() => void)[] = []
  // Frames queue up here, and push returns the new length, which serves as a nonzero handle.
  vi.stubGlobal('requestAnimationFrame', (frame: () => void) => frames.push(frame))
  const moveTo = stubObserver()
  const place = mount(NearView, { slots: { default: () => h(Card) } })
  await flushPromises()

  moveTo(true, 1900)
  const states: string[] = []
  // A frame that is requested while another runs joins the queue, so the loop ends only when
  // nothing more is asked for.
  while (frames.length) {
    frames.shift()!()
    await flushPromises()
    states.push(`${place.text()}, ${place.attributes('style') ? 'hidden' : 'shown'}`)
  }
  // The style must go one frame after the card is whole, never while it is 'part'.
  expect(states).toEqual(['part, hidden', 'whole, hidden', 'whole, shown'])
})
