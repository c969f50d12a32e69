import type { Location } from '@/records/location'
import { BaseAPI } from './BaseAPI'

export class LocationAPI extends BaseAPI {
  /** The places whose names begin with a text, best match first. */
  async typeahead(typeahead: string, pconly = true) {
    return (await this.$get<{ locations: Location[] }>('/locations', { typeahead, pconly })).locations
  }

  /** The postcode nearest to a point, with the groups around it. */
  async nearest({ lat, lng }: { lat: number; lng: number }) {
    return (await this.$get<{ location?: Location }>('/locations', { lat, lng })).location
  }
}
