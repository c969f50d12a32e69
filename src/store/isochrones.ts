import { defineStore } from 'pinia'
import type { IsochroneChanges, NewIsochrone } from '@/api/IsochroneAPI'
import type { Isochrone } from '@/records/isochrone'
import { newest } from './newest'
import { keep, refreshAfterChange, type Cache } from './cache'
import { LatestRequest } from './LatestRequest'
import { SaveQueue } from './SaveQueue'

interface IsochronesState {
  list: Cache<Isochrone>
  /** The areas of all members, for the map that compares them. */
  all: Cache<Isochrone>
}

const saves = new SaveQueue()
const fetches = { list: new LatestRequest(), all: new LatestRequest() }

/** The areas reachable within some minutes. The server computes the outlines, so each change refetches them. */
export const useIsochronesStore = defineStore('isochrones', {
  state: (): IsochronesState => ({ list: {}, all: {} }),

  saved: ({ list }) => ({ list: newest(list) }),

  actions: {
    async fetch(query?: { all: true }) {
      const part = query?.all ? 'all' : 'list'
      await fetches[part].run(
        saves.fetch(() => this.$api.isochrone.fetch(query)),
        (isochrones) => {
          this[part] = keep({}, isochrones)
        },
      )
    },

    async add(isochrone: NewIsochrone) {
      await this.$api.isochrone.add(isochrone)
      await refreshAfterChange(this.fetch())
    },

    async edit(changes: IsochroneChanges) {
      await saves.save(changes.id, async () => {
        await this.$api.isochrone.patch(changes)
        const held = this.list[changes.id]
        if (held) Object.assign(held, changes)
      })
      await refreshAfterChange(this.fetch())
    },

    async delete({ id }: { id: number }) {
      await this.$api.isochrone.del(id)
      delete this.list[id]
      await refreshAfterChange(this.fetch())
    },
  },
})
