import { defineStore } from 'pinia'
import type { SpammerRef, SpammersQuery } from '@/api/SpammersAPI'
import type { Page } from '@/records/common'
import type { ModeratedUser } from '@/records/member'
import type { SpammerCollection, SpammerEntry } from '@/records/spammer'
import { useAuthStore } from './auth'
import { keep, pageOf, StaleIds, type Cache } from './cache'

const staleIds = new StaleIds()

/** The network's list of spammers, and what moderators decide about its entries. */
export const useSpammersStore = defineStore('spammers', {
  state: () => ({ list: {} as Cache<SpammerEntry> }),

  saved: () => ({}),

  getters: {
    get:
      (state) =>
      (id: number): SpammerEntry | undefined =>
        state.list[id],
  },

  actions: {
    async fetch(query: SpammersQuery): Promise<Page<SpammerEntry>> {
      const began = staleIds.now()
      const { spammers, context } = await this.$api.spammers.fetch(query)
      const page = pageOf(spammers, context, query.context)
      const present = staleIds.present(page.records, began)
      // The card names the volunteer, whom the server only sends with the list's entry.
      for (const { user, byuser } of present) if (user.spammer) user.spammer.byuser ??= byuser
      keep(this.list, present)
      return { ...page, records: present }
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
      const entry = this.list[id]
      if (entry) entry.user.heldby = heldby
    },

    updateComments({ id, comments }: ModeratedUser) {
      for (const { user } of Object.values(this.list)) if (user.userid === id) user.comments = comments
    },

    /** An entry that was decided on leaves the list that shows it. */
    drop(id: number) {
      staleIds.add(id)
      delete this.list[id]
    },
  },
})
