import { defineStore } from 'pinia'
import type { SpammerRef, SpammersQuery } from '@/api/SpammersAPI'
import type { Context } from '@/records/common'
import type { SpammerCollection, SpammerEntry } from '@/records/spammer'
import { useAuthStore } from './auth'
import { RequestCounter } from './cache'

interface SpammersState {
  /** In the order in which they came. */
  lists: Partial<Record<SpammerCollection, SpammerEntry[]>>
  context: Context | null
}

const requests = new RequestCounter()

/** The network's list of spammers, and what moderators decide about its entries. */
export const useSpammersStore = defineStore('spammers', {
  state: (): SpammersState => ({ lists: {}, context: null }),

  saved: () => ({}),

  getters: {
    list: (state) => (collection: SpammerCollection) => [...(state.lists[collection] ?? [])],
    getContext: (state) => state.context,
  },

  actions: {
    /** Goes on where the last page ended. */
    async fetch({ collection, search }: Omit<SpammersQuery, 'context'>) {
      const request = requests.now()
      const query = { collection, search, context: this.context }
      const { spammers = [], context = null } = await this.$api.spammers.fetch(query)
      if (requests.isStale(request)) return
      this.lists[collection] = [...this.list(collection), ...spammers]
      this.context = context
    },

    clear() {
      requests.next()
      this.$reset()
    },

    async report({ userid, reason }: { userid: number; reason: string }) {
      await this.$api.spammers.add({ userid, reason, collection: 'PendingAdd' })
    },

    /** Somebody new to the list comes with a reason, an entry with its id. */
    async whitelist({ id, userid, reason }: { id?: number; userid: number; reason?: string }) {
      if (id) await this.move({ id, userid }, 'Whitelisted')
      else await this.$api.spammers.add({ userid, reason, collection: 'Whitelisted' })
    },

    confirm(spammer: SpammerRef) {
      return this.move(spammer, 'Spammer')
    },

    requestremove(spammer: SpammerRef) {
      return this.move(spammer, 'PendingRemove')
    },

    async move({ id, userid }: SpammerRef, collection: SpammerCollection) {
      await this.$api.spammers.patch({ id, userid, collection })
      this.drop(id)
    },

    async remove({ id, userid }: SpammerRef) {
      await this.$api.spammers.del({ id, userid })
      this.drop(id)
    },

    async hold({ id, userid, myid }: SpammerRef & { myid: number }) {
      await this.$api.spammers.patch({ id, userid, heldby: myid })
      this.keepHolder(id, { id: myid, displayname: useAuthStore().user?.displayname ?? '' })
    },

    async release({ id, userid }: SpammerRef) {
      await this.$api.spammers.patch({ id, userid, heldby: null })
      this.keepHolder(id, null)
    },

    keepHolder(id: number, heldby: SpammerEntry['user']['heldby']) {
      const entry = Object.values(this.lists)
        .flat()
        .find((one) => one.id === id)
      if (entry) entry.user.heldby = heldby
    },

    /** An entry that was decided on is in none of the lists that are held. */
    drop(id: number) {
      for (const [collection, entries] of Object.entries(this.lists)) {
        this.lists[collection as SpammerCollection] = entries.filter((one) => one.id !== id)
      }
    },
  },
})
