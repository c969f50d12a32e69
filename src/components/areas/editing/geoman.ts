// The drawing library. It extends the global `L`, so import this only from children of a `MapView`, on demand.
import '@geoman-io/leaflet-geoman-free'
import styles from '@geoman-io/leaflet-geoman-free/dist/leaflet-geoman.css?inline'
import type { Map as LeafletMap } from 'leaflet'
import { L } from '@/components/maps/leaflet'
import { addStyleSheet } from '@/utils/addStyleSheet'

addStyleSheet(styles)
// Its buttons have dark pictures, which need their white ground in high contrast too.
addStyleSheet('.leaflet-pm-toolbar { forced-color-adjust: none; }')

// Otherwise it would attach itself to every later map and layer of the app.
L.PM.setOptIn(true)

/** Attaches the drawing tools to a map, unless it has them. */
export function attachDrawingTools(map: LeafletMap) {
  if (!map.pm) {
    L.setOptions(map, { pmIgnore: false })
    L.PM.reInitLayer(map as never)
  }
  return map.pm
}
