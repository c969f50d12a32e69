import { defineStore } from 'pinia'
import type { Tryst } from '@/records/chat'
import { keep, refreshAfterChange, type Cache } from './cache'
import { LatestRequest } from './LatestRequest'

interface TrystState {
  list: Cache<Tryst>
}

const fetches = new LatestRequest()

/** The hand-overs that one has arranged, or somebody else with oneself. */
export const useTrystStore = defineStore('tryst', {
  state: (): TrystState => ({ list: {} }),

  getters: {
    /** Finds a hand-over by its id, also as text. */
    get:
      (state) =>
      (id: number | string): Tryst | undefined =>
        state.list[Number(id)],

    /** The last arrangement with another member. */
    getByUser:
      (state) =>
      (userid: number): Tryst | undefined =>
        Object.values(state.list)
          .filter(({ user1, user2 }) => user1 === userid || user2 === userid)
          .at(-1),
  },

  actions: {
    async fetch() {
      await fetches.run(this.$api.tryst.fetch(), (trysts) => {
        this.list = keep({}, trysts)
      })
    },

    async add(tryst: Pick<Tryst, 'user1' | 'user2' | 'arrangedfor'>) {
      await this.$api.tryst.add(tryst)
      await refreshAfterChange(this.fetch())
    },

    async edit({ id, arrangedfor }: Pick<Tryst, 'id' | 'arrangedfor'>) {
      await this.$api.tryst.edit({ id, arrangedfor })
      if (this.list[id]) this.list[id].arrangedfor = arrangedfor
      // The calendar entry has changed too.
      await refreshAfterChange(this.fetch())
    },

    async confirm({ id }: { id: number }) {
      await this.$api.tryst.confirm(id)
    },

    async decline({ id }: { id: number }) {
      await this.$api.tryst.decline(id)
    },

    async delete({ id }: { id: number }) {
      await this.$api.tryst.delete(id)
      delete this.list[id]
    },
  },
})
