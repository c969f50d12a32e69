import { defineStore } from 'pinia'
import type { SavedSearch } from '@/records/search'
import { keep, type Cache } from './cache'

interface SearchesState {
  list: Cache<SavedSearch>
}

/** What the person signed in has looked for. */
export const useSearchesStore = defineStore('searches', {
  state: (): SearchesState => ({ list: {} }),

  actions: {
    async fetchList() {
      this.list = keep({}, await this.$api.usersearch.list())
    },

    async delete({ id }: { id: number }) {
      await this.$api.usersearch.del(id)
      delete this.list[id]
    },
  },
})
