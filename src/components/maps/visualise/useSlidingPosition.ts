import { useTransition } from '@vueuse/core'
import { computed } from 'vue'
import type { Point } from '@/utils/areas'

const SLIDE_MS = 2000

/** A position that slides to each new one in a straight line. */
export function useSlidingPosition(position: () => Point) {
  const lat = useTransition(() => position().lat, { duration: SLIDE_MS })
  const lng = useTransition(() => position().lng, { duration: SLIDE_MS })
  return computed(() => ({ lat: lat.value, lng: lng.value }))
}
