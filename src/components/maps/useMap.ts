import { usePreferredReducedMotion, useResizeObserver } from '@vueuse/core'
import type { LatLngBoundsLiteral, Map as LeafletMap } from 'leaflet'
import { onMounted, onUnmounted, ref, shallowRef, watch, watchEffect, type Ref } from 'vue'
import type { BoundingBox } from '@/records/group'
import type { Point } from '@/utils/areas'
import { logFailure } from '@/utils/logFailure'
import { DEFAULT_CENTER, DEFAULT_ZOOM } from './mapDefaults'

type Library = typeof import('./leaflet')

/** The map follows changes of all of these but `canvas`, `minBoundsZoom` and `zoomStep`. */
export interface MapOptions {
  /** The area to show. It wins over `center` and `zoom`. */
  bounds?: BoundingBox | null
  /** The pixels that stay free around them, for markers at their edge. */
  boundsPadding?: number
  /** How far the map zooms in on its bounds at least, even if only their middle is in view then. */
  minBoundsZoom?: number
  center?: Point | null
  zoom?: number
  minZoom?: number
  maxZoom?: number
  zoomButtons?: boolean
  /** Less than 1 lets the map fit its bounds more closely. */
  zoomStep?: number
  /** Draws outlines and circles on a canvas, which is quicker for hundreds of them. */
  canvas?: boolean
}

/** What a map showed when it last stopped moving. */
export interface Viewport {
  bounds: BoundingBox
  center: Point
  zoom: number
}

/** A map that has loaded, and the library that draws on it. */
export interface LoadedMap extends Pick<Library, 'L' | 'mapPoly'> {
  map: LeafletMap
  /** Absent until the map has a size. */
  viewport: Readonly<Ref<Viewport | undefined>>
  flyTo: (point: Point, zoom?: number) => void
  flyToBounds: (bounds: BoundingBox) => void
}

const FLIGHT_SECONDS = 0.8

export const cornersOf = ({ swlat, swlng, nelat, nelng }: BoundingBox): LatLngBoundsLiteral => [
  [swlat, swlng],
  [nelat, nelng],
]

const hasSize = (map: LeafletMap) => map.getSize().x > 0 && map.getSize().y > 0

function viewportOf(map: LeafletMap): Viewport {
  const box = map.getBounds()
  const { lat, lng } = map.getCenter()
  return {
    bounds: { swlat: box.getSouth(), swlng: box.getWest(), nelat: box.getNorth(), nelng: box.getEast() },
    center: { lat, lng },
    zoom: map.getZoom(),
  }
}

/** Loads the map library, keeps a map in `container` and removes it with the component. Screens use `MapView`. */
export function useMap(container: Readonly<Ref<HTMLElement | null>>, options: MapOptions) {
  const loaded = shallowRef<LoadedMap>()
  const viewport = shallowRef<Viewport>()
  const failed = ref(false)
  const motion = usePreferredReducedMotion()
  let remove: (() => void) | undefined

  async function load() {
    failed.value = false
    try {
      const library = await import('./leaflet')
      if (container.value && !loaded.value) create(library, container.value)
    } catch (error) {
      logFailure('Map failed to load')(error)
      failed.value = true
    }
  }

  function create({ L, drawMap, removeMap, mapPoly }: Library, element: HTMLElement) {
    const { minZoom, maxZoom, canvas, zoomStep = 1 } = options
    const map = drawMap(element, {
      minZoom,
      maxZoom,
      zoomSnap: zoomStep,
      zoomDelta: zoomStep,
      preferCanvas: canvas,
    })
    remove = () => removeMap(map.off('moveend', onMoveEnd))
    map.on('moveend', onMoveEnd)
    showRequestedView(map)

    const flight = () => ({ duration: FLIGHT_SECONDS, animate: motion.value !== 'reduce' && hasSize(map) })
    loaded.value = {
      L,
      mapPoly,
      map,
      viewport,
      flyTo: (point, zoom = map.getZoom()) => map.flyTo(point, Math.min(zoom, map.getMaxZoom()), flight()),
      flyToBounds: (bounds) => map.flyToBounds(cornersOf(bounds), flight()),
    }
  }

  function showRequestedView(map: LeafletMap) {
    const { bounds, boundsPadding: padding = 0, minBoundsZoom = 0, center, zoom = DEFAULT_ZOOM } = options
    if (bounds && hasSize(map)) {
      map.fitBounds(cornersOf(bounds), { animate: false, padding: [padding, padding] })
      if (map.getZoom() < minBoundsZoom) map.setZoom(minBoundsZoom, { animate: false })
    } else map.setView(center ?? DEFAULT_CENTER, zoom, { animate: false })
  }

  function onMoveEnd({ target: map }: { target: LeafletMap }) {
    if (!hasSize(map)) return
    const next = viewportOf(map)
    if (JSON.stringify(next) !== JSON.stringify(viewport.value)) viewport.value = next
  }

  // Compared by value, so that a parent that renders an equal object doesn't undo the person's moves.
  watch(
    () => JSON.stringify(options.bounds ?? [options.center?.lat, options.center?.lng, options.zoom]),
    () => loaded.value && showRequestedView(loaded.value.map),
  )

  watch([() => options.minZoom, () => options.maxZoom], ([minZoom, maxZoom]) => {
    if (minZoom !== undefined) loaded.value?.map.setMinZoom(minZoom)
    if (maxZoom !== undefined) loaded.value?.map.setMaxZoom(maxZoom)
  })

  watchEffect((onCleanup) => {
    if (!loaded.value || !options.zoomButtons) return
    const buttons = loaded.value.L.control.zoom({ position: 'topright' }).addTo(loaded.value.map)
    for (const button of buttons.getContainer()!.children) {
      // `useMapKeys` leads to them.
      ;(button as HTMLElement).tabIndex = -1
      // Their titles name them already.
      button.removeAttribute('aria-label')
    }
    onCleanup(() => buttons.remove())
  })

  useResizeObserver(container, () => {
    const map = loaded.value?.map
    if (!map || !container.value?.clientWidth) return
    map.invalidateSize({ debounceMoveend: true })
    // A map that was built in a closed tab or dialog could not be fitted to its bounds.
    if (!viewport.value) showRequestedView(map)
  })

  onMounted(load)
  // After the children, which take their layers off the map first.
  onUnmounted(() => remove?.())

  return { loaded, viewport, failed, retry: load }
}
