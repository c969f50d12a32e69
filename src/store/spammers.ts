/*
 * Keeps the pages of spammer entries that were fetched, and sends moderators' decisions about
 * them. Each decision goes through the user store's `send`, together with a function that changes
 * this list: a move or removal drops the entry, and a hold or release replaces its holder. News of
 * a person comes back through `updatePerson`, which is registered when the module loads.
 */
import { defineStore } from 'pinia'
import type { NewSpammer, SpammerRef, SpammersQuery } from '@/api/SpammersAPI'
import type { Page } from '@/records/common'
import type { ModeratedUser, SpammerCollection } from '@/records/member'
import type { SpammerEntry } from '@/records/spammer'
import { isSame } from '@/utils/mergeEdits'
import { useAuthStore } from './auth'
import { beginRequest, change, drop, keep, pageOf, type Cache } from './helpers/cache'
import { followPeople } from './helpers/people'
import { unlessMade } from './helpers/unlessMade'
import { useUserStore } from './user'

/** The network's list of spammers, and what moderators decide about its entries. */
export const useSpammersStore = defineStore('spammers', {
  state: () => ({ list: {} as Cache<SpammerEntry> }),

  getters: { get: (state) => (id: number) => state.list[id] },

  actions: {
    async fetch(query: SpammersQuery): Promise<Page<SpammerEntry>> {
      // Marks the time of asking, so that `keep` can leave out an entry that was decided while the
      // page was on its way.
      const began = beginRequest()
      const { spammers, context } = await this.$api.spammers.fetch(query)
      const page = pageOf(spammers, context, query.context)
      // The card names the volunteer, whom the server only sends with the list's entry.
      for (const { user, byuser } of page.records) if (user.spammer) user.spammer.byuser ??= byuser
      // The records may be fewer than the server sent, even none, while the context still points
      // past all of them. Paging must therefore go by the context and not by the number of
      // records.
      return { ...page, records: keep(this.list, page.records, began) }
    },

    /** Resolves to whoever holds a report now. */
    async readHolder({ id, userid }: SpammerRef) {
      // The search goes by the person, but the holder is then read from the entry's own id, since
      // the answer may bring other entries too. Null stands both for no holder and for an entry
      // that isn't in the list.
      await this.fetch({ collection: 'PendingAdd', search: String(userid) })
      return this.list[id]?.user.heldby ?? null
    },

    async report({ userid, reason }: { userid: number; reason: string }) {
      await this.add({ userid, reason, collection: 'PendingAdd' })
    },

    /** Somebody new to the list comes with a reason, an entry with its id. */
    async whitelist({ id, userid, reason }: { id?: number; userid: number; reason?: string }) {
      if (id) await this.move({ id, userid }, 'Whitelisted')
      else await this.add({ userid, reason, collection: 'Whitelisted' })
    },

    async add(entry: NewSpammer) {
      const users = useUserStore()
      const { userid, collection, reason } = entry
      // If the request fails, the person's record in the user store decides. When it shows them in
      // the same collection for the same reason, the entry counts as made; otherwise the caller
      // gets the error.
      await unlessMade(users.send(userid, this.$api.spammers.add(entry)), () => {
        const listed = users.get(userid)?.spammer
        // With another reason it is a colleague's.
        return listed?.collection === collection && isSame(listed.reason, reason)
      })
    },

    confirm(spammer: SpammerRef) {
      return this.move(spammer, 'Spammer')
    },

    requestremove(spammer: SpammerRef) {
      return this.move(spammer, 'PendingRemove')
    },

    async move({ id, userid }: SpammerRef, collection: SpammerCollection) {
      // The entry is dropped and not altered, whichever collection it goes to. `drop` is passed as
      // a function, so a refused move leaves the list as it was.
      await useUserStore().send(userid, this.$api.spammers.patch({ id, userid, collection }), () =>
        drop(this.list, id),
      )
    },

    async remove({ id, userid }: SpammerRef) {
      await useUserStore().send(userid, this.$api.spammers.del({ id, userid }), () => drop(this.list, id))
    },

    async hold({ id, userid, myid }: SpammerRef & { myid: number }) {
      // The name comes from the account that is signed in, so `myid` must be that account's id.
      const holder = { id: myid, displayname: useAuthStore().user?.displayname ?? '' }
      const request = this.$api.spammers.patch({ id, userid, heldby: myid })
      await useUserStore().send(userid, request, () => this.keepHolder(id, holder))
    },

    async release({ id, userid }: SpammerRef) {
      const request = this.$api.spammers.patch({ id, userid, heldby: null })
      await useUserStore().send(userid, request, () => this.keepHolder(id, null))
    },

    keepHolder(id: number, heldby: SpammerEntry['user']['heldby']) {
      // The entry may have left the list while the request was under way, and then there is
      // nothing to change. Otherwise `user` is copied, because `heldby` lies inside it and the
      // other fields must stay.
      const entry = this.list[id]
      if (entry) change(this.list, id, { user: { ...entry.user, heldby } })
    },

    /** Follows what is known of a person: their notes, and which list they are on now. */
    updatePerson(userid: number, person?: ModeratedUser) {
      // `Object.values` makes an array first, so entries can be dropped within the loop.
      for (const { id, user } of Object.values(this.list)) {
        if (user.userid !== userid) continue
        // An entry of `PendingAdd` stays, with new notes, while the person is still in
        // `PendingAdd`. Once they are in `Spammer`, on no list or no longer known, it goes.
        if (person && person.spammer?.collection === user.spammer?.collection)
          change(this.list, id, { user: { ...user, comments: person.comments } })
        else drop(this.list, id)
      }
    },
  },
})

// The store is looked up inside the callback, since Pinia may not be set up yet when this module
// is imported.
followPeople((id, person) => useSpammersStore().updatePerson(id, person))
