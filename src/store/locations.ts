import { defineStore } from 'pinia'
import type { NewArea, PlacesWithin } from '@/api/LocationAPI'
import type { ChangedMapping, Location } from '@/records/location'
import { boxAroundPoint, boxOf, type Point } from '@/utils/areas'
import { addFields, beginRequest, drop, keep, keepOnly, type Cache } from './helpers/cache'
import { sendChange } from './helpers/sendChange'
import { findAdded, sendNew } from './helpers/sendNew'

interface LocationsState {
  list: Cache<Location>
  dodgy: Cache<ChangedMapping>
}

const EVERYWHERE = { swlat: -90, swlng: -180, nelat: 90, nelng: 180 }

/** What the map shows. */
let view: PlacesWithin | undefined

/** The areas that moderators draw on the map, and the postcodes whose area has changed. */
export const useLocationsStore = defineStore('locations', {
  state: (): LocationsState => ({ list: {}, dodgy: {} }),

  actions: {
    /** The postcode nearest to a point. It is not cached, or the map would draw it as an area. */
    nearest(point: Point) {
      return this.$api.location.nearest(point)
    },

    async fetch(box: PlacesWithin) {
      view = box
      const began = beginRequest()
      const { locations, dodgy } = await this.$api.location.fetchWithin(box)
      // Without outlines the records are thinner than those already held.
      keep(this.list, locations, began, addFields)
      if (dodgy && box === view) keepOnly(this.dodgy, dodgy, began)
      return new Set(locations.map(({ id }) => id))
    },

    async add(area: NewArea) {
      const apply = (id: number) => this.keepSaved({ ...area, id })
      await sendNew(area, () => this.$api.location.add(area), {
        apply,
        reread: () => this.reread(),
        find: findAdded(
          () => Object.values(this.list),
          ({ name }) => name === area.name,
        ),
        kind: 'area',
      })
    },

    async update(area: NewArea & { id: number }) {
      const apply = () => this.keepSaved(area)
      await sendChange(this.$api.location.patch(area), { apply, reread: () => this.reread(area.id) })
    },

    /** Shows a saved area at once. The next fetch brings the centre that the server gave it. */
    keepSaved({ id, name, polygon }: NewArea & { id: number }) {
      const box = boxOf(polygon)
      if (!box) return
      const [lat, lng] = [(box.swlat + box.nelat) / 2, (box.swlng + box.nelng) / 2]
      keep(this.list, [{ id, name, polygon, lat, lng }], beginRequest(), addFields)
    },

    async delete(area: { id: number; groupid: number; remap: boolean }) {
      const apply = () => drop(this.list, area.id)
      const reread = () => this.reread(area.id)
      await sendChange(this.$api.location.del(area), { apply, reread, showsAll: true })
    },

    /** Reads what is on the map again. An area that is nowhere any more leaves the cache. */
    async reread(id?: number) {
      if (!view) return
      const found = await this.fetch(view)
      if (id && view.areas && !found.has(id) && !(await this.findAnywhere(id))) drop(this.list, id)
    },

    /** Reads an area that may have been redrawn beyond the edge of the map. */
    async findAnywhere(id: number) {
      // Outlines are large, so only its own is asked for.
      const { locations } = await this.$api.location.fetchWithin(EVERYWHERE)
      const place = locations.find((location) => location.id === id)
      if (!place) return false
      const began = beginRequest()
      const nearby = await this.$api.location.fetchWithin({ ...boxAroundPoint(place, 0.001), areas: true })
      keep(this.list, nearby.locations, began, addFields)
      return true
    },
  },
})
