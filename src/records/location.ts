export interface NearbyGroup {
  id: number
  type: string
  nameshort: string
  namedisplay: string
  ontn?: boolean
}

/** A place that the server knows by name; most are postcodes. */
export interface Location {
  id: number
  name: string
  lat: number
  lng: number
  polygon?: string
  area?: { id: number; name: string }
  /** Nearest first. */
  groupsnear?: NearbyGroup[]
}

/** A postcode that has lately moved from one area to another. */
export interface ChangedMapping {
  id: number
  lat: number
  lng: number
  name: string
  oldname: string
  newname: string
}
