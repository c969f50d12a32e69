/*
 * Caches travel-time areas in two parts, one's own in `list` and everybody's in `all`, and sends
 * the changes to them. Creating, editing and deleting hand their request to a helper together with
 * `fetch()` as the way to read again. Called without a query, that refreshes `list` alone, so
 * `all` stays as it was until it is fetched itself.
 */
import { defineStore } from 'pinia'
import type { IsochroneChanges, NewIsochrone } from '@/api/IsochroneAPI'
import type { Isochrone } from '@/records/isochrone'
import { beginRequest, change, drop, keepOnly, type Cache } from './helpers/cache'
import { LatestRequest } from './helpers/LatestRequest'
import { newest } from './helpers/newest'
import { SaveQueue } from './helpers/SaveQueue'
import { sendChange } from './helpers/sendChange'
import { findAdded, sendNew } from './helpers/sendNew'

interface IsochronesState {
  list: Cache<Isochrone>
  /** The areas of all members, for the map that compares them. */
  all: Cache<Isochrone>
}

const saves = new SaveQueue()
/**
 * One for each part, so that fetching everybody's areas doesn't compete with a fetch of one's own.
 */
const fetches = { list: new LatestRequest(), all: new LatestRequest() }

/** The areas reachable within some minutes. The server computes the outlines, so each change refetches them. */
export const useIsochronesStore = defineStore('isochrones', {
  state: (): IsochronesState => ({ list: {}, all: {} }),

  saved: ({ list }) => ({ list: newest(list) }),

  actions: {
    async fetch(query?: { all: true }) {
      const part = query?.all ? 'all' : 'list'
      // Taken before the request leaves, so that the answer can be ranked against changes made
      // while it was under way.
      const began = beginRequest()
      await fetches[part].run(this.$api.isochrone.fetch(query), (isochrones) =>
        keepOnly(this[part], isochrones, began),
      )
    },

    async add(isochrone: NewIsochrone) {
      const find = findAdded(
        () => Object.values(this.list),
        ({ nickname, location }) => nickname === isochrone.nickname && location.id === isochrone.locationid,
      )
      await sendNew(isochrone, () => this.$api.isochrone.add(isochrone), {
        reread: () => this.fetch(),
        find,
        kind: 'travel-time area',
      })
    },

    async edit(changes: IsochroneChanges) {
      const apply = () => change(this.list, changes.id, changes)
      // The request is made inside the callback, so it isn't sent before the queue for this id
      // gets to it.
      await saves.save(changes.id, () =>
        sendChange(this.$api.isochrone.patch(changes), { apply, reread: () => this.fetch() }),
      )
    },

    async delete({ id }: { id: number }) {
      const apply = () => drop(this.list, id)
      await sendChange(this.$api.isochrone.del(id), { apply, reread: () => this.fetch() })
    },
  },
})
