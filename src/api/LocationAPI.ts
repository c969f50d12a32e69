import type { BoundingBox } from '@/records/group'
import type { ChangedMapping, Location } from '@/records/location'
import type { Point } from '@/utils/areas'
import { BaseAPI } from './BaseAPI'
import { listOf, payloadOf, withList } from './payload'

export interface PlacesWithin extends BoundingBox {
  /** Asks for the outlines of areas. */
  areas?: boolean
  /** Asks for the postcodes whose area has changed. */
  dodgy?: boolean
}

/** A community's area, its outline as WKT. */
export interface NewArea {
  name: string
  polygon: string
  /** Whether the postcodes are mapped again at once. */
  remap: boolean
}

export class LocationAPI extends BaseAPI {
  /** The places whose names begin with a text, best match first. */
  async typeahead(typeahead: string, pconly = true) {
    return listOf<Location>(await this.$get('/locations', { typeahead, pconly }), 'locations')
  }

  /** The whole record of a postcode that is known by its name. */
  async findPostcode(typeahead: string) {
    return listOf<Location>(await this.$getDirect('/locations', { typeahead }), 'locations')[0]
  }

  /** The postcode where somebody is, for a field that asks for it. */
  async findPostcodeAt({ lat, lng }: Point) {
    return (await this.$getDirect<{ location?: Location }>('/locations', { lat, lng })).location
  }

  /** The postcode nearest to a point, with the groups around it. */
  async nearest({ lat, lng }: Point) {
    return (await this.$get<{ location?: Location }>('/locations', { lat, lng })).location
  }

  async fetchWithin(box: PlacesWithin) {
    const answer = await this.$get<{ locations: Location[]; dodgy?: ChangedMapping[] }>('/locations', box)
    return withList(answer, 'locations')
  }

  async add(area: NewArea) {
    return payloadOf<number>(await this.$putOnce('/locations', area), 'id')
  }

  async patch(area: NewArea & { id: number }) {
    await this.$patch('/locations', area)
  }

  async del(area: { id: number; groupid: number; remap: boolean }) {
    await this.$del('/locations', area)
  }
}
