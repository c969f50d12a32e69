/*
 * Caches short links by id and adds new ones, each to a group. Adding goes through `sendNew`,
 * which can look for the link in the cache after `fetch` has read the group's links again.
 */
import { defineStore } from 'pinia'
import type { ShortlinkQuery } from '@/api/ShortlinksAPI'
import type { Shortlink } from '@/records/shortlink'
import { addFields, beginRequest, keep, type Cache } from './helpers/cache'
import { findAdded, sendNew } from './helpers/sendNew'

export const useShortlinksStore = defineStore('shortlinks', {
  state: () => ({ list: {} as Cache<Shortlink> }),

  getters: {
    /** Finds a link by its id, also as text. */
    get: (state) => (id: number | string) => state.list[Number(id)],
  },

  actions: {
    async fetch(query?: ShortlinkQuery) {
      const began = beginRequest()
      keep(this.list, await this.$api.shortlinks.fetch(query), began, addFields)
    },

    /** Resolves to the new link's id. */
    add(shortlink: { groupid: number; name: string }): Promise<number> {
      // `findAdded` runs before the request is made, so a link listed by now doesn't pass for the
      // new one, even under the same name.
      return sendNew(shortlink, () => this.$api.shortlinks.add(shortlink), {
        reread: () => this.fetch({ groupid: shortlink.groupid }),
        find: findAdded(
          () => Object.values(this.list),
          ({ name }) => name === shortlink.name,
        ),
        kind: 'short link',
      })
    },
  },
})
