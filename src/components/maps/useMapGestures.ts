import { refAutoReset, useEventListener } from '@vueuse/core'
import type { Handler } from 'leaflet'
import { ref, watchEffect, type Ref } from 'vue'
import type { LoadedMap } from './useMap'

export interface GestureOptions {
  /** No finger, mouse or key moves the map. Zoom buttons and code still do. */
  locked?: boolean
  /** For a map in a long page: one finger and the plain wheel scroll the page. A mouse still drags. */
  twoFingers?: boolean
  wheelZoom?: boolean
}

const HINT_MS = 1500

const toggle = (handler: Handler, on?: boolean) => (on ? handler.enable() : handler.disable())

/** Decides which gestures move a map. Returns the hint to show after one that scrolled the page instead. */
export function useMapGestures(
  container: Readonly<Ref<HTMLElement | null>>,
  loaded: Readonly<Ref<LoadedMap | undefined>>,
  options: GestureOptions,
) {
  const hint = refAutoReset('', HINT_MS)
  const touching = ref(false)
  const sharesGestures = () => options.twoFingers && !options.locked

  // Synchronous, so that dragging is off before the library sees the touch. Its pinch handler pans too.
  watchEffect(
    () => {
      const map = loaded.value?.map
      if (!map) return
      const free = !options.locked
      toggle(map.dragging, free && !(options.twoFingers && touching.value))
      toggle(map.scrollWheelZoom, free && options.wheelZoom)
      for (const handler of [map.touchZoom, map.doubleClickZoom, map.boxZoom, map.keyboard])
        toggle(handler, free)
    },
    { flush: 'sync' },
  )

  const first = { capture: true, passive: true }
  useEventListener(
    container,
    'pointerdown',
    (event) => (touching.value = event.pointerType !== 'mouse'),
    first,
  )
  useEventListener(
    container,
    'touchmove',
    ({ touches }) => {
      if (sharesGestures()) hint.value = touches.length === 1 ? 'Use two fingers to move the map' : ''
    },
    first,
  )
  useEventListener(
    container,
    'wheel',
    (event) => {
      if (!sharesGestures() || !options.wheelZoom || event.ctrlKey || event.metaKey) return
      event.stopImmediatePropagation()
      hint.value = 'Use Ctrl + scroll to zoom the map'
    },
    first,
  )

  return { hint }
}
