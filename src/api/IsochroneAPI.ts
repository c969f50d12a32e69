/*
 * Reads, adds, changes and deletes areas that are described by minutes of travel and a means of
 * transport.
 */
import type { Isochrone, Transport } from '@/records/isochrone'
import { BaseAPI } from './BaseAPI'
import { recordsOf, withDefaults } from './payload'

export interface Reach {
  minutes: number
  transport?: Transport | null
}

export type NewIsochrone = Reach & { locationid: number; nickname: string }
export type IsochroneChanges = Reach & { id: number }

export class IsochroneAPI extends BaseAPI {
  /** One's own areas, or those of all members. */
  async fetch(query?: { all: true }) {
    // An area that lacks a location gets one at its own position: lat 51 and lng 0 give id 0, an
    // empty name and that same point.
    return recordsOf<Isochrone>(await this.$get('/isochrone', query), 'isochrone').map((area) =>
      withDefaults(area, { polygon: '', location: { id: 0, name: '', lat: area.lat, lng: area.lng } }),
    )
  }

  /**
   * Sent once, since a repeat could add the area twice.
   */
  async add(isochrone: NewIsochrone) {
    return (await this.$putOnce<{ id: number }>('/isochrone', isochrone)).id
  }

  async patch(changes: IsochroneChanges) {
    await this.$patch('/isochrone', changes)
  }

  async del(id: number) {
    await this.$del('/isochrone', { id })
  }
}
