import { defineStore } from 'pinia'
import type { NewArea, PlacesWithin } from '@/api/LocationAPI'
import type { ChangedMapping, Location } from '@/records/location'
import { StaleIds, keep, merge, RequestCounter, type Cache } from './cache'

interface LocationsState {
  list: Cache<Location>
  dodgy: Cache<ChangedMapping>
}

type LocationQuery = { typeahead: string } | { lat: number; lng: number } | PlacesWithin

const boxes = new RequestCounter()
const staleIds = new StaleIds()

/** Postcodes, and the areas that moderators draw on the map. */
export const useLocationsStore = defineStore('locations', {
  state: (): LocationsState => ({ list: {}, dodgy: {} }),

  // Outlines are large, and a map asks for them whenever it moves.
  saved: () => ({}),

  actions: {
    /** Finds places by name, within a box, or the one nearest to a point: that one it resolves to. */
    async fetch(query: LocationQuery): Promise<Location | undefined> {
      if ('typeahead' in query) {
        keep(this.list, await this.$api.location.typeahead(query.typeahead, false))
      } else if ('lat' in query) {
        const place = await this.$api.location.nearest(query)
        if (place) keep(this.list, [place])
        return place
      } else await this.fetchWithin(query)
    },

    async fetchWithin(box: PlacesWithin) {
      const request = boxes.next()
      const began = staleIds.now()
      const { locations, dodgy } = await this.$api.location.fetchWithin(box)
      // Without outlines the records are thinner than those already held.
      merge(this.list, staleIds.present(locations, began))
      if (dodgy && !boxes.isStale(request)) this.dodgy = keep({}, dodgy)
    },

    add(area: NewArea): Promise<number> {
      return this.$api.location.add(area)
    },

    async update(area: NewArea & { id: number }) {
      await this.$api.location.patch(area)
    },

    async delete(area: { id: number; groupid: number; remap: boolean }) {
      await this.$api.location.del(area)
      staleIds.add(area.id)
      delete this.list[area.id]
    },
  },
})
