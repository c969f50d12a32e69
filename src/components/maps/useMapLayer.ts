import type { Layer } from 'leaflet'
import { inject, watch, type InjectionKey, type Ref } from 'vue'
import type { LoadedMap } from './useMap'

export const LOADED_MAP: InjectionKey<Readonly<Ref<LoadedMap | undefined>>> = Symbol('loaded map')

/** The map of the surrounding `MapView`, which renders its children only once the map has loaded. */
export function useParentMap(): LoadedMap {
  const loaded = inject(LOADED_MAP)?.value
  if (!loaded) throw new Error('This component must be inside a MapView')
  return loaded
}

/** Keeps a layer on the surrounding map: drawn again when what `draw` reads changes, removed with the component. */
export function useMapLayer(draw: (loaded: LoadedMap) => Layer | undefined) {
  const loaded = useParentMap()
  watch(
    () => draw(loaded),
    (layer, _, onCleanup) => {
      layer?.addTo(loaded.map)
      onCleanup(() => layer?.remove())
    },
    { immediate: true },
  )
}
