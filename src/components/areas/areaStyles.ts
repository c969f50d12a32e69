/*
 * Gives the Leaflet path options for the areas on the map. `shade` changes only the opacity of the
 * fill, so outlines stay drawn without it, while selecting a postcode area changes only its
 * outline.
 */
import type { PathOptions } from 'leaflet'
import type { GroupArea } from './shapes'

export const groupAreaStyle = (kind: GroupArea['kind'], shade: boolean): PathOptions => ({
  color: kind === 'CGA' ? 'darkgreen' : 'darkblue',
  fillColor: 'darkgreen',
  fillOpacity: shade ? 0.6 : 0,
})

export const postcodeAreaStyle = (shade: boolean, selected = false): PathOptions => ({
  color: selected ? '#990000' : 'darkblue',
  fillColor: 'lightgreen',
  fillOpacity: shade ? 0.5 : 0,
})

export const OVERLAP_STYLE: PathOptions = { color: 'red', fillColor: 'red', fillOpacity: 0.6 }

export const CENTRE_STYLE: PathOptions = { color: 'darkgreen', fillColor: 'darkgreen', fillOpacity: 1 }
