/*
 * Caches authorities by id: `fetch` reads one from the server and `get` finds it again.
 */
import { defineStore } from 'pinia'
import type { Authority } from '@/records/statistics'
import { newest } from '@/utils/newest'
import { keep, type Cache } from './cache'

export const useAuthoritiesStore = defineStore('authorities', {
  state: () => ({ list: {} as Cache<Authority> }),

  saved: ({ list }) => ({ list: newest(list) }),

  getters: {
    /** Finds an authority by its id, also as text. */
    get: (state) => (id: number | string) => state.list[Number(id)] as Authority | undefined,
  },

  actions: {
    async fetch(query: { id: number | string }) {
      // `keep` takes a list, hence the array of one; an unchanged authority stays the same object.
      keep(this.list, [await this.$api.authority.fetch(query)])
    },
  },
})
