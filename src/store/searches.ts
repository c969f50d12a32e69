/*
 * Loads a person's saved searches into a cache and deletes them one by one, with `fetchList`
 * doubling as the way to read the list again after a deletion.
 */
import { defineStore } from 'pinia'
import type { SavedSearch } from '@/records/search'
import { beginRequest, drop, keepOnly, type Cache } from './helpers/cache'
import { sendChange } from './helpers/sendChange'

interface SearchesState {
  list: Cache<SavedSearch>
}

/** What the person signed in has looked for. */
export const useSearchesStore = defineStore('searches', {
  state: (): SearchesState => ({ list: {} }),

  saved: (state) => state,

  actions: {
    async fetchList() {
      // Taken before the request goes out, because `keepOnly` needs the moment of asking, not that
      // of the answer.
      const began = beginRequest()
      keepOnly(this.list, await this.$api.usersearch.list(), began)
    },

    async delete({ id }: { id: number }) {
      const apply = () => drop(this.list, id)
      await sendChange(this.$api.usersearch.del(id), { apply, reread: this.fetchList, showsAll: true })
    },
  },
})
