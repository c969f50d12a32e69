import { defineStore } from 'pinia'
import type { IsochroneChanges, NewIsochrone } from '@/api/IsochroneAPI'
import type { Isochrone } from '@/records/isochrone'
import { newest } from '@/utils/newest'
import { keep, Turns, type Cache } from './cache'

const lists = new Turns()

/** Where one gets within some minutes. The server draws the outlines, so each change fetches them anew. */
export const useIsochronesStore = defineStore('isochrones', {
  state: () => ({ list: {} as Cache<Isochrone> }),

  saved: ({ list }) => ({ list: newest(list) }),

  getters: {
    get: (state) => (id: number) => state.list[id] as Isochrone | undefined,
  },

  actions: {
    async fetch(query?: { all: true }) {
      const turn = lists.next()
      const isochrones = await this.$api.isochrone.fetch(query)
      if (!lists.isOver(turn)) this.list = keep({}, isochrones)
    },

    async add(isochrone: NewIsochrone) {
      await this.$api.isochrone.add(isochrone)
      await this.fetch()
    },

    async edit(changes: IsochroneChanges) {
      await this.$api.isochrone.patch(changes)
      await this.fetch()
    },

    async delete({ id }: { id: number }) {
      await this.$api.isochrone.del(id)
      delete this.list[id]
    },
  },
})
