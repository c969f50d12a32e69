/*
 * Checks how many photos the mosaic shows, and how many it exchanges in five seconds.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import RandomImage from './RandomImage.vue'

afterEach(() => vi.useRealTimers())

it.each([
  [3, 3, 0],
  [10, 10, 0],
  [20, 10, 1],
])('of %i photos shows %i, and swaps %i at a time', async (count, shown, swapped) => {
  // The clock is faked before mounting, so that timers started by the component are under the
  // test's control.
  vi.useFakeTimers()
  const mosaic = mount(RandomImage, { props: { images: [] } })
  const sources = () => mosaic.findAll('img').map((image) => image.attributes('src'))
  await mosaic.setProps({ images: Array.from({ length: count }, (_, n) => `/${n}.jpg`) })
  const before = sources()

  await vi.advanceTimersByTimeAsync(5000)
  expect(sources()).toHaveLength(shown)
  // With 3 or 10 photos, all are on show already, so none is left to swap in.
  expect(sources().filter((source) => !before.includes(source))).toHaveLength(swapped)
  mosaic.unmount()
})
