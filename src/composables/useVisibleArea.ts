import { useEventListener } from '@vueuse/core'
import { shallowRef } from 'vue'

const MIN_KEYBOARD_HEIGHT = 100
const SHORT_SCREEN = 520

function measure() {
  if (!window.visualViewport) return undefined
  const { offsetTop, height, scale } = window.visualViewport
  // Some phones lay the keyboard over the page, and others make the window shorter.
  const isShort = height < SHORT_SCREEN || innerHeight - height > MIN_KEYBOARD_HEIGHT
  return isShort && scale <= 1
    ? { '--visible-top': `${offsetTop}px`, '--visible-height': `${height}px` }
    : undefined
}

/** The part of the screen that a phone's keyboard leaves free, as CSS variables. Undefined while there is room. */
export function useVisibleArea() {
  const area = shallowRef(measure())
  useEventListener(window.visualViewport, ['resize', 'scroll'], () => (area.value = measure()), {
    passive: true,
  })
  return area
}
