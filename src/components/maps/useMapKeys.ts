import { useEventListener } from '@vueuse/core'
import { nextTick, watch, type Ref } from 'vue'
import type { LoadedMap } from './useMap'

const STOPS = '.leaflet-marker-icon[role=button], .leaflet-control a'
const DIRECTIONS: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}
const STEP_PX = 80

function middleOf(element: Element) {
  const { left, top, width, height } = element.getBoundingClientRect()
  return { x: left + width / 2, y: top + height / 2 }
}

/**
 * Makes a map one stop of the Tab key. From there the arrow keys go to the nearest marker or control in their direction,
 * and move the map where there is none, or with Shift. Escape leads back to the map.
 */
export function useMapKeys(
  container: Readonly<Ref<HTMLElement | null>>,
  loaded: Readonly<Ref<LoadedMap | undefined>>,
  options: { locked?: boolean },
) {
  let last: Element | undefined

  /** The nearest stop in view; what lies off to the side counts as farther away. */
  function findNext(from: Element, [dx, dy]: [number, number]) {
    const start = middleOf(from)
    const box = container.value!.getBoundingClientRect()
    let next: HTMLElement | undefined
    let shortest = Infinity
    for (const stop of container.value!.querySelectorAll<HTMLElement>(STOPS)) {
      const { x, y } = middleOf(stop)
      const along = (x - start.x) * dx + (y - start.y) * dy
      const aside = Math.abs((x - start.x) * dy) + Math.abs((y - start.y) * dx)
      const isInView = x > box.left && x < box.right && y > box.top && y < box.bottom
      if (stop === from || !isInView || along <= 0 || aside > 2 * along) continue
      if (along + 2 * aside < shortest) {
        next = stop
        shortest = along + 2 * aside
      }
    }
    return next
  }

  useEventListener(
    container,
    'keydown',
    (event) => {
      const target = event.target as HTMLElement
      if (target !== container.value && !target.matches(STOPS)) return
      if (event.key === 'Escape' && target !== container.value) {
        event.stopPropagation()
        return container.value!.focus({ preventScroll: true })
      }
      const direction = DIRECTIONS[event.key]
      if (!direction || event.ctrlKey || event.altKey || event.metaKey) return
      event.preventDefault()
      event.stopPropagation()
      const next = event.shiftKey ? undefined : findNext(target, direction)
      if (next) next.focus({ preventScroll: true })
      else if (!options.locked) loaded.value?.map.panBy([direction[0] * STEP_PX, direction[1] * STEP_PX])
    },
    { capture: true },
  )

  useEventListener(container, 'focusin', ({ target }) => (last = target as Element))
  // A marker may leave when the map has moved.
  watch(
    () => loaded.value?.viewport.value,
    async () => {
      await nextTick()
      if (last && !last.isConnected && document.activeElement === document.body)
        container.value?.focus({ preventScroll: true })
      last = undefined
    },
    { flush: 'post' },
  )
}
