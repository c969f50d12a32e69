// The maps' library, apart so that it loads with the first map.
import 'leaflet/dist/leaflet.css'
import { wktToGeoJSON } from 'betterknown'
import L, { type GeoJSON, type Map as LeafletMap, type MapOptions, type PathOptions } from 'leaflet'
import { settings } from '@/utils/settings'

export { L }

const CREDITS = `Map data &copy; <a href="${settings.openStreetMap}" target="_blank" rel="noopener noreferrer">OpenStreetMap</a> contributors`

/** Draws a map's ground, with its zoom buttons where no thumb hides them. */
export function drawMap(place: HTMLElement, options: MapOptions): LeafletMap {
  const map = L.map(place, { zoomControl: false, scrollWheelZoom: false, ...options })
  map.attributionControl.setPrefix(false)
  L.control.zoom({ position: 'topright' }).addTo(map)
  L.tileLayer(settings.tiles, { attribution: CREDITS }).addTo(map)
  return map
}

/** The outline of an area that is given in WKT, all its parts. An unreadable one is left out. */
export function mapPoly(poly: string, style: PathOptions): GeoJSON | undefined {
  try {
    return L.geoJSON(wktToGeoJSON(poly), { style, interactive: false })
  } catch (error) {
    console.log('Map poly failed', poly, error)
  }
}
