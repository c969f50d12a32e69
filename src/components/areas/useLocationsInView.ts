import { computed, shallowRef, watch, type Ref } from 'vue'
import type { Viewport } from '@/components/maps/useMap'
import { useLoad } from '@/composables/useLoad'
import { useLocationsStore } from '@/store/locations'
import { isInBox, type Point } from '@/utils/areas'

/** Areas are fetched and drawn from here on. */
export const MIN_AREA_ZOOM = 12

interface Options {
  viewport: Ref<Viewport | undefined>
  showDodgy: () => boolean
  /** Each view is fetched. Otherwise only that in which `showDodgy` changes. */
  followsMoves: () => boolean
}

/** Fetches the postcode areas and the changed postcodes of a map's view. */
export function useLocationsInView({ viewport, showDodgy, followsMoves }: Options) {
  const locations = useLocationsStore()
  const zoomedIn = computed(() => !!viewport.value && viewport.value.zoom >= MIN_AREA_ZOOM)

  const viewAtChange = shallowRef<Viewport>()
  watch(showDodgy, () => (viewAtChange.value = viewport.value), { flush: 'sync' })

  const load = useLoad(
    () => {
      const view = followsMoves() ? viewport.value : viewAtChange.value
      return view && { ...view.bounds, dodgy: showDodgy(), areas: followsMoves() && zoomedIn.value }
    },
    (box) => locations.fetch(box),
  )

  const isInView = (point: Point) => !!viewport.value && isInBox(point, viewport.value.bounds)

  return {
    load,
    zoomedIn,
    areas: computed(() => (zoomedIn.value ? Object.values(locations.list).filter(isInView) : [])),
    changes: computed(() => Object.values(locations.dodgy).filter(isInView)),
  }
}
