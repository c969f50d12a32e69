/*
 * Caches hand-overs by id and sends what the user does with them to the server. `fetch` puts the
 * server's list in place of the cache. The other actions that send something pass it as their
 * `reread`, mostly with an `apply` that makes the same change in the cache. The `declined` mark is
 * set here, so `fetch` has to carry it over from the old entries.
 */
import { defineStore } from 'pinia'
import type { Tryst } from '@/records/chat'
import { beginRequest, change, drop, keepOnly, type Cache } from './helpers/cache'
import { LatestRequest } from './helpers/LatestRequest'
import { sendChange } from './helpers/sendChange'
import { findAdded, sendNew } from './helpers/sendNew'
import { unlessMade } from './helpers/unlessMade'

interface TrystState {
  /**
   * Number keys come out of `Object.values` in ascending order, whatever the order of insertion,
   * so `getByUser` finds the highest id last.
   */
  list: Cache<Tryst>
}

const fetches = new LatestRequest()

/** The hand-overs that one has arranged, or somebody else with oneself. */
export const useTrystStore = defineStore('tryst', {
  state: (): TrystState => ({ list: {} }),

  saved: (state) => state,

  getters: {
    /** Finds a hand-over by its id, also as text. */
    get: (state) => (id: number | string) => state.list[Number(id)],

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
      const began = beginRequest()
      await fetches.run(this.$api.tryst.fetch(), (trysts) =>
        keepOnly(this.list, trysts.map(this.sameAnswer), began),
      )
    },

    // `find` compares both users in the order sent: for a hand-over from 1 to 2, one from 2 to 1
    // doesn't count.
    async add(tryst: Pick<Tryst, 'user1' | 'user2' | 'arrangedfor'>) {
      await sendNew(tryst, () => this.$api.tryst.add(tryst), {
        apply: (id) => (this.list[id] = { id, ...tryst }),
        reread: this.fetch,
        find: findAdded(
          () => Object.values(this.list),
          ({ user1, user2 }) => user1 === tryst.user1 && user2 === tryst.user2,
        ),
        kind: `hand-over with ${tryst.user2}`,
      })
    },

    async edit({ id, arrangedfor }: Pick<Tryst, 'id' | 'arrangedfor'>) {
      // The calendar entry changes too, so the old one goes.
      const apply = () => change(this.list, id, { arrangedfor, ics: undefined, declined: false })
      await sendChange(this.$api.tryst.edit({ id, arrangedfor }), { apply, reread: this.fetch })
    },

    // Without an `apply`, nothing is marked as confirmed here; that comes with the reread.
    async confirm({ id }: { id: number }) {
      await sendChange(this.$api.tryst.confirm(id), { reread: this.fetch, showsAll: true })
    },

    async decline({ id }: { id: number }) {
      const apply = () => change(this.list, id, { declined: true })
      await sendChange(this.$api.tryst.decline(id), { apply, reread: this.fetch, showsAll: true })
    },

    async delete({ id }: { id: number }) {
      const apply = () => drop(this.list, id)
      const deletion = sendChange(this.$api.tryst.delete(id), { apply, reread: this.fetch })
      await unlessMade(deletion, () => !this.list[id])
    },

    /** The server takes a refusal, but doesn't tell of it. A new time is another question. */
    sameAnswer(tryst: Tryst): Tryst {
      const cached = this.list[tryst.id]
      // A mark set for 10:00 stays while the server still says 10:00, and becomes false once it
      // says 11:00. The old entry must be read before `keepOnly` replaces it.
      return { ...tryst, declined: cached?.arrangedfor === tryst.arrangedfor && cached.declined }
    },
  },
})
