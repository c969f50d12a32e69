import { defineStore } from 'pinia'
import type { SavedSearch } from '@/records/search'
import { keep, type Cache } from './cache'
import { sendChange } from './sendChange'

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
      const apply = () => delete this.list[id]
      await sendChange(this.$api.usersearch.del(id), { apply, reread: this.fetchList, isComplete: true })
    },
  },
})
