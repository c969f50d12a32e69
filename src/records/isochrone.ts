import type { Stored } from './common'
import type { Location } from './location'

/** No choice counts as driving. */
export type Transport = 'Walk' | 'Cycle' | 'Drive'

/** What can be reached from a place within some minutes. */
export interface Isochrone extends Stored {
  id: number
  location: Location
  /** Empty for the area around one's home. */
  nickname?: string | null
  minutes: number
  transport?: Transport | null
  /** The outline as WKT, worked out by the server. */
  polygon: string
  /** Where it starts. */
  lat: number
  lng: number
}
