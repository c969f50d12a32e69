import { createEventHook } from '@vueuse/core'
import { computed, nextTick, ref, shallowRef, watch } from 'vue'
import type { LoadedMap, Viewport } from '@/components/maps/useMap'
import { useMiscValue } from '@/composables/useMiscValue'
import type { BoundingBox } from '@/records/group'

interface Options {
  /** Where the map opens, also when it is shown again after being hidden. */
  bounds: () => BoundingBox
  canHide: boolean
}

/** The share of the view by which the centre may shift through rounding in a zoom or a resize. */
const CENTER_TOLERANCE = 0.02

function hasPanned(from: Viewport, to: Viewport): boolean {
  const { swlat, swlng, nelat, nelng } = (from.zoom < to.zoom ? from : to).bounds
  return (
    Math.abs(to.center.lat - from.center.lat) > (nelat - swlat) * CENTER_TOLERANCE ||
    Math.abs(to.center.lng - from.center.lng) > (nelng - swlng) * CENTER_TOLERANCE
  )
}

/** A map may open on a mere line from west to east, in which no post would be found. */
function withHeight(box: BoundingBox): BoundingBox {
  const margin = box.swlat === box.nelat ? (box.nelng - box.swlng) / 2 : 0
  return { ...box, swlat: box.swlat - margin, nelat: box.nelat + margin }
}

/** The state of a `PostMap`: what it shows, and who moved it there. */
export function usePostMap({ bounds, canHide }: Options) {
  const hideChosen = useMiscValue('hidepostmap', false)
  const hidden = computed(() => canHide && hideChosen.value)
  const opening = shallowRef(bounds())
  const viewport = shallowRef<Viewport>()
  const flying = ref(false)
  const userMove = createEventHook<'pan' | 'zoom'>()
  let loaded: LoadedMap | undefined
  let markerClicked = false

  watch(hidden, () => {
    loaded = undefined
    flying.value = false
    if (hidden.value) return
    opening.value = bounds()
    viewport.value = undefined
  })

  function moved(to: Viewport) {
    const from = viewport.value
    viewport.value = to
    if (from && !flying.value) {
      if (markerClicked || hasPanned(from, to)) void userMove.trigger('pan')
      else if (from.zoom !== to.zoom) void userMove.trigger('zoom')
    }
    markerClicked = false
  }

  /** Makes a move that doesn't count as the user's. Without `move`, it marks the one that is about to start. */
  function fly(move?: (map: LoadedMap) => void) {
    if (!loaded) return
    flying.value = true
    // The new viewport is reported in the next update.
    loaded.map.once('moveend', () => nextTick(() => (flying.value = false)))
    move?.(loaded)
  }

  return {
    canHide,
    hidden,
    opening,
    viewport,
    /** The area to ask the server about. There is none while the map is loading or flying. */
    area: computed(() => {
      if (flying.value) return undefined
      return viewport.value?.bounds ?? (hidden.value ? withHeight(bounds()) : undefined)
    }),
    onUserMove: userMove.on,
    fly,
    flyToBounds(box: BoundingBox) {
      if (loaded) fly((map) => map.flyToBounds(box))
      else opening.value = box
    },
    setHidden: (hide: boolean) => (hideChosen.value = hide),
    listeners: { ready: (map: LoadedMap) => (loaded = map), moved },
    noteMarkerClick: () => (markerClicked = true),
  }
}

export type PostMapState = ReturnType<typeof usePostMap>
