// All that needs the map library. Import only types from here: `useMap` loads it with the first map.
import { wktToGeoJSON } from 'betterknown'
import L, { type GeoJSON, type Map as LeafletMap, type MapOptions, type PathOptions } from 'leaflet'
import iconRetinaUrl from 'leaflet/dist/images/marker-icon-2x.png'
import iconUrl from 'leaflet/dist/images/marker-icon.png'
import shadowUrl from 'leaflet/dist/images/marker-shadow.png'
import styles from 'leaflet/dist/leaflet.css?inline'
import { addStyleSheet } from '@/utils/addStyleSheet'
import { settings } from '@/utils/settings'

export { L }

addStyleSheet(styles)

const CREDITS = `Map data &copy; <a href="${settings.openStreetMap}" tabindex="-1" target="_blank" rel="noopener noreferrer">OpenStreetMap</a> contributors`

// The library would look for these pictures beside its style sheet, where a build doesn't put them.
L.Marker.mergeOptions({
  icon: L.icon({ ...L.Icon.Default.prototype.options, iconUrl, iconRetinaUrl, shadowUrl }),
})

/** A map with its tiles and credits. */
export function drawMap(container: HTMLElement, options: MapOptions): LeafletMap {
  const map = L.map(container, { zoomControl: false, trackResize: false, ...options })
  map.attributionControl.setPrefix(false)
  // The library focuses the map after a press on its buttons, and the page would scroll to show all of it.
  container.focus = () => HTMLElement.prototype.focus.call(container, { preventScroll: true })
  // The outlines have no text and can't be reached with the keyboard.
  map.getPanes().overlayPane.ariaHidden = 'true'
  L.tileLayer(settings.tiles, { attribution: CREDITS }).addTo(map)
  return map
}

export function removeMap(map: LeafletMap) {
  // The library doesn't cancel the timer that ends a zoom animation, and it throws on a removed map.
  Object.assign(map, { _animatingZoom: false }).remove()
}

/** The outline of an area that is given in WKT, all its parts. An unreadable one is left out. */
export function mapPoly(poly: string, options: PathOptions): GeoJSON | undefined {
  try {
    return L.geoJSON(wktToGeoJSON(poly), { style: options, interactive: options.interactive ?? false })
  } catch (error) {
    console.log('Map poly failed', poly, error)
  }
}
