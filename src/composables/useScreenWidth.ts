import { createSharedComposable, useResizeObserver } from '@vueuse/core'
import { computed, shallowRef } from 'vue'

const root = document.documentElement

/** In pixels. */
export const textSize = () => parseFloat(getComputedStyle(root).fontSize) || 16
const measure = () => root.clientWidth / textSize()

const MIN_WITH_SIDEBAR = 62

/** The screen's width in multiples of the text size, so large text counts as a narrow screen. */
export const useScreenWidth = createSharedComposable(() => {
  const width = shallowRef(measure())
  // Another text size changes the page's height at least.
  useResizeObserver(root, () => (width.value = measure()))
  return width
})

/** Whether a menu or a sidebar fits beside the page. */
export function useRoomForSidebar() {
  const width = useScreenWidth()
  return computed(() => width.value >= MIN_WITH_SIDEBAR)
}
